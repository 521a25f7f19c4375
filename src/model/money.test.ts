import { expect, test } from 'vitest'
import { convertTo, readMoney, writeMoney } from './money'

test.each([
  ['RM:6500', 'RM 6500'],
  ['RM 3,950.50/月', 'RM 3950.5'],
  ['RM 3，950/月', 'RM 3950'],
  ['RM １，２００', 'RM 1200'],
  ['ＲＭ３ ８００', 'RM 3800'],
  ['3 800 RM/月', 'RM 3800'],
  ['RM 98/人起', 'RM 98'],
  ['rm100起', 'RM 100'],
  ['RM 100/3~4 个', 'RM 100'],
  ['RM 45,000/年起', 'RM 45000'],
  ['USD 1,250.50', 'USD 1250.5'],
  ['2 persons USD 120 / day', 'USD 120'],
  ['US$ 120', 'USD 120'],
  ['120 usd', 'USD 120'],
  ['每人 180', 'RM 180'],
  ['1对1 RM 180/节（两人）', 'RM 180'],
  ['KLIA2 RM 150/趟', 'RM 150'],
  ['1周 RM 469', 'RM 469'],
  ['RM 180每月', 'RM 180'],
  ['RM 180 per person per day', 'RM 180'],
  ['RM 180/人（2人起）', 'RM 180'],
  ['RM 1,280（12节）', 'RM 1280'],
  ['RM 280/1.5小时', 'RM 280'],
  ['RM 58/箱（24瓶）', 'RM 58'],
  ['RM 899/3天2晚', 'RM 899'],
  ['RM 1,500/月，包水电', 'RM 1500'],
  ['RM 2,500/月（3房2卫）', 'RM 2500'],
  ['RM 899/人，3天2夜', 'RM 899'],
  ['RM 180/节（1对1，每节45分钟）', 'RM 180'],
  ['RM 58包邮', 'RM 58'],
  ['RM 350每月，每周2节', 'RM 350'],
  ['每小时 RM 60', 'RM 60'],
  ['RM 3950。', 'RM 3950'],
  ['300 令吉/单元', 'RM 300'],
  ['0.29', 'RM 0.29'],
  ['RM 0', 'RM 0'],
])('%s is %s', (text, sum) => expect(writeMoney(readMoney(text)!)).toBe(sum))

test.each([
  ...['', '-', '面议', 'RM -20', 'RM 1.2万/年', 'RM 3k', 'RM 1280-1500/月', '100 ~ 200 RM', 'RM 3.950', 'RM 120 365天'],
  ...['2人 180', '成人 RM 120，儿童 RM 60', '¥ 300/人', '300元/人', 'CNY 500', 'S$ 90', 'RM 300（约 ¥480）'],
  ...['RM 6, 500/月', 'RM 4、200', 'RM 4\t200', 'RM 65，100人成团', 'RM 299 259', '原价RM 299 早鸟价 259', '7/1日起'],
  ...['RM 299/259早鸟价', 'RM 180/人（儿童 90）', 'RM 50/30人民币', '500/-人民币', '押金 RM 500', '2人减 RM 50'],
  ...['RM 120/pax (90 weekdays)', 'RM 120/大人 80/小孩', 'RM 6，500元'],
  ...['RM 200/月（现5折）', 'RM 200/月（现 5 折）', 'RM 2,500/人，小孩2千', 'RM 2,500/人（小孩2w）'],
  ...['RM 99/年（5% off）', 'RM 380/月，二孩5巴仙折扣', 'RM 120/晚，2,500月租'],
  ...['45/hour USD', '300/人（人民币）', '300/元', 'RM 180/节 x 10节'],
])('"%s" is no sum that anybody could be charged', text => expect(readMoney(text)).toBeNull())

test('a text that names no currency is in that of its record', () => {
  expect(['300', 'RM 300'].map(text => readMoney(text, 'USD')?.currency)).toEqual(['USD', 'RM'])
})

test('dollars and ringgit are converted to whole cents', () => {
  expect(convertTo('RM', { currency: 'USD', cents: 2015 })).toEqual({ currency: 'RM', cents: 9471 })
  expect(convertTo('USD', { currency: 'RM', cents: 1000 })).toEqual({ currency: 'USD', cents: 213 })
})

test.each([' ', '/1个月', '/1 month', '1人', '1 人 ', '每', ' 每月'])('thousands of "%s" are read at once', piece => {
  const start = performance.now()
  for (const head of ['RM', 'RM 1', 'RM 1/人（', 'RM 1/人，'])
    for (const end of ['!', ' 99']) readMoney(`${head}${piece.repeat(3000)}${end}`)
  expect(performance.now() - start).toBeLessThan(5000)
})
