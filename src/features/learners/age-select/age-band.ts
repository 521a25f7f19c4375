import { ageFromBirthDate } from '@/model/learners/birth-date'
import { CEFR_BAND_TABLE, type CefrBand } from '@/model/level-test/bands'

const YOUNGEST_SCHOOL_AGE = 5
const OLDEST_AGE = 15

/** Until the school year turns on 31 August, a child counts as a year younger. */
export function ageBandFromBirthDate(birthDate: string, today = new Date()): CefrBand | undefined {
  const age = ageFromBirthDate(birthDate, today)
  if (age === null) return undefined
  if (age < YOUNGEST_SCHOOL_AGE) return CEFR_BAND_TABLE.find(band => band.ageKey === '5-below')
  if (age >= OLDEST_AGE) return CEFR_BAND_TABLE.find(band => band.ageKey === '15-plus')
  const hasYearTurned = (today.getMonth() + 1) * 100 + today.getDate() >= 831
  const bandYears = hasYearTurned ? age : Math.max(YOUNGEST_SCHOOL_AGE, age - 1)
  return CEFR_BAND_TABLE.find(band => band.ageYears === bandYears)
}
