import { toText } from '@/base/fields'
import { clamp } from '@/base/numbers'

/** "9:05" as "09:05", with hours and minutes held to a day; "" for anything else. */
export function normalizeClockTime(value: unknown): string {
  const [, hours, minutes] = /^(\d{1,2}):(\d{2})$/.exec(toText(value)) ?? []
  if (!hours || !minutes) return ''
  const twoDigits = (part: string, max: number) => String(clamp(Number(part), 0, max)).padStart(2, '0')
  return `${twoDigits(hours, 23)}:${twoDigits(minutes, 59)}`
}

/** Minutes since midnight; 0 for an invalid time. */
export function clockTimeToMinutes(value: unknown): number {
  const [hours = 0, minutes = 0] = normalizeClockTime(value).split(':').map(Number)
  return hours * 60 + minutes
}

interface ClockTimeRange {
  /** "09:00", or "" */
  start: string
  end: string
}

/** The two times of "9:00 ~ 10:30"; a single time is the start. */
export function parseScheduleTimeRange(value: unknown): ClockTimeRange {
  const [, start, end] = /^(\d{1,2}:\d{2})(?:\s*[-–—~至]\s*(\d{1,2}:\d{2}))?$/.exec(toText(value)) ?? []
  return { start: normalizeClockTime(start), end: normalizeClockTime(end) }
}

/** "09:00-10:30", or the one time that is given. */
export function joinScheduleTimeRange(start: unknown, end: unknown): string {
  return [normalizeClockTime(start), normalizeClockTime(end)].filter(Boolean).join('-')
}

/** A time span as timetables show it: "09.00-10.30". */
export function scheduleTimeDisplay(value: unknown): string {
  const { start, end } = parseScheduleTimeRange(value)
  return (joinScheduleTimeRange(start, end) || toText(value)).replaceAll(':', '.')
}
