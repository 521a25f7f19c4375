import { expect, test } from 'vitest'
import { localizePriceText } from './price-text'

test.each([
  ['RM 950/床位/月', 'RM 950/bed/month'],
  ['RM 98/人起', 'from RM 98/person'],
  ['RM 100/3~4 个', 'RM 100/3~4 pcs'],
  ['RM 180/节（两人）', 'RM 180/节（两人）'],
  ['', ''],
])('"%s" is "%s" in English', (text, english) => {
  expect(localizePriceText(text, 'en')).toBe(english)
})
