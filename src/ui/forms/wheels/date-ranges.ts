/** Which years, months and days the wheels of a date offer. */
import { daysOfMonth, type DateParts } from '@/base/dates'
import { clamp } from '@/base/numbers'
import { numbers } from '@/phone/layers/wheels'

export interface DateBounds {
  start: DateParts
  end: DateParts
}

/** A wheel is never empty, not even when the end lies before the start. */
const numbersOr = (from: number, to: number, fallback: number) => (from <= to ? numbers(from, to) : [fallback])

export function yearRange({ start, end }: DateBounds): number[] {
  return numbersOr(start.year, end.year, start.year)
}

export function monthRange(year: number, bounds?: DateBounds): number[] {
  const { start, end } = bounds ?? {}
  return numbersOr(year === start?.year ? start.month : 1, year === end?.year ? end.month : 12, 1)
}

export function dayRange(year: number, month: number, bounds?: DateBounds): number[] {
  const dayOf = (edge?: DateParts) => (edge?.year === year && edge.month === month ? edge.day : undefined)
  const { length } = daysOfMonth(year, month)
  return numbersOr(dayOf(bounds?.start) ?? 1, Math.min(dayOf(bounds?.end) ?? length, length), 1)
}

/** A month that isn't offered becomes the first one that is; a day becomes the nearest. */
export function clampDate(date: DateParts, bounds?: DateBounds): DateParts {
  const year = bounds ? Math.max(bounds.start.year, Math.min(bounds.end.year, date.year)) : date.year
  const months = monthRange(year, bounds)
  const month = months.includes(date.month) ? date.month : months[0]!
  const days = dayRange(year, month, bounds)
  return { year, month, day: clamp(date.day, days[0]!, days.at(-1)!) }
}
