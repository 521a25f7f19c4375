/** From tab to tab: the tapped one is marked at once, the last of several taps wins, and pictures wait meanwhile. */
import { shallowRef } from 'vue'
import { appEventBus } from '@/base/event-bus'
import { latestOnly } from '@/base/latest'
import { writeLogLine } from '@/base/log'
import { sleepMs } from '@/base/timers'
import { t } from '@/locale/lookup'
import { pauseBackgroundMediaDownloads, resumeBackgroundMediaDownloads } from '@/media/cache/downloads'
import { showToast } from '@/phone/layers/feedback'
import { addNavigationGuard, findRoute, preloadPage, routePathOf, switchTab, type PageUrl } from '@/phone/pages'
import { MSG_HUB_TAB } from '@/session/message-hub'
import { hasPendingCs } from '../links/hand-off'

// --- quiet after a switch ----------------------------------------------------------------------------------------------

const QUIET_MS = 420
const DOWNLOADS_WAIT_MS = 460

let quietUntil = 0
let resumeTimer: ReturnType<typeof setTimeout> | undefined

export function beginTabSwitchWindow(): void {
  quietUntil = Date.now() + QUIET_MS
  if (resumeTimer === undefined) pauseBackgroundMediaDownloads()
  clearTimeout(resumeTimer)
  resumeTimer = setTimeout(() => {
    resumeTimer = undefined
    resumeBackgroundMediaDownloads()
  }, DOWNLOADS_WAIT_MS)
}

/** How long a tab page should still hold back what it refreshes when it shows. */
export function getTabSwitchQuietMs(): number {
  return Math.max(0, quietUntil - Date.now())
}

// --- one switch at a time ----------------------------------------------------------------------------------------------

/** After this time the new tab is in front, perhaps still without its content. */
const SHOWN_MS = 150

/** The tab that a person has tapped, until its page is in front. */
export const wantedTab = shallowRef<number | undefined>()
const requests = latestOnly()
let waitingUrl: PageUrl | undefined
let isSwitching = false

/** While another switch is under way only the latest request is kept. */
export function queueSwitchTab(url: PageUrl): void {
  waitingUrl = url
  wantedTab.value = findRoute(url)?.tab
  beginTabSwitchWindow()
  if (!isSwitching) void switchToWaiting()
}

async function switchToWaiting(): Promise<void> {
  isSwitching = true
  while (waitingUrl) {
    const url = waitingUrl
    waitingUrl = undefined
    await Promise.race([openTab(url), sleepMs(SHOWN_MS)])
  }
  isSwitching = false
  wantedTab.value = undefined
}

async function openTab(url: PageUrl): Promise<void> {
  const isLatest = requests.begin()
  try {
    await switchTab(url)
  } catch (error) {
    writeLogLine('warn', 'tabs', `${url} did not open`, error)
    if (isLatest()) showToast(t('common.loadFailed'))
  }
}

/** Stands before every tab switch, whoever asks for it. */
export function installTabSwitchInterceptor(): void {
  addNavigationGuard((kind, url) => {
    if (kind !== 'switchTab') return
    beginTabSwitchWindow()
    // A chat that was left open makes room for the list, unless another one is about to open.
    if (routePathOf(url) === routePathOf(MSG_HUB_TAB) && !hasPendingCs()) appEventBus.emit('TAB_ENTER_MSG_HUB_LIST')
  })
}

// --- ahead of the first tap --------------------------------------------------------------------------------------------

/** The other tabs, and the level test, whose page takes longest. */
const PRELOADS = [
  ['/pages/mine/mine', 120],
  ['/pages/enrollment-cart/enrollment-cart', 480],
  ['/subPkgCefr/cefr-assessment/age-select', 1600],
  [MSG_HUB_TAB, 2800],
] as const

/** Call it when the first page stands. */
export function schedulePagePreloads(): void {
  for (const [url, ms] of PRELOADS) setTimeout(() => preloadPage(url).catch(() => {}), ms)
}
