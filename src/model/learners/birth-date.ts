/** Birth dates of learner profiles, stored as "2017-03-07". */
import { addDaysYmd, calendarDateKey, readDateParts, type DateParts } from '@/base/dates'
import { toText } from '@/base/fields'

const LONG_DATE = /^[A-Za-z]{3}\s+([A-Z][a-z]{2}\s+\d{1,2}\s+\d{4})/

/** "" for what is no date. Older records hold a time as well, or a text like "Tue Mar 07 2017 00:00:00 GMT+0800". */
export function normalizeBirthDate(value: unknown): string {
  if (value instanceof Date) return calendarDateKey(value)
  const text = toText(value)
  if (readDateParts(text)) return text.slice(0, 10)
  // Read without its time zone, which could move it to the day before.
  return /\d{4}/.test(text) ? calendarDateKey(new Date(LONG_DATE.exec(text)?.[1] ?? text)) : ''
}

export function parseBirthDateParts(value: unknown): DateParts | null {
  return readDateParts(normalizeBirthDate(value))
}

export function defaultBirthYear(profileType?: string): number {
  return new Date().getFullYear() - (profileType === 'adult' ? 35 : 8)
}

/** Newest first. Grandparents have a profile too. */
export function birthYearRange(profileType?: string): number[] {
  const thisYear = new Date().getFullYear()
  return Array.from({ length: profileType === 'adult' ? 101 : 61 }, (_, back) => thisYear - back)
}

/** Today is tomorrow already for whoever lives far enough to the east of this machine. */
const EASTERN_MS = 14 * 3_600_000

/** A day that exists, written "2017-03-07", on which somebody can have been born by now. */
export function isBirthDate(value: unknown): value is string {
  if (typeof value !== 'string' || !/^\d{4}-\d{2}-\d{2}$/.test(value)) return false
  return addDaysYmd(value, 0) === value && value <= calendarDateKey(new Date(Date.now() + EASTERN_MS))
}

/** Completed years; null without a date, or with one in the future. */
export function ageFromBirthDate(value: unknown, today = new Date()): number | null {
  const born = parseBirthDateParts(value)
  if (!born) return null
  const isBirthdayAhead = (today.getMonth() + 1) * 100 + today.getDate() < born.month * 100 + born.day
  const years = today.getFullYear() - born.year - Number(isBirthdayAhead)
  return years < 0 ? null : years
}
