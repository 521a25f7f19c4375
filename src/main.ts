import { createApp } from 'vue'
import { startLocale } from './locale/locale'
import { interpolatingTranslate } from './locale/lookup'
import { loadPageComponent, pageRoutes, pageTitle } from './pages'
import { watchAppState } from './phone/app-state'
import { PageHost, startPages } from './phone/pages'
import { openStorage } from './phone/storage'
import icons from './ui/icons/sprite.svg?raw'
import './ui/styles/tokens.css'
import './ui/styles/blocks.css'

document.body.insertAdjacentHTML('afterbegin', icons)
await openStorage()
startLocale()
watchAppState()
startPages(
  { routes: pageRoutes, load: loadPageComponent, titleOf: pageTitle, home: '/pages/index/index' },
  location.hash.slice(1),
)

const app = createApp(PageHost)
app.config.globalProperties.$t = interpolatingTranslate
app.mount('#app')
