import { createApp } from 'vue'
import { sleepMs } from '@/base/timers'
import { startLocale } from '@/locale/locale'
import { t } from '@/locale/lookup'
import { keepSoundPlayerReady } from '@/phone/capture/sound-players'
import { watchAppState } from '@/phone/device/app-state'
import { whenIdle } from '@/phone/device/idle'
import { keepSizeWhileTyping } from '@/phone/device/keyboard'
import { watchDoubleTaps } from '@/phone/layers/double-tap'
import { watchLostTouches } from '@/phone/layers/lost-touches'
import { layerGlobals } from '@/phone/layers/open-layers'
import { PageHost, routePathOf, startPages } from '@/phone/pages'
import { startFiles } from '@/phone/storage/files'
import { openProtectedKey } from '@/phone/storage/protected-key'
import { openStorage } from '@/phone/storage/storage'
import { readUnsentChats } from '@/records/chat/local-chats'
import { reportFailedNavigations } from '@/shell/start/failed-navigations'
import { reportFailedWrites } from '@/shell/start/failed-writes'
import { launch } from '@/shell/start/start-up'
import AppTabBar from '@/shell/tabs/AppTabBar.vue'
import icons from '@/ui/icons/sprite.svg?raw'
import FailedState from '@/ui/lists/FailedState.vue'
import { loadPageComponent, pageRoutes, pageTitle } from './pages'
import '@/ui/styles/tokens.css'
import '@/ui/styles/blocks.css'

addSprite(icons)
startFiles()
keepSizeWhileTyping()
watchDoubleTaps()
watchLostTouches()
layerGlobals.$t = t
const HOME = '/pages/index/index'
const address = location.hash.slice(1)

// No top-level await: pages import what stands in the same file as this, and would have to wait for it to end.
void start()

async function start(): Promise<void> {
  // The first page's code travels while the storage opens.
  const firstPage = loadPageComponent(routePathOf(address || HOME)).catch(() => {})
  // No first screen needs the large drawings.
  void firstPage.then(() => whenIdle(() => void addScenes().catch(() => {})))
  await Promise.all([openStorage(), openProtectedKey()])
  startLocale()
  watchAppState()
  keepSoundPlayerReady()
  reportFailedWrites()
  launch()
  startPages(
    {
      routes: pageRoutes,
      load: loadPageComponent,
      titleOf: pageTitle,
      home: HOME,
      tabBar: AppTabBar,
      notLoaded: FailedState,
    },
    address,
  )

  const app = createApp(PageHost)
  reportFailedNavigations(app)
  app.config.globalProperties.$t = t
  // Code that the phone has kept is there at once: then nothing is drawn that the page would replace. In any case a task
  // ends here, since the first page is long enough for one.
  await Promise.all([sleepMs(0), Promise.race([firstPage, sleepMs(150)])])
  app.mount('#app')
  if (readUnsentChats().length)
    whenIdle(() => void import('@/features/chat/sending/outbox').then(({ resumeUnsentChats }) => resumeUnsentChats()))
}

async function addScenes(): Promise<void> {
  addSprite((await import('@/ui/icons/scenes.svg?raw')).default)
}

function addSprite(symbols: string): void {
  document.body.insertAdjacentHTML('afterbegin', symbols)
}
