/*
 * Starts the app's `launch` on a faked phone, server and clock, and checks what it asks, shows and
 * opens as time passes. The mocks write the app's show and hide listeners into `app`, through
 * which the tests move the app to the front and back. Requests and navigations pile up in shared
 * lists that the tests count and empty. Storage, session, clock and server live on from one test
 * to the next, so the order of the tests matters.
 */
import { beforeEach, expect, test, vi } from 'vitest'
import { computed } from 'vue'
import { storeAuthTokens, writeAccessToken } from '@/api/tokens'
import { sleepMs } from '@/base/timers'
import { formatRegionDisplay } from '@/model/institution/options'
import { storage } from '@/phone/storage/storage'
import { requests, setServer } from '@/phone/testing/http'
import { navigations } from '@/phone/testing/pages'
import { loadCachedConversationId, saveCachedConversationId } from '@/records/chat/conversation-ids'
import { getTabBadgeTexts, readLastUnreadTotal, storeLastUnreadTotal } from '@/session/badges'
import { setSession } from '@/session/session-store'
import { consumeShareOpenPending, stashShareOpenPending } from '../share/share-open'
import { launch } from './start-up'

/**
 * Hoisted because the `vi.mock` calls move above the imports, and their factories need this object
 * by then. The mocks read its fields at each call, so a test can change them midway.
 */
const app = vi.hoisted(() => ({ link: '', inFront: true, show: () => {}, hide: () => {} }))
vi.mock('@/phone/device/app-state', () => ({
  isAppInFront: () => app.inFront,
  onAppShow: (listener: () => void) => (app.show = listener),
  onAppHide: (listener: () => void) => (app.hide = listener),
}))
vi.mock('@/phone/network/http', () => import('@/phone/testing/http'))
vi.mock('@/phone/pages', async () => ({
  ...(await import('@/phone/testing/pages')),
  // After the spread, so that it replaces the testing version. Its content is there from the start
  // and never changes, so the watcher in `firstPageStands` doesn't fire and the first page stands
  // after 1600 ms.
  topPage: () => ({ url: '/pages/index/index', route: { path: 'pages/index/index' }, component: { value: {} } }),
  preloadPage: async () => {},
}))
vi.mock('@/phone/layers/feedback', () => ({ showToast: () => {}, hideLoading: () => {}, forgetAnswers: () => {} }))
vi.mock('@/phone/storage/protected-key', () => import('@/phone/testing/protected-key'))
vi.mock('@/phone/device/device', () => ({ setIconBadge: () => {} }))
vi.mock('@/phone/capture/ready-pictures', () => ({ keepPicturesReady: () => {} }))
vi.mock('@/phone/device/launch', () => ({ getLaunchArguments: () => app.link, onNewIntent: () => {} }))
vi.mock('@/phone/network/network', () => ({ getNetworkType: () => 'wifi', onNetworkChange: () => {} }))
vi.mock('@/phone/layers/on-demand', () => ({ warmUpLayers: () => {} }))
vi.mock('@/phone/device/splash', () => ({ closeSplashScreen: async () => {} }))
vi.mock('@/phone/device/system', () => import('@/phone/testing/system'))
vi.mock('../push/push-messages', () => ({ initPushHandling: () => {} }))
vi.mock('../push/push-notices', () => ({
  restorePushAutoNotification: () => {},
  shouldSuppressPushBanner: () => false,
}))
vi.mock('../push/push-permission', () => ({ ensurePushPermission: async () => ({ granted: true }) }))

const countOf = (path: string) => requests.filter(request => request.path === path).length
/**
 * The token goes first, so that whatever reacts to the new session already finds it.
 */
const signIn = (uid: number) => {
  storeAuthTokens({ token: `${uid}.b.c` })
  setSession({ user: { uid, phone: String(uid), role: 'user' } })
}

// Must come before `launch`, whose delays would otherwise run on the real clock.
vi.useFakeTimers()
setServer(({ path }) => {
  if (path === '/user/me') return { data: { user: { uid: 1, phone: '1', role: 'user' } } }
  if (path === '/institutions/app-options') return { data: { regionOptions: [{ zh: '怡保', en: 'Ipoh' }] } }
  return { status: 404 }
})
// Stored before `launch`, which reads the kept options at once and fetches new ones only after the
// first page.
storage.set('institution_app_options_v2', { regionOptions: [{ zh: '吉隆坡', en: 'Kuala Lumpur' }] })
launch()

beforeEach(() => void requests.splice(0))

test('the first page knows the regions of an earlier run, and soon shows those of today', async () => {
  const names = computed(() => ['吉隆坡', '怡保'].map(region => formatRegionDisplay(region, 'en')))
  expect(names.value).toEqual(['Kuala Lumpur', '怡保'])
  // The options are fetched at 1600 ms, so 2000 ms is enough. The new list replaces the old one
  // whole: 吉隆坡 isn't in it and loses its English name.
  await vi.advanceTimersByTimeAsync(2000)
  expect(names.value).toEqual(['吉隆坡', 'Ipoh'])
})

test('a signed-out start asks nothing about a person', async () => {
  await vi.advanceTimersByTimeAsync(60_000)
  expect(requests.filter(({ path }) => /^\/(user|auth|cs)\//.test(path))).toEqual([])
})

test('the polls run in front and rest in the back', async () => {
  signIn(1)
  app.show()
  await vi.advanceTimersByTimeAsync(61_000)
  // The summary is answered with 404 here; what counts is that it was asked for.
  expect([countOf('/user/me'), countOf('/user/notifications/summary')]).toEqual([4, 4])
  // Set before `hide`, because delayed tasks and `sendTravelers` look at it to learn whether the
  // app is still in front.
  app.inFront = false
  app.hide()
  requests.splice(0)
  await vi.advanceTimersByTimeAsync(120_000)
  expect(requests).toEqual([])
})

test('the chats of one person are neither counted nor opened for the next', () => {
  storeLastUnreadTotal(5)
  saveCachedConversationId('platform', 7)
  // Person 1 is still signed in from the test before, so `lastUid` stays 1 and nothing is cleared.
  // Only person 2 is a change.
  signIn(1)
  expect([readLastUnreadTotal(), loadCachedConversationId('platform')]).toEqual([5, 7])
  signIn(2)
  expect([readLastUnreadTotal(), loadCachedConversationId('platform')]).toEqual([0, 0])
})

test('a start over a slow network asks once who is signed in', async () => {
  setServer(async () => {
    await sleepMs(600)
    return { data: { user: { uid: 3, phone: '3', role: 'user' } } }
  })
  signIn(3)
  // The polling test left the app in the back, where `launch` would skip `comeToFront`. In front,
  // a refresh falls due at 280 ms, while the answer takes 600 ms, and must not ask a second time.
  app.inFront = true
  launch()
  await vi.advanceTimersByTimeAsync(2000)
  expect(countOf('/user/me')).toBe(1)
})

test('a session that is refused at the start leads to the login, unless a shared card or a link has opened the app', async () => {
  setServer(async () => {
    await sleepMs(3000)
    return { status: 401 }
  })
  const startRefused = () => {
    // The middle part of a token carries its expiry in seconds; this one ran out a minute ago by
    // the faked clock.
    const expired = btoa(JSON.stringify({ exp: Math.floor(Date.now() / 1000) - 60 }))
    storeAuthTokens({ token: '1.b.c', refreshToken: 'refused' })
    setSession({ user: { uid: 1, phone: '1', role: 'user' } })
    writeAccessToken(`1.${expired}.c`)
    // Gives the badge something to lose: `launch` shows 5, and the refusal has to clear it.
    storeLastUnreadTotal(5)
    launch()
  }
  startRefused()
  // The page that the card opens tells of it once its code is there.
  stashShareOpenPending({ t: 'inst', id: 5 })
  // Between two moments: at 1600 ms `takeUpSession` notes that a card waits, and no answer comes
  // before 3000 ms. Taking the card away at 2000 ms therefore must not bring the login.
  await vi.advanceTimersByTimeAsync(2000)
  // Its school is open before the server has answered.
  consumeShareOpenPending()
  await vi.advanceTimersByTimeAsync(5000)
  expect([getTabBadgeTexts()[1], navigations]).toEqual(['', []])
  app.link = '/app/hub/sport/5'
  startRefused()
  await vi.advanceTimersByTimeAsync(5000)
  // `splice` also empties the list, so that the last start is judged by its own navigations.
  expect(navigations.splice(0)).toEqual([expect.stringContaining('hub-detail')])
  // Without a link or a waiting card nothing holds the login back, and it carries the top page's
  // address to return to.
  app.link = ''
  startRefused()
  await vi.advanceTimersByTimeAsync(5000)
  expect(navigations).toEqual(['relaunch /subPkg/login/login?redirect=%2Fpages%2Findex%2Findex'])
})
