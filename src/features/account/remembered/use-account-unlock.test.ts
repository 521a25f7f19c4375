/*
 * Runs the unlocking of a remembered account against real lock and account records, with the
 * phone's biometrics, messages and protected keys faked. Each test sets a lock, calls `unlock`,
 * and then compares its result with what is left of the account.
 */
import { beforeEach, expect, test, vi } from 'vitest'
import { nextTick } from 'vue'
import { storage } from '@/phone/storage/storage'
import { savePatternLock, setBiometricLoginEnabled } from '@/session/accounts/quick-unlock'
import { findRememberedAccount, rememberAccountSession } from '@/session/accounts/remembered-accounts'
import { useAccountUnlock } from './use-account-unlock'

/**
 * `vi.mock` calls are moved above the imports, so the state that the fake biometrics read is
 * hoisted with them. Tests change its fields and never replace the object.
 */
const phone = vi.hoisted(() => ({ enrolled: true, failure: '' }))
vi.mock('@/phone/layers/feedback', () => ({ showToast: () => {} }))
vi.mock('@/phone/storage/protected-key', () => import('@/phone/testing/protected-key'))
vi.mock('@/phone/identity/biometrics', () => ({
  biometricSupport: () => ({ supported: true, enrolled: phone.enrolled, kind: 'fingerprint' }),
  // Resolving stands for the owner, and a failure is told apart by the `code` on the error.
  checkBiometric: async () => {
    if (phone.failure) throw Object.assign(new Error(), { code: phone.failure })
  },
}))

const right = { ok: true, nodes: [0, 1, 2, 5] }
const wrong = { ok: true, nodes: [0, 3, 6, 7] }
const account = () => findRememberedAccount('13800010001')

beforeEach(() => {
  // Emptied before the account is stored, so that no lock or count of wrong patterns reaches the
  // next test.
  storage.keys().forEach(key => storage.remove(key))
  Object.assign(phone, { enrolled: true, failure: '' })
  rememberAccountSession({ account: '13800010001', token: 'a.b.c', refreshToken: 'r' })
})

test('the fifth wrong pattern in a row leaves only a fresh sign-in, also when the pad was closed between', async () => {
  savePatternLock('13800010001', right.nodes)
  const { unlock, drawing, onPattern } = useAccountUnlock()
  const first = unlock('13800010001')
  // Four wrong patterns stay below the limit of five, and the right one after them must set the
  // count back to zero. Otherwise the next round would lock too early.
  for (let tries = 0; tries < 4; tries++) onPattern(wrong)
  onPattern(right)
  expect(await first).toBe('open')

  void unlock('13800010001')
  for (let tries = 0; tries < 3; tries++) onPattern(wrong)
  // Closing the pad must not reset the count: the three tries before it and the two after it make
  // five.
  drawing.value = false
  const last = unlock('13800010001')
  for (let tries = 0; tries < 2; tries++) onPattern(wrong)
  expect(await last).toBe('refused')
  expect([drawing.value, account()?.rememberedAfterLogout]).toEqual([false, true])
})

test('a closed pad opens nothing', async () => {
  savePatternLock('13800010001', right.nodes)
  const { unlock, drawing } = useAccountUnlock()
  const result = unlock('13800010001')
  await nextTick()
  drawing.value = false
  expect(await result).toBe('refused')
  expect(account()?.rememberedAfterLogout).toBe(false)
})

// `kept` is true while the session can still be opened, false when the account is listed but wants
// a fresh sign-in, and undefined when its record is gone altogether.
test.each([
  { what: 'the owner', result: 'open', kept: true },
  { what: 'a cancel', failure: 'CANCELLED', result: 'refused', kept: true },
  { what: 'too many wrong fingers', failure: 'LOCKOUT', result: 'refused', kept: undefined },
  { what: 'a phone that knows no finger any more', enrolled: false, result: 'sign-in', kept: false },
])('a fingerprint lock and $what', async ({ failure = '', enrolled = true, result, kept }) => {
  setBiometricLoginEnabled('13800010001', true)
  Object.assign(phone, { failure, enrolled })
  expect(await useAccountUnlock().unlock('13800010001')).toBe(result)
  expect(account() && !account()!.rememberedAfterLogout).toBe(kept)
})
