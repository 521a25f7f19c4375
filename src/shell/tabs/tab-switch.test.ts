/*
 * Runs the real tab switching and chat hand-off against a fake phone, with downloads replaced by
 * spies. The guard and the two bus listeners are set up once on load, and fake timers step through
 * the waits. The module's own state lives on from test to test, while clock, call counts and page
 * are set afresh.
 */
import { beforeEach, expect, test, vi } from 'vitest'
import { appEventBus } from '@/base/event-bus'
import { pauseBackgroundMediaDownloads, resumeBackgroundMediaDownloads } from '@/media/cache/downloads'
import { PLATFORM_DESK } from '@/model/chat/desk'
import { navigations, openAt } from '@/phone/testing/pages'
import { openHubCs, openPlatformCs, takePendingChat } from '../links/hand-off'
import { getTabSwitchQuietMs, installTabSwitchInterceptor, queueSwitchTab, wantedTab } from './tab-switch'

vi.mock('@/media/cache/downloads', () => ({
  pauseBackgroundMediaDownloads: vi.fn(),
  resumeBackgroundMediaDownloads: vi.fn(),
}))
vi.mock('@/phone/layers/feedback', () => ({ showToast: () => {} }))
vi.mock('@/phone/pages', () => import('@/phone/testing/pages'))

const MESSAGES = '/pages/customer-service/customer-service'
const entered = vi.fn()
const opened = vi.fn()
// `clearAllMocks` empties the counts of these spies but leaves them subscribed, so registering
// them once is enough.
appEventBus.on('TAB_ENTER_MSG_HUB_LIST', entered)
appEventBus.on('OPEN_PENDING_PLATFORM_CS', opened)
installTabSwitchInterceptor()

beforeEach(() => {
  vi.useFakeTimers()
  vi.clearAllMocks()
  openAt('/pages/index/index')
})

test('of several quick taps the last one wins, and downloads wait for the whole burst', async () => {
  queueSwitchTab('/pages/mine/mine')
  queueSwitchTab('/pages/enrollment-cart/enrollment-cart')
  queueSwitchTab(MESSAGES)
  expect(wantedTab.value).toBeDefined()
  // The first tap opens at once, and the third overwrites the second while it waits. By 459 ms the
  // 420 ms quiet is over, but the 460 ms wait for downloads is not.
  await vi.advanceTimersByTimeAsync(459)
  expect(navigations).toEqual(['switchTab /pages/mine/mine', `switchTab ${MESSAGES}`])
  expect([wantedTab.value, getTabSwitchQuietMs()]).toEqual([undefined, 0])
  expect(resumeBackgroundMediaDownloads).not.toHaveBeenCalled()
  await vi.advanceTimersByTimeAsync(1)
  expect(pauseBackgroundMediaDownloads).toHaveBeenCalledOnce()
  expect(resumeBackgroundMediaDownloads).toHaveBeenCalledOnce()
})

test('the messages tab shows its list, unless a chat is about to open there', async () => {
  queueSwitchTab(MESSAGES)
  expect(entered).toHaveBeenCalledOnce()
  openAt('/pages/index/index')
  openHubCs('abc')
  openHubCs(42, ' 体能馆 ')
  expect(entered).toHaveBeenCalledOnce()
  expect(takePendingChat()).toEqual({ desk: { kind: 'hub', subjectId: 42 }, name: '体能馆', seed: '' })

  openAt(MESSAGES)
  openPlatformCs('客服', '你好')
  expect([navigations, opened.mock.calls.length]).toEqual([[], 1])
  // Taking the chat also clears it, so the second call gives null.
  expect([takePendingChat(), takePendingChat()]).toEqual([{ desk: PLATFORM_DESK, name: '客服', seed: '你好' }, null])
})
