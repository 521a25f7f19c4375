import { expect, test } from 'vitest'
import { useSchoolCalendar } from './use-school-calendar'

test.each([
  ['2026-12-10', 1, '2026年12月', false],
  ['2026-01-20', -1, '2026年1月', false],
  ['2026-03-20', 1, '2026年4月', true],
] as const)('on %s the arrow %i opens %s, and never leaves the year', (today, by, title, goesOn) => {
  const calendar = useSchoolCalendar(() => ({}), new Date(`${today}T12:00`))
  calendar.step(by)
  expect([calendar.title.value, calendar.canStep(by)]).toEqual([title, goesOn])
})
