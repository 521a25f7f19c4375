import { expect, test } from 'vitest'
import { readPrice } from './order-price'

test.each([
  ['RM:6500', 'RM 6500'],
  ['RM 3,950.50/月', 'RM 3950.5'],
  ['RM 3，950/月', 'RM 3950'],
  ['ＲＭ３ ８００', 'RM 3800'],
  ['3 800 RM/月', 'RM 3800'],
  ['RM 98/人起', 'RM 98'],
  ['RM 100/3~4 个', 'RM 100'],
  ['RM 45,000/年起', 'RM 45000'],
  ['2 persons USD 120 / day', 'USD 120'],
  ['US$ 120', 'USD 120'],
  ['120 usd', 'USD 120'],
  ['每人 180', 'RM 180'],
  ['300 令吉/单元', 'RM 300'],
])('%s is %s', (text, sum) => {
  const { currency, amount } = readPrice(text)
  expect(`${currency} ${amount}`).toBe(sum)
})

test.each([
  ...['', '面议', 'RM -20', 'RM 1.2万/年', 'RM 3k', 'RM 1280-1500/月', '100 ~ 200 RM', 'RM 3.950', 'RM 120 365天'],
  ...['2人 180', '成人 RM 120，儿童 RM 60', '¥ 300/人', '300元/人', 'CNY 500', 'S$ 90', 'RM 300（约 ¥480）'],
])('"%s" is no sum that anybody could be charged', text => {
  expect(readPrice(text).amount).toBe(0)
})
