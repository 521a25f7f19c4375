/*
 * Checks the age band at its edges: birthdays, the turn of the school year on 31 August, the
 * youngest and oldest bands, and unusable birth dates.
 */
import { expect, test } from 'vitest'
import { ageBandFromBirthDate } from './age-band'

test.each([
  ['2016-03-10', '2025-08-30', '8-9'],
  ['2016-03-10', '2025-08-31', '9-10'],
  ['2016-10-10', '2025-12-31', '8-9'],
  ['2016-10-10', '2026-01-01', '8-9'],
  ['2020-03-11', '2025-03-10', '5-below'],
  ['2020-03-10', '2025-03-10', '5-6'],
  ['2011-01-01', '2025-03-10', '13-14'],
  ['2010-03-10', '2025-03-10', '15-plus'],
  ['2025-03-11', '2025-03-10', undefined],
  ['', '2025-03-10', undefined],
])('born %s, on %s: %s', (born, today, ageKey) => {
  // A time without a zone is read as local, so noon stays on the intended day everywhere.
  expect(ageBandFromBirthDate(born, new Date(`${today}T12:00`))?.ageKey).toBe(ageKey)
})
