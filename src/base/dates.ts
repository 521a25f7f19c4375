/** The local calendar date of a moment as "2026-07-01"; "" for an invalid one. */
export function calendarDateKey(moment: Date | number = new Date()): string {
  const date = new Date(moment)
  if (Number.isNaN(date.getTime())) return ''
  const twoDigits = (part: number) => String(part).padStart(2, '0')
  return `${String(date.getFullYear()).padStart(4, '0')}-${twoDigits(date.getMonth() + 1)}-${twoDigits(date.getDate())}`
}

/**
 * The calendar date in Malaysia, and in China. Schools open, discounts begin and offers end by it, wherever the phone or the
 * server stands.
 */
export function malaysiaDateKey(moment: Date | number = new Date()): string {
  const shifted = new Date(Number(moment) + 8 * 3_600_000)
  return Number.isNaN(shifted.getTime()) ? '' : shifted.toISOString().slice(0, 10)
}

/** The same day as a local midnight, to count on from. */
export function malaysiaToday(): Date {
  return new Date(`${malaysiaDateKey()}T00:00`)
}

/** The value when it is written like a date key, else "". Date keys sort as texts. */
export function toDateKey(value: unknown): string {
  const text = typeof value === 'string' ? value.trim() : ''
  return /^\d{4}-\d{2}-\d{2}$/.test(text) ? text : ''
}

/** Each day of a month as a local midnight; January is month 1. */
export function daysOfMonth(year: number, month: number): Date[] {
  const length = new Date(year, month, 0).getDate()
  return Array.from({ length }, (_, i) => new Date(year, month - 1, i + 1))
}

/** 0 for a Monday to 6 for a Sunday. */
export function daysSinceMonday(date: Date): number {
  return (date.getDay() + 6) % 7
}

/** Midnight at the start of the week, which ends with its Sunday. */
export function startOfWeekMonday(date: Date): Date {
  return new Date(date.getFullYear(), date.getMonth(), date.getDate() - daysSinceMonday(date))
}

/** January is month 1. */
export interface DateParts {
  year: number
  month: number
  day: number
}

/** The numbers of a text that begins like a date key, whether or not that day exists. */
export function readDateParts(text: string): DateParts | null {
  const [, year, month, day] = /^(\d{4})-(\d{2})-(\d{2})/.exec(text) ?? []
  return year ? { year: Number(year), month: Number(month), day: Number(day) } : null
}

export function dateKeyOfParts({ year, month, day }: DateParts): string {
  return [year, month, day].map(part => String(part).padStart(2, '0')).join('-')
}

/** A day beyond the end of its month rolls over into the next one. */
function parseYmdDate(text: string): Date | null {
  const parts = readDateParts(text.trim())
  return parts?.year && parts.month && parts.day ? new Date(parts.year, parts.month - 1, parts.day) : null
}

/** "" for a text that begins with no date. */
export function addDaysYmd(dateKey: string, days: number): string {
  const date = parseYmdDate(dateKey)
  return date ? calendarDateKey(date.setDate(date.getDate() + days)) : ''
}

/** Rounded, so that a change to daylight saving time doesn't count. */
export function daysBetweenYmd(from: string, to: string): number | null {
  const [start, end] = [parseYmdDate(from), parseYmdDate(to)]
  return start && end && Math.round((end.getTime() - start.getTime()) / 86_400_000)
}

export const MONTHS = ['Jan', 'Feb', 'Mar', 'Apr', 'May', 'Jun', 'Jul', 'Aug', 'Sep', 'Oct', 'Nov', 'Dec']

/** "4 Mar 2025": "4/3" is April to some readers, and March to others. */
export function englishDateOf({ year, month, day }: DateParts): string {
  return `${day} ${MONTHS[month - 1]} ${year}`
}

/** "09:05", in local time. */
export function clockTimeOf(moment: Date | number): string {
  const date = new Date(moment)
  return [date.getHours(), date.getMinutes()].map(part => String(part).padStart(2, '0')).join(':')
}

/** "7/1 09:05", in local time; "" for what is no moment. */
export function shortMomentOf(moment: number | string): string {
  const date = new Date(moment)
  return moment && date.getTime() ? `${date.getMonth() + 1}/${date.getDate()} ${clockTimeOf(date)}` : ''
}
