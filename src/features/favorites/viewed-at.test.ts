/*
 * Tries each wording close to its limits, with local times and a fixed noon; a view an hour ahead
 * counts too.
 */
import { expect, test } from 'vitest'
import { viewedAtText } from './viewed-at'

test.each([
  ['2026-03-01T13:00', '刚刚'],
  ['2026-03-01T11:59:01', '刚刚'],
  ['2026-03-01T11:00:01', '59 分钟前'],
  ['2026-03-01T00:05', '今天 00:05'],
  ['2026-02-28T00:00', '昨天 00:00'],
  ['2026-02-27T23:59', '02-27'],
])('at noon on 1 March a view of %s reads %s', (time, text) => {
  expect(viewedAtText(Date.parse(time), Date.parse('2026-03-01T12:00'))).toBe(text)
})
