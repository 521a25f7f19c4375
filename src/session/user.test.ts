/*
 * Checks maskPhoneNumber by table, from mainland and foreign numbers to one too short to be
 * masked.
 */
import { expect, test } from 'vitest'
import { maskPhoneNumber } from './user'

test.each([
  ['13800010001', '138****0001'],
  ['+8613800010001', '+86 138****0001'],
  ['+60123456789', '+60 1****6789'],
  ['+12025550123', '+1 20****0123'],
  ['123456', '123456'],
])('%s is shown as %s', (phone, shown) => expect(maskPhoneNumber(phone)).toBe(shown))
