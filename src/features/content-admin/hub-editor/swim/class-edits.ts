/** Rules of the fields of a fitness class. */
import { localText, t } from '@/locale/lookup'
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

/** Says what is missing first; "" when nothing is. */
export function classTimeRefusal({ start, end, sharedDays, dayActivities }: ClassTimeDraft): string {
  if (!sharedDays.length) return t('hubEdit.classDaysMissing')
  if (!joinScheduleTimeRange(start, end)) return t('hubEdit.classTimeMissing')
  const blankDay = sharedDays.find(day => !dayActivities[day]?.trim())
  const name = blankDay && WEEKDAY_TABLE[blankDay - 1]
  return name ? t('hubEdit.classContentMissing', { day: localText([name.zh, name.en]) }) : ''
}

export function toScheduleRow({ start, end, ...days }: ClassTimeDraft): SwimScheduleRow {
  return normalizeSwimScheduleRow({ ...days, time: joinScheduleTimeRange(start, end) })
}
