/** Rules of the fields of a fitness class. */
import type { MessagePair } from '@/locale/family'
import { WEEKDAY_TABLE } from '@/model/calendar/business-hours'
import { joinScheduleTimeRange } from '@/model/calendar/clock-time'
import { normalizeSwimScheduleRow, type SwimScheduleRow } from '@/model/hub/sports-class'

export interface NumberRange {
  min: number | null
  max: number | null
}

/** Null empties that end alone. */
export function withEnd(
  range: NumberRange,
  end: keyof NumberRange,
  value: number | null,
  fillsMax = false,
): NumberRange {
  const { min, max } = range
  if (value === null) return { ...range, [end]: null }
  if (end === 'max') return { min: min && Math.min(min, value), max: value }
  return { min: value, max: max === null && !fillsMax ? null : Math.max(max ?? 0, value) }
}

/** A class time while it is entered. */
export interface ClassTimeDraft extends Pick<SwimScheduleRow, 'sharedDays' | 'dayActivities'> {
  start: string
  end: string
}

export const blankClassTime = (): ClassTimeDraft => ({ start: '', end: '', sharedDays: [], dayActivities: {} })

/** The first thing that is missing. */
export function classTimeRefusal({ start, end, sharedDays, dayActivities }: ClassTimeDraft): MessagePair | undefined {
  if (!sharedDays.length) return ['请选择上课日期', 'Please choose the days']
  if (!joinScheduleTimeRange(start, end)) return ['请选择上课时段', 'Please choose the time']
  const blankDay = sharedDays.find(day => !dayActivities[day]?.trim())
  const name = blankDay && WEEKDAY_TABLE[blankDay - 1]
  return name && [`请填写${name.zh}的课程内容`, `Please enter the course content of ${name.en}`]
}

export function toScheduleRow({ start, end, ...days }: ClassTimeDraft): SwimScheduleRow {
  return normalizeSwimScheduleRow({ ...days, time: joinScheduleTimeRange(start, end) })
}
