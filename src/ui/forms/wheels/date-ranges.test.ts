/*
 * Checks that a date outside its bounds is moved year first, then month, then day.
 */
import { expect, test } from 'vitest'
import { dateKeyOfParts, readDateParts } from '@/base/dates'
import { clampDate } from './date-ranges'

// In the fourth row 2020 becomes 2026, which offers May to August; November gives way to May, and
// the 20th still fits.
test.for([
  ['2028-02-31', '1920-01-01', '2046-12-31', '2028-02-29'],
  ['2026-05-03', '2026-05-10', '2026-08-10', '2026-05-10'],
  ['2026-08-31', '2026-05-10', '2026-08-10', '2026-08-10'],
  ['2020-11-20', '2026-05-10', '2026-08-10', '2026-05-20'],
  ['2026-03-15', '2027-05-10', '2026-08-10', '2027-05-15'],
] as const)('%s between %s and %s becomes %s', ([date, start, end, clamped]) => {
  const bounds = { start: readDateParts(start)!, end: readDateParts(end)! }
  expect(dateKeyOfParts(clampDate(readDateParts(date)!, bounds))).toBe(clamped)
})
