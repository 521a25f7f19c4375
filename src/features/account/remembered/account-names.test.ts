/*
 * Checks country, dial code and masked number together. A number with an unknown dial code keeps
 * its digits, gets no dial code and falls back to the first country.
 */
import { expect, test } from 'vitest'
import { namesOfAccount } from './account-names'

test.each([
  ['13800010001', 'CN', '+86', '138****0001'],
  ['+8613800010001', 'CN', '+86', '138****0001'],
  ['+60123456789', 'MY', '+60', '1****6789'],
  ['+447700900123', 'CN', '', '447****0123'],
  ['12345', 'CN', '', '12345'],
])('%s', (account, code, dial, maskedPhone) => {
  const names = namesOfAccount({ account, nickName: '' })
  expect([names.country.code, names.dial, names.maskedPhone]).toEqual([code, dial, maskedPhone])
})
