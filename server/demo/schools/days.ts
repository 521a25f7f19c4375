/** Demo content counts its days from the first start, so that it doesn't grow old. */
import { calendarDateKey, daysSinceMonday } from '@/base/dates'
import { DAY_MS } from '../../core/limits'

const START = Date.now()

/** "2026-07-01" */
export function day(fromToday: number): string {
  return calendarDateKey(START + fromToday * DAY_MS)
}

/** Counted from the Monday of this week, so that the weekday is always the same: 11 is next Friday. */
export function dayFromMonday(days: number): string {
  return day(days - daysSinceMonday(new Date(START)))
}

/** A moment some days ago, at a believable time of the day, and never one that is still to come. */
export function daysAgo(days: number, hour = 20, minute = 15): number {
  return Math.min(START, new Date(START - days * DAY_MS).setHours(hour, minute, 0, 0))
}

export const thisYear = new Date(START).getFullYear()

const isWinter = [9, 10, 11, 0, 1].includes(new Date(START).getMonth())

/** Families travel in the two long school holidays: the next camp, and the one after it. */
export const camps = isWinter ? (['winter-camp', 'summer-camp'] as const) : (['summer-camp', 'winter-camp'] as const)
