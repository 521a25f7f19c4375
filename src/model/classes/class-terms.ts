/**
 * When a family wants a class to begin: in a month, or with a camp. The wish list and orders keep a month as "2027-01", a
 * camp by its first and last day, "2026-12-29~2027-01-23".
 */
import { calendarDateKey } from '@/base/dates'
import type { AppLocale } from '@/locale/lookup'
import { campPeriods, daySpanText } from '../calendar/school-calendar'
import { pickByLocale } from '../text/bilingual'

export const MAX_MONTHS_AHEAD = 3

const TERM = /^(20\d\d)-(0[1-9]|1[0-2])(?:-(\d\d)~(20\d\d)-(0[1-9]|1[0-2])-(\d\d))?$/

export const monthTerm = (month: Date): string => calendarDateKey(month).slice(0, 7)
export const campTerm = ({ start, end }: { start: Date; end: Date }): string =>
  `${calendarDateKey(start)}~${calendarDateKey(end)}`

export function offeredTerms(today: Date): string[] {
  const months = Array.from({ length: MAX_MONTHS_AHEAD + 1 }, (_, ahead) =>
    monthTerm(new Date(today.getFullYear(), today.getMonth() + ahead, 1)),
  )
  return [...months, ...campPeriods(today).periods.map(campTerm)].filter(term => !isTermOver(term, today))
}

/** The offered term that was chosen earlier, "" when it is gone. A camp is the same one when its days have moved since. */
export function offeredTermOf(chosen: string, today: Date): string {
  const [start = '', end] = chosen.split('~')
  const isChosen = (offered: string) => {
    const [first = '', last] = offered.split('~')
    return offered === chosen || Boolean(end && last && first <= end && start <= last)
  }
  return offeredTerms(today).find(isChosen) ?? ''
}

/** "2027年1月", "冬令营 12月29日 - 1月23日"; "" for what is no term. */
export function classTermName(term: string, locale: AppLocale): string {
  const found = TERM.exec(term)
  if (!found) return ''
  const [year = 0, month = 0, day, endYear = 0, endMonth = 0, endDay] = found.slice(1).map(Number)
  const start = new Date(year, month - 1, day || 1)
  if (!day) return start.toLocaleDateString(locale, { year: 'numeric', month: 'short' })
  const camp =
    campPeriods(start).season === 'winter'
      ? pickByLocale('冬令营', 'Winter camp', locale)
      : pickByLocale('夏令营', 'Summer camp', locale)
  return `${camp} ${daySpanText(start, new Date(endYear, endMonth - 1, endDay), locale)}`
}

export function isTermOver(term: string, today: Date): boolean {
  const end = term.split('~').at(-1)!
  return end < calendarDateKey(today).slice(0, end.length)
}
