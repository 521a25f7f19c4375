/** What the app does by itself when it starts, comes to the front and leaves it. */
import { watch } from 'vue'
import { migratePlainAccessToken, readAccessToken } from '@/api/tokens'
import { appEventBus } from '@/base/event-bus'
import { sleepMs } from '@/base/timers'
import { pauseBackgroundMediaDownloads, resumeBackgroundMediaDownloads } from '@/media/cache/downloads'
import { afterFirstPicture, readyFirstPictures } from '@/media/cache/first-pictures'
import { deleteUnnamedFiles } from '@/media/cache/local-files'
import { fetchMediaRegionHint } from '@/media/signing/region'
import { isAppInFront, onAppHide, onAppShow } from '@/phone/device/app-state'
import { getLaunchArguments, onNewIntent } from '@/phone/device/launch'
import { closeSplashScreen } from '@/phone/device/splash'
import { forgetAnswers, hideLoading } from '@/phone/layers/feedback'
import { warmUpLayers } from '@/phone/layers/on-demand'
import { topPage } from '@/phone/pages'
import { forgetChatsOf, keepChatsOnlyOf } from '@/records/chat/local-chats'
import { fetchInstitutionAppOptions, getCachedInstitutionAppOptions } from '@/records/institutions/app-options'
import { forgetDataOfDueAccounts } from '@/session/accounts/account-traces'
import { clearAllUnreadBadges, MESSAGES_TAB, readLastUnreadTotal, setTabBadgeCount } from '@/session/badges'
import { redirectToLogin } from '@/session/login-redirect'
import { sendKeptSignOut } from '@/session/logout'
import { stopNotificationSummaryPolling, stopProfilePolling } from '@/session/polls'
import { refreshUserProfile, restoreSession, startProfilePolling } from '@/session/refresh'
import { setupAuthInterceptor } from '@/session/route-guards'
import { followOtherWindows, getCurrentUser, isLoggedIn, loadStoredUser } from '@/session/session-store'
import { handleLaunchArguments, readDeepLink } from '../links/deep-links'
import { loadAffiliateAgent } from '../promotion/affiliate-agent'
import { peekAffiliateRef } from '../promotion/referral'
import { refreshNotificationSummary, startNotificationSummaryPolling } from '../push/notices'
import { initPushHandling } from '../push/push-messages'
import { restorePushAutoNotification } from '../push/push-notices'
import { peekShareOpenPending } from '../share/share-open'
import { installTabSwitchInterceptor, schedulePagePreloads } from '../tabs/tab-switch'
import { watchNetworkRecovery } from './network-recovery'

/** Before the first page: who is signed in, and which pages they may open. Nothing in here waits. */
export function launch(): void {
  readyFirstPictures()
  // The first page names regions by them.
  getCachedInstitutionAppOptions()
  migratePlainAccessToken()
  loadStoredUser()
  followOtherWindows()
  lastUid = getCurrentUser()?.uid
  keepChatsOnlyOf(lastUid)
  appEventBus.on('account_data_forgotten', ({ uid }) => {
    forgetChatsOf(uid)
    void deleteUnnamedFiles().catch(() => {})
  })
  void forgetDataOfDueAccounts()
  setTabBadgeCount(MESSAGES_TAB, isLoggedIn() ? readLastUnreadTotal() : 0)
  setupAuthInterceptor()
  installTabSwitchInterceptor()

  initPushHandling()
  appEventBus.on('PUSH_MESSAGE_RECEIVED', refreshCounts)
  watchNetworkRecovery()
  appEventBus.on('home_network_recovered', refreshSession)
  appEventBus.on('home_network_recovered', sendKeptSignOut)
  appEventBus.on('home_network_recovered', loadAffiliateAgent)
  void handleLaunchArguments(getLaunchArguments(), { cold: true })
  onNewIntent(link => void handleLaunchArguments(link))

  const firstPage = firstPageStands()
  void runWarmStart(firstPage)
  void firstPage.then(fetchMediaRegionHint)
  appEventBus.on('account-changed', onAccountChanged)
  void takeUpSession(firstPage)

  onAppShow(comeToFront)
  onAppHide(leaveFront)
  if (isAppInFront()) comeToFront()
}

// --- the first page ----------------------------------------------------------------------------------------------------

/** A start that takes longer shows how far it is. */
const SPLASH_MAX_MS = 1600

/** When the app started (ms). Work that isn't urgent begins only some time later, so that it doesn't slow the start. */
export let warmStartAt = 0

async function runWarmStart(firstPage: Promise<void>): Promise<void> {
  warmStartAt = Date.now()
  pauseBackgroundMediaDownloads()
  await firstPage
  resumeBackgroundMediaDownloads()
  await closeSplashScreen()
  afterFirstPicture(schedulePagePreloads)
  afterFirstPicture(warmUpLayers)
  afterFirstPicture(() => later(code => isLoggedIn() && code.loadCachedCefrProfiles()))
  void loadAffiliateAgent()
  // A page that a link has opened names regions, too.
  void fetchInstitutionAppOptions()
}

function firstPageStands(): Promise<void> {
  const hasContent = () => Boolean(topPage()?.component.value)
  const stands = new Promise<void>(resolve => watch(hasContent, () => resolve(), { once: true, flush: 'post' }))
  return Promise.race([stands, sleepMs(SPLASH_MAX_MS)])
}

// --- the session -------------------------------------------------------------------------------------------------------

async function takeUpSession(firstPage: Promise<void>): Promise<void> {
  // Asked now: by the time the server answers, the shared page may be open and no longer count as waiting.
  const opensShared = firstPage.then(() => Boolean(peekShareOpenPending() ?? readDeepLink(getLaunchArguments())))
  if (await restoreSession({ skipLoginRedirect: true })) {
    void refreshUserProfile({ notify: false })
    return
  }
  clearAllUnreadBadges()
  // Whoever opens a shared card or a link sees it first, signed in or not.
  if (!(await opensShared)) redirectToLogin()
}

let lastUid: number | string | undefined

function onAccountChanged(): void {
  const uid = getCurrentUser()?.uid
  if (uid !== lastUid) {
    clearAllUnreadBadges()
    forgetAnswers()
  }
  keepChatsOnlyOf(uid)
  lastUid = uid
  void loadAffiliateAgent()
  if (!isLoggedIn()) return stopNotificationSummaryPolling()
  later(code => code.ensurePushPermission())
  refreshCounts()
  laterInFront(600, sendPendingOrders)
  setTimeout(() => later(code => code.flushPendingAffiliateBindWithRetry()), 600)
}

/** Without network the code may be missing. The next occasion brings the next try. */
function later(task: (code: typeof import('./later')) => unknown): void {
  void import('./later').then(task, () => {})
}

function refreshCounts(): void {
  if (isLoggedIn()) void refreshNotificationSummary()
}

// --- to the front and back ---------------------------------------------------------------------------------------------

/** Unless the app has left the front by then. */
function laterInFront(ms: number, task: () => unknown): void {
  setTimeout(() => isAppInFront() && task(), ms)
}

function comeToFront(): void {
  hideLoading()
  restorePushAutoNotification()
  void sendKeptSignOut()
  laterInFront(280, refreshSession)
  laterInFront(1800, () => later(code => code.checkForAppUpdate()))
  laterInFront(1800, sendTravelers)
}

function refreshSession(): void {
  if (!readAccessToken()) return
  void refreshUserProfile()
  startProfilePolling()
  laterInFront(320, refreshCounts)
  laterInFront(600, sendPendingOrders)
  laterInFront(1600, followNotices)
  laterInFront(1600, tellPromoterCode)
}

/** A code that has only been kept until now counts from here on, and the next order may be paid soon. */
function tellPromoterCode(): void {
  if (peekAffiliateRef()) later(code => code.flushPendingAffiliateBindWithRetry())
}

async function sendPendingOrders(): Promise<void> {
  // Without network its code may be missing. The network's return brings the next try.
  const orders = await import('@/records/enrollment/order-sync').catch(() => null)
  orders?.sendPendingOrders()
}

/** Kept once it is loaded: an app that is closing has no time left to load code. */
let travelerFlush: typeof import('@/records/arrival-card/cloud-flush') | null = null

async function sendTravelers(): Promise<void> {
  if (!isLoggedIn()) return
  travelerFlush ??= await import('@/records/arrival-card/cloud-flush').catch(() => null)
  if (!isAppInFront()) void travelerFlush?.flushMdacTravelersOnHide()
  void travelerFlush?.flushMdacTravelersOnResume()
}

/** The counts don't wait for a person who is asked about notices. */
function followNotices(): void {
  if (!isLoggedIn()) return
  later(code => code.ensurePushPermission())
  startNotificationSummaryPolling()
}

function leaveFront(): void {
  restorePushAutoNotification()
  stopNotificationSummaryPolling()
  stopProfilePolling()
  void sendTravelers()
}
