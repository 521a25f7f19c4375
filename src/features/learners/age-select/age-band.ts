import { ageFromBirthDate } from '@/model/learners/birth-date'
import { CEFR_BAND_TABLE, type CefrBand } from '@/model/level-test/bands'

const YOUNGEST_SCHOOL_AGE = 5
const OLDEST_AGE = 15

/** A school year's children are those of one age on 31 August, and stay together until the next one. */
export function ageBandFromBirthDate(birthDate: string, today = new Date()): CefrBand | undefined {
  const age = ageFromBirthDate(birthDate, today)
  if (age === null) return undefined
  if (age < YOUNGEST_SCHOOL_AGE) return CEFR_BAND_TABLE.find(band => band.ageKey === '5-below')
  if (age >= OLDEST_AGE) return CEFR_BAND_TABLE.find(band => band.ageKey === '15-plus')
  const schoolYear = new Date(today.getFullYear(), 7, 31)
  if (schoolYear > today) schoolYear.setFullYear(today.getFullYear() - 1)
  const bandYears = Math.max(YOUNGEST_SCHOOL_AGE, ageFromBirthDate(birthDate, schoolYear) ?? 0)
  return CEFR_BAND_TABLE.find(band => band.ageYears === bandYears)
}
