/*
 * Pins down the rules that the security pages rest on: how a bound number is masked, which step a
 * typed number leads to, which hint is shown first, and how devices are named. Users go through
 * `toSessionUser`, so the rules see fields in the shape that the session gives them.
 */
import { expect, test } from 'vitest'
import { toSessionUser } from '@/session/user'
import { maskBoundPhone, phoneStatusHint, phoneStepFor } from './bound-phone'
import { toDeviceRows } from './device-rows'

const userWith = (fields: object) => toSessionUser({ uid: 1, phone: '13800010001', ...fields })!

test('a bound number is shown with its country and without its middle', () => {
  // No known country matches "+4412345", so it loses its dial code and all seven digits are masked
  // as the local number.
  expect(['13800010001', '+60123456789', '+4412345'].map(maskBoundPhone)).toEqual([
    '+86 138****0001',
    '+60 1****6789',
    '****2345',
  ])
})

// "TH 112223344" has the same digits as the bound Malaysian number; the country alone makes it
// another number.
test.each([
  [{ phone: '' }, 'CN 13900000000', 'bind'],
  [{ phone: '+8613800010001', phoneCorrectionAvailable: true }, 'CN 13800010001', 'reverify'],
  [{ phone: '+60112223344' }, 'MY 112223344', 'reverify'],
  [{ phone: '+60112223344', phoneCorrectionAvailable: true }, 'TH 112223344', 'correct'],
  [{}, 'CN 13900000000', 'bind'],
])('with %o, proving %s means "%s"', (fields, typed, step) => {
  const [countryCode, phone] = typed.split(' ') as [string, string]
  expect(phoneStepFor(userWith(fields), { countryCode, phone })).toBe(step)
})

test('a restriction is told before a deadline', () => {
  // Months count from 0, so 2 is March.
  const due = { needsPhoneReverify: true, reverifyDeadlineAt: new Date(2026, 2, 5, 12).toISOString() }
  const users = [due, { ...due, phoneRestrictionLevel: 'hard' }, { ...due, reverifyDeadlineAt: null }].map(userWith)
  expect(users.map(phoneStatusHint)).toEqual(['请在 3月5日 前完成验证', '部分功能已受限，请尽快验证', ''])
})

test('only a device that says so is shown as the mini-program', () => {
  const labels = ['Apple iPhone 13', 'apple iphone-13', 'Pixel 8 MP-Weixin', 'Pixel 8', '']
  // Only the first device is the current one.
  const rows = toDeviceRows(labels.map((deviceLabel, at) => ({ deviceId: `d${at}`, deviceLabel, isCurrent: at === 0 })))
  expect(rows.map(({ hardware, isMiniProgram }) => [hardware, isMiniProgram])).toEqual([
    ['Apple iPhone 13', false],
    ['apple iphone-13', false],
    ['Pixel 8', true],
    ['Pixel 8', false],
    ['—', false],
  ])
})
