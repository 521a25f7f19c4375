/** What editors do to opening hours and special dates. Each gives a new record. */
import type { BusinessHoursSchedule, Weekday } from './business-hours'
import {
  filterCalendarMarks,
  normalizeEnrollmentCalendar,
  type CalendarTagKey,
  type EnrollmentCalendar,
} from './special-dates'

/** Always in use, and always closed. */
export const CLOSED_DAYS_TAG: CalendarTagKey = 'year_end'

/** With `resetsFriday` a Friday that is switched on begins with the usual times, not with those that it had. */
export function toggleWorkDay(hours: BusinessHoursSchedule, day: Weekday, resetsFriday = false): BusinessHoursSchedule {
  const others = (days: Weekday[]) => days.filter(each => each !== day)
  const works = !hours.workDays.includes(day)
  const workDays = works ? [...hours.workDays, day] : others(hours.workDays)
  const restDays = works ? others(hours.restDays) : [...others(hours.restDays), day]
  const { openTime, closeTime } = resetsFriday && works && day === 'fri' ? hours : hours.fridayHours
  return { ...hours, workDays, restDays, fridayHours: { enabled: workDays.includes('fri'), openTime, closeTime } }
}

export function withActiveTag(calendar: EnrollmentCalendar, tag: CalendarTagKey): EnrollmentCalendar {
  return calendar.activeTags.includes(tag) ? calendar : { ...calendar, activeTags: [...calendar.activeTags, tag] }
}

/** Gives the date this tag, or takes it away when the date has it already. */
export function paintCalendarDay(calendar: EnrollmentCalendar, date: string, tag: CalendarTagKey): EnrollmentCalendar {
  const { [date]: before, ...others } = calendar.marks
  return { ...withActiveTag(calendar, tag), enabled: true, marks: before === tag ? others : { ...others, [date]: tag } }
}

/** `month` is 1 to 12. */
export function withoutMarksOfMonth(calendar: EnrollmentCalendar, year: number, month: number): EnrollmentCalendar {
  const prefix = `${year}-${String(month).padStart(2, '0')}-`
  const kept = Object.entries(calendar.marks).filter(([date]) => !date.startsWith(prefix))
  return { ...calendar, enabled: true, marks: Object.fromEntries(kept) }
}

export type CalendarTagSettings = Pick<EnrollmentCalendar, 'tagLabels' | 'activeTags' | 'tagBusinessStatus'>

/** Marks of tags that are no longer in use go; custom ones stay. */
export function withTagSettings(calendar: EnrollmentCalendar, settings: CalendarTagSettings): EnrollmentCalendar {
  const changed = normalizeEnrollmentCalendar({ ...settings, enabled: true })
  return { ...changed, marks: filterCalendarMarks(calendar.marks, changed.activeTags) }
}
