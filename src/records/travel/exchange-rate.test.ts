/*
 * Follows the ringgit rate from the server's answer through the stored copy to the label of its
 * day. The http module is replaced by the testing one, where `setServer` sets what the next
 * request meets.
 */
import { expect, it, vi } from 'vitest'
import { storage } from '@/phone/storage/storage'
import { noNetwork, setServer } from '@/phone/testing/http'
import { fetchMyrCnyRate, formatMonthDayLabel, isDateBeforeToday, readCachedMyrCnyRate } from './exchange-rate'

vi.mock('@/phone/network/http', () => import('@/phone/testing/http'))
vi.stubGlobal('location', { origin: 'http://app.test' })

it('takes a rate only from an answer that has one', async () => {
  setServer(() => ({ data: { rate: 1.72, date: '2026-07-01' } }))
  expect(await fetchMyrCnyRate()).toMatchObject({ rate: '1.72', date: '2026-07-01' })
  // Success without a rate still fails, and with no message it gets the general text.
  setServer(() => ({ data: { rate: null } }))
  await expect(fetchMyrCnyRate()).rejects.toThrow('汇率加载失败')
  setServer(() => ({ status: 503, data: { message: '维护中' } }))
  await expect(fetchMyrCnyRate()).rejects.toThrow('维护中')
  setServer(noNetwork)
  await expect(fetchMyrCnyRate()).rejects.toThrow('网络错误')
})

// The last row has only `updatedAt`, so its 5 becomes `fetchedAt`.
it.each([
  [undefined, null],
  [{ rate: '' }, null],
  [
    { rate: 1.72, updatedAt: 5 },
    { rate: '1.72', date: '', fetchedAt: 5 },
  ],
])('reads the stored rate %j', (stored, rate) => {
  storage.set('home_myr_cny_rate_v1', stored)
  expect(readCachedMyrCnyRate()).toEqual(rate)
})

it('tells the day of a rate, and whether it has passed', () => {
  // Months count from 0: this is 5 March. Only the first ten characters of a date are compared, so
  // the time and its zone don't matter.
  const now = new Date(2026, 2, 5, 0, 30)
  expect(['2026-03-04T23:59:00Z', '2026-03-05', 'soon'].map(date => isDateBeforeToday(date, now))).toEqual([
    true,
    false,
    false,
  ])
  expect([formatMonthDayLabel('2026-03-05'), formatMonthDayLabel('2026-03-05T08:00', 'EN-us')]).toEqual([
    '3月5日',
    'Mar 5',
  ])
  expect(formatMonthDayLabel(' soon ')).toBe('soon')
})
