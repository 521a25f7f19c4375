/*
 * Runs the binding of a waiting promoter code against a scripted server, one case for each kind of
 * answer. Each case starts with a stashed code and a signed-in person, then compares the requests
 * made, the last toast, and whether the code still waits. Fake timers let the pauses between tries
 * pass at once.
 */
import { beforeEach, expect, test, vi } from 'vitest'
import { storeAuthTokens } from '@/api/tokens'
import { noNetwork, requests, setServer } from '@/phone/testing/http'
import { setSession } from '@/session/session-store'
import { peekAffiliateRef, stashAffiliateRef } from './referral'
import { flushPendingAffiliateBindWithRetry } from './referral-binding'

const toasts = vi.hoisted((): string[] => [])
vi.mock('@/phone/network/http', () => import('@/phone/testing/http'))
vi.mock('@/phone/pages', () => import('@/phone/testing/pages'))
vi.mock('@/phone/layers/feedback', () => ({ showToast: (text: string) => toasts.push(text) }))
vi.mock('@/phone/storage/protected-key', () => import('@/phone/testing/protected-key'))
vi.mock('@/phone/device/device', () => ({ setIconBadge: () => {} }))
vi.mock('@/phone/device/system', () => import('@/phone/testing/system'))

const BIND = '/user/affiliate/bind'
const CONFIRM = `${BIND}/confirm`
const candidate = { status: 'candidate' }

beforeEach(() => {
  vi.useFakeTimers()
  // Emptied in place, because the mocked showToast holds on to this same array.
  toasts.length = 0
  stashAffiliateRef('TW8K26')
  storeAuthTokens({ token: 'a.b.c' })
  setSession({ user: { uid: 1, phone: '1', role: 'user' } })
})

/**
 * One answer of the server and what must follow: `asked` lists the request paths in order, a
 * missing `toast` means that none was shown, and `waits` says that the code stays stored for a
 * later try.
 */
interface Case {
  when: string
  bind: () => object
  confirm?: object
  selfAgentCode?: string
  asked: string[]
  toast?: string
  waits?: boolean
}

test.each<Case>([
  { when: 'bound', bind: () => ({ data: { result: 'bound' } }), asked: [BIND], toast: '推广归属已确认' },
  { when: 'taken', bind: () => ({ data: { result: 'locked' } }), asked: [BIND], toast: '已有归属，无法更换' },
  {
    when: 'the phone number is to be verified',
    // The candidate makes this answer final for the run, so there is one request, though the code
    // stays. Without it the loop would try again.
    bind: () => ({ data: { result: 'need_phone', attribution: candidate } }),
    asked: [BIND],
    toast: '请先验证手机号完成归属',
    waits: true,
  },
  {
    when: 'it was verified a moment ago',
    // A verified phone leads on to the confirm call, and its "bound" is what clears the code.
    bind: () => ({ data: { result: 'need_phone', phoneVerified: true } }),
    confirm: { result: 'bound' },
    asked: [BIND, CONFIRM],
    toast: '推广归属已确认',
  },
  {
    when: 'unknown to the server',
    // This error code is final: the code is dropped, and the server's own message is shown.
    bind: () => ({ status: 404, data: { error: 'AGENT_NOT_FOUND', message: '没有这个推广码' } }),
    asked: [BIND],
    toast: '没有这个推广码',
  },
  { when: "the person's own", bind: noNetwork, selfAgentCode: 'tw8k26', asked: [] },
  { when: 'without network', bind: noNetwork, asked: [BIND, BIND, BIND], toast: '网络错误', waits: true },
])('a code that is $when', async ({ bind, confirm = {}, selfAgentCode, asked, toast, waits = false }) => {
  setServer(({ path }) => (path === BIND ? bind() : { data: confirm }))
  // Awaited only after the timers have run, since the pauses of 0, 800 and 2000 ms would otherwise
  // never end. Not silent, or there would be no toasts to compare.
  const run = flushPendingAffiliateBindWithRetry({ silent: false, selfAgentCode })
  await vi.runAllTimersAsync()
  await run
  expect(requests.map(({ path }) => path)).toEqual(asked)
  // Without network each of the three tries shows a toast, so only the last one is compared.
  expect(toasts.at(-1)).toBe(toast)
  expect(peekAffiliateRef() !== null).toBe(waits)
})
