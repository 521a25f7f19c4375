/*
 * Runs the push and unread-count modules against a faked phone, server and page stack. The fakes
 * write what they were asked to show into one shared `phone` record, and `initPushHandling` leaves
 * its listener there, so a test delivers a push by calling `phone.push`. The tests then read
 * notices, dialogs, toasts, navigations and badges back. Storage, session and page start afresh
 * before each test, because the code under test remembers earlier alerts, prompts and totals.
 */
import { beforeEach, expect, test, vi } from 'vitest'
import { storeAuthTokens } from '@/api/tokens'
import { PLATFORM_DESK } from '@/model/chat/desk'
import type { Notice, PushEvent } from '@/phone/device/notifications'
import { storage } from '@/phone/storage/storage'
import { noNetwork, requests, setServer } from '@/phone/testing/http'
import { navigations, openAt } from '@/phone/testing/pages'
import { getTabBadgeTexts } from '@/session/badges'
import { setSession } from '@/session/session-store'
import { refreshNotificationSummary } from './notices'
import { initPushHandling } from './push-messages'
import { setActiveCsChatContext, setCsPageForeground } from './push-notices'
import { parsePushPayload } from './push-payload'
import { ensurePushPermission, turnOnNotifications } from './push-permission'

/**
 * Hoisted because `vi.mock` factories run ahead of ordinary module code and need this record to
 * exist already.
 */
const phone = vi.hoisted(() => ({
  push: (_event: PushEvent) => {},
  notices: [] as Notice[],
  dialogs: [] as string[],
  toasts: [] as string[],
  /** What the browser knows once it has asked the person. */
  answer: 'granted',
  vibrations: 0,
  permission: 'granted',
}))
vi.mock('@/phone/network/http', () => import('@/phone/testing/http'))
vi.mock('@/phone/pages', () => import('@/phone/testing/pages'))
vi.mock('@/phone/storage/protected-key', () => import('@/phone/testing/protected-key'))
vi.mock('@/phone/device/device', () => ({
  setIconBadge: () => {},
  vibrate: () => phone.vibrations++,
  // The refusal makes `openNotificationSettings` fall back to its toast, which the "denied" row
  // below expects.
  openPhoneSettings: () => Promise.reject(new Error('out of reach')),
}))
vi.mock('@/phone/layers/feedback', () => ({
  showToast: (text: string) => phone.toasts.push(text),
  // `push` returns the new length, at least 1, so `< 0` is false: the dialog is recorded and
  // answered with no.
  showDialog: async ({ title }: { title: string }) => phone.dialogs.push(title) < 0,
}))
vi.mock('@/phone/device/notifications', () => ({
  notificationState: () => phone.permission,
  // The answer also becomes the state, so `explainRefusal` reads the same outcome that the request
  // returned.
  requestNotifications: async () => (phone.permission = phone.answer),
  // Keeps the real listener. The reset before each test must leave `push` alone, since
  // `initPushHandling` installs it a single time.
  onPush: (listener: typeof phone.push) => (phone.push = listener),
  pushClientId: () => 'client',
  setAutomaticNotices: () => {},
  showNotice: (notice: Notice) => phone.notices.push(notice),
}))
vi.mock('@/phone/device/system', () => import('@/phone/testing/system'))

initPushHandling()

function signIn(uid: string, fields = {}): void {
  // The middle part of the token holds an expiry one hour ahead, in seconds.
  const claims = btoa(JSON.stringify({ exp: Math.floor(Date.now() / 1000) + 3600 }))
  storeAuthTokens({ token: `${uid}.${claims}.sig`, refreshToken: uid })
  setSession({ user: { uid, ...fields } })
}

beforeEach(() => {
  storage.keys().forEach(key => storage.remove(key))
  Object.assign(phone, { notices: [], dialogs: [], toasts: [], vibrations: 0, permission: 'granted' })
  openAt('/pages/index/index')
  // This also forgets the open chat, so that none is carried over from the test before.
  setCsPageForeground(false)
  setServer(() => ({ status: 404 }))
  signIn('reader')
})

const receive = (data: PushEvent['data']) => phone.push({ type: 'receive', data })

// In the first row the outer text is parsed and the inner `payload` is spread over it, which puts
// `type` and `convId` side by side. Unreadable text yields an empty record instead of an error.
test.each([
  [{ payload: '{"type":"cs","payload":{"convId":7}}' }, { type: 'cs', convId: 7 }],
  ['{"msgType":"system"}', { msgType: 'system' }],
  [{ payload: 'not JSON' }, {}],
  [[1], {}],
])('%j is about %j', (message, about) => {
  expect(parsePushPayload(message)).toMatchObject(about)
})

const chat7 = { desk: PLATFORM_DESK, conversationId: 7 }
// With no chat open, the list hides a push about any chat. In "its chat" the text '7' becomes the
// number 7 and matches by conversation, whatever the desk. In "another chat" `hubItemId` matters:
// without it the push would count as the platform's, the same desk as `chat7`, and be hidden. The
// school's chat has no conversation number and matches by desk 5.
test.each([
  { where: 'another page', chat: null, payload: { type: 'cs' }, shown: true },
  { where: 'the list of chats', chat: null, payload: { type: 'cs', conversationId: 8 }, shown: false },
  { where: 'its chat', chat: chat7, payload: { type: 'cs', conversationId: '7', hubItemId: 3 }, shown: false },
  { where: 'another chat', chat: chat7, payload: { type: 'cs', conversationId: 8, hubItemId: 3 }, shown: true },
  {
    where: "a school's chat",
    chat: { desk: { kind: 'institution', subjectId: 5 } as const },
    payload: { institutionId: 5 },
    shown: false,
  },
])('a push on $where: notice $shown, else a vibration', ({ where, chat, payload, shown }) => {
  if (where !== 'another page') setCsPageForeground(true)
  setActiveCsChatContext(chat)
  receive({ title: '平台客服', content: '您好', payload })
  expect([phone.notices.length, phone.vibrations]).toEqual(shown ? [1, 0] : [0, 1])
})

test('a sign-in elsewhere is told once, and never on the phone that it happened on', () => {
  const alert = (excludeDeviceId: string) => ({
    content: '…',
    messageId: 3,
    payload: { type: 'security_login', excludeDeviceId },
  })
  // An alert about this phone itself returns before its key is stored, so the next one is still
  // told although it has the same `messageId`.
  receive(alert('phone-1'))
  expect(phone.dialogs).toEqual([])
  receive(alert('phone-2'))
  // The key stored by the first telling is "3", taken from `messageId`, so the repeat is dropped.
  receive(alert('phone-2'))
  expect(phone.dialogs).toEqual(['其他设备登录提醒'])
})

test('nothing of an account is shown to whoever has signed out of it', () => {
  setSession(null)
  // `receivePush` returns before it touches the badge, so the 3 isn't applied either.
  receive({ title: '平台客服', content: '您好', badge: 3, payload: { type: 'cs' } })
  receive({ content: '…', payload: { type: 'security_login', excludeDeviceId: 'phone-2' } })
  expect([phone.notices, phone.dialogs, getTabBadgeTexts()[1]]).toEqual([[], [], ''])
})

test('a badge counts only when it is a number, and a tap leads to what the push is about', () => {
  receive({ badge: '12' })
  // Neither this nor the next push replaces the 12: one carries no number, the other is below
  // zero.
  receive({ badge: '' })
  receive({ badge: -1 })
  expect(getTabBadgeTexts()[1]).toBe('12')
  phone.push({ type: 'click', data: { payload: '{"type":"user_review_audit"}' } })
  expect(navigations).toEqual(['push /subPkg/my-reviews/my-reviews'])
})

// The wait is 3 days after one prompt and 7 after more, and the exact day is enough: 3 of 3 asks,
// 6 of 7 doesn't.
test.each([
  { prompts: 0, daysSince: 0, asks: true },
  { prompts: 1, daysSince: 2, asks: false },
  { prompts: 1, daysSince: 3, asks: true },
  { prompts: 3, daysSince: 6, asks: false },
  { prompts: 3, daysSince: 7, asks: true },
])('after $prompts refusals, the last $daysSince days ago: asks is $asks', async ({ prompts, daysSince, asks }) => {
  phone.permission = 'not_determined'
  if (prompts) {
    storage.set('push_perm_prompt_count_v1', prompts)
    // Both times are needed: the wait runs from the refusal after one prompt, from the last prompt
    // after several.
    for (const key of ['push_perm_last_prompt_at_v1', 'push_perm_user_dismissed_at_v1'])
      storage.set(key, Date.now() - daysSince * 86_400_000)
  }
  // The faked dialog says no, so the result is `dismissed` and the browser itself is never asked.
  expect(await ensurePushPermission()).toEqual(
    asks ? { granted: false, dismissed: true } : { granted: false, skipped: true, reason: 'cooldown' },
  )
})

test.each([
  ['granted', []],
  ['denied', ['您已关闭通知权限。请在系统设置中允许「Tarnwell」发送通知。']],
  // The browser's question was closed without an answer: its settings don't list the app yet.
  ['not_determined', ['未开启通知。可稍后在「设置 → 消息通知」中开启。']],
  ['unsupported', ['当前浏览器不能显示通知。']],
])('turning notifications on asks the browser; when that ends in "%s", it says %j', async (answer, said) => {
  Object.assign(phone, { permission: 'not_determined', answer })
  // The toast is awaited within `turnOnNotifications`, so it is there by the time the list is
  // compared.
  expect([await turnOnNotifications(), phone.toasts]).toEqual([answer === 'granted', said])
})

test('unread chats come from the older count when there is no summary: agents see what waits for them', async () => {
  // 1 of their own, 3 from school 102 and 5 from the platform make the 9 expected below.
  const unread = { own: 1, notices: 0, schools: { 102: 3 }, promoter: 0, platform: 5 }
  setServer(() => ({ data: { csUnread: 9, systemUnread: 0, unread } }))
  expect(await refreshNotificationSummary()).toMatchObject({ csTotal: 9, total: 9 })
  // The failing summary sends the refresh to the older count, where an agent gets 4 and anybody
  // else 2.
  setServer(({ path }) => (path === '/cs/unread-count' ? { data: { agentUnread: 4, userUnread: 2 } } : { status: 500 }))
  signIn('family')
  expect(await refreshNotificationSummary()).toMatchObject({ csTotal: 2, total: 2 })
  signIn('agent', { isCsAgent: true })
  expect(await refreshNotificationSummary()).toMatchObject({ csTotal: 4, total: 4 })
  // Now both requests fail, and the 4 comes from the summary that the last refresh cached.
  setServer(noNetwork)
  expect(await refreshNotificationSummary()).toMatchObject({ total: 4 })
  expect(getTabBadgeTexts()[1]).toBe('4')
})

test('only growth is announced, and to the person whom it concerns', async () => {
  // The server function reads this variable at each request, so changing it changes the next
  // answer.
  let systemUnread = 1
  const latest = { type: 'system', title: '审核通过', body: '您的机构已上线' }
  setServer(({ path }) => (path.endsWith('/summary') ? { data: { systemUnread, latest } } : {}))
  signIn('a')
  // Without `notify` the total 1 is only stored as the starting point, so the next refresh finds
  // no growth.
  await refreshNotificationSummary()
  await refreshNotificationSummary({ notify: true })
  expect(phone.notices).toEqual([])
  systemUnread = 2
  // 2 is more than the stored 1 and is announced; the second refresh compares 2 with 2 and stays
  // silent.
  await refreshNotificationSummary({ notify: true })
  await refreshNotificationSummary({ notify: true })
  // What came while its list was in sight is no news afterwards.
  setCsPageForeground(true)
  // The 3 is stored as the last total before the notice is held back, so it is no growth once the
  // list is out of sight.
  systemUnread = 3
  await refreshNotificationSummary({ notify: true })
  setCsPageForeground(false)
  await refreshNotificationSummary({ notify: true })
  expect(phone.notices.map(({ title }) => title)).toEqual(['审核通过'])

  // Left pending on purpose: the account changes before the answer arrives, and the differing
  // `uid` makes the refresh return zeros.
  const late = refreshNotificationSummary()
  setSession(null)
  signIn('b')
  expect(await late).toMatchObject({ total: 0 })
  setSession(null)
  // Emptied so that the count below covers the signed-out refresh alone, which returns before
  // asking the server.
  requests.length = 0
  await refreshNotificationSummary()
  expect([getTabBadgeTexts()[1], requests.length, storage.get('notification_summary_cache')]).toEqual([
    '',
    0,
    undefined,
  ])
})
