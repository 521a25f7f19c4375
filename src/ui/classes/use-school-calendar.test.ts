import { expect, test } from 'vitest'
import { useSchoolCalendar } from './use-school-calendar'

const day = (date: string) => new Date(`${date}T00:00`)

test.each([
  ['2026-12-10', 1, '2027年1月', true],
  ['2026-01-20', -1, '2026年1月', false],
  ['2026-03-20', 1, '2026年4月', true],
] as const)('on %s the arrow %i opens %s', (today, by, title, goesOn) => {
  const calendar = useSchoolCalendar(() => ({}), day(today))
  calendar.step(by)
  expect([calendar.title.value, calendar.canStep(by)]).toEqual([title, goesOn])
})

test('it begins with the coming 31 days, and goes on for a year', () => {
  const calendar = useSchoolCalendar(() => ({}), day('2026-12-27'))
  expect(calendar.title.value).toBe('12月27日 - 1月26日')
  while (calendar.canStep(1)) calendar.step(1)
  expect(calendar.title.value).toBe('2027年12月')
})
