/*
 * Checks how the code is drawn from scanned text: a query key in any letter case wins over the
 * path, and text that can't be decoded comes back whole.
 */
import { expect, test, vi } from 'vitest'
import { inviteCodeIn } from './scan-family-invite'

vi.mock('@/phone/capture/pickers', () => ({}))
vi.mock('@/phone/layers/feedback', () => ({}))
vi.mock('@/phone/pages', () => ({}))

test.each([
  ['https://a.test/bind/Ab_9-x?x=1', 'Ab_9-x'],
  ['https://a.test/invite/path?zipcode=1&INVITECODE=a%20b#top', 'a b'],
  ['https://a.test/?code=%E0%A4', 'https://a.test/?code=%E0%A4'],
  ['XYZ', 'XYZ'],
])('the invitation in %s is %s', (text, code) => {
  expect(inviteCodeIn(text)).toBe(code)
})
