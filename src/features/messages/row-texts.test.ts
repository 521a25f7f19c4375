import { expect, test } from 'vitest'
import { formatBlockRemain, formatNoticeTime, formatSearchMsgTime } from './row-texts'
import { describePassport } from './search/passport-lines'

test('what is left of a block is rounded up to the minute', () => {
  const left = (ms: number) => formatBlockRemain(new Date(ms).toISOString(), 0)
  expect([left(3_600_001), left(0)]).toEqual(['1时01分 将自动解除屏蔽', '即将自动解除屏蔽'])
})

test('a notice of another day shows its date', () => {
  const at = new Date(2026, 2, 7, 9, 5)
  const times = [formatNoticeTime(+at, at), formatNoticeTime(+at, new Date(2026, 2, 8)), formatNoticeTime('soon')]
  expect(times).toEqual(['09:05', '3/7 09:05', ''])
})

test('a found message shows its time and weekday', () => {
  const at = new Date(2026, 2, 7, 9, 5)
  expect([formatSearchMsgTime(at.toISOString()), formatSearchMsgTime('')]).toEqual(['09:05 周六', ''])
})

test.each([
  [{ passportNo: 'E1234567' }, '护照号：E1234567'],
  [{ name: 'LIN', raw: { 姓名: '林晓雯', 姓名拼音: 'LIN XIAOWEN' } }, '姓名：林晓雯\n拼音：LIN XIAOWEN'],
  [{}, '已识别，请核对信息'],
])('a passport read as %j', (result, text) => expect(describePassport(result)).toBe(text))
