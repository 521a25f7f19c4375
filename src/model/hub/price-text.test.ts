import { expect, test } from 'vitest'
import { readMoney } from '../money'
import { localizePriceText } from './price-text'

test.each([
  ['RM 950/床位/月', 'RM 950/bed/month'],
  ['RM 98/人起', 'from RM 98/person'],
  ['RM 100/3~4 个', 'RM 100/3~4 pcs'],
  ['RM 1,100/10节', 'RM 1,100/10 lessons'],
  ['RM 780/两周', 'RM 780/2 weeks'],
  ['RM 899/3天2晚', 'RM 899/3 days 2 nights'],
  ['KLIA2 RM 150/趟起', 'from KLIA2 RM 150/trip'],
  ['RM 100/人，2人起', 'RM 100/人，2人起'],
  ['3，950 RM每月', 'RM 3,950/month'],
  ['RM 650/月 每人', 'RM 650/month/person'],
  ['RM 350/月（每周2节）', 'RM 350/month（per week 2 lessons）'],
  ['RM 350/月 每周2节', 'RM 350/month, per week 2 lessons'],
  ['RM 450-500/台/天10小时', 'RM 450-500/unit/day 10 hours'],
  ['KLIA2RM150/趟', 'KLIA2 RM 150/trip'],
  ['RM 180/节（两人）', 'RM 180/节（两人）'],
  ['RM 6, 500/月', 'RM 6, 500/month'],
  ['', ''],
])('"%s" is "%s" in English', (text, english) => {
  expect(localizePriceText(text, 'en')).toBe(english)
  expect(readMoney(english)).toEqual(readMoney(text))
})

test('what stands behind the sum is in Chinese as it was typed', () => {
  const texts = ['RM 350/月（每周2节）', 'RM 680/期，共8节，每节1.5小时', 'RM 650/月 每人', 'RM 350每月（时间：周六）']
  expect(texts.map(text => localizePriceText(text, 'zh-Hans'))).toEqual(texts)
})
