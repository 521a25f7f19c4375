/** How the school calendar marks a day. */
import type { AppLocale } from '@/locale/lookup'
import { pickByLocale, withoutChineseInEnglish } from '../text/bilingual'
import {
  announcedCalendar,
  calendarMarkClass,
  parseCalendarMark,
  resolveCalendarTagLabel,
  type CalendarTagKey,
  type EnrollmentCalendar,
} from './special-dates'

/** What a day of the school calendar shows: its one label, and the flags that colour it. */
export interface DayMarking {
  labelText: string
  /** The start of a new class. */
  isBirthday: boolean
  isHoliday: boolean
  isHolidayWeekend: boolean
  isNonTeachingDay: boolean
  isYearEndHoliday: boolean
  isGraduationAssessment: boolean
  isCustomMark: boolean
  customMarkLabel: string
  enrollmentMarkClass: string
}

export const NO_MARKING: DayMarking = {
  labelText: '',
  isBirthday: false,
  isHoliday: false,
  isHolidayWeekend: false,
  isNonTeachingDay: false,
  isYearEndHoliday: false,
  isGraduationAssessment: false,
  isCustomMark: false,
  customMarkLabel: '',
  enrollmentMarkClass: '',
}

const TAG_FLAGS: Record<CalendarTagKey, Partial<DayMarking>> = {
  new_intake: { isBirthday: true },
  public_holiday: { isHoliday: true },
  non_teaching: { isNonTeachingDay: true },
  end_intake: { isGraduationAssessment: true },
  year_end: { isYearEndHoliday: true },
}

/** The day as the institution's own calendar marks it, a public holiday too; unchanged when the institution keeps none. */
export function applyCalendarMarkToDayCell<C extends { dateKey: string; isEmpty?: boolean }>(
  cell: C,
  institution: { enrollmentCalendar?: EnrollmentCalendar } | null | undefined,
  locale: AppLocale,
): C & Partial<DayMarking> {
  const calendar = announcedCalendar(institution)
  if (cell.isEmpty || !calendar) return cell
  const mark = parseCalendarMark(calendar.marks[cell.dateKey] ?? '')
  const marked = { ...cell, ...NO_MARKING, enrollmentMarkClass: calendarMarkClass(mark) }
  if (!mark) return marked
  if (mark.type === 'custom') {
    return {
      ...marked,
      isCustomMark: true,
      customMarkLabel: mark.label,
      labelText: withoutChineseInEnglish(mark.label, locale),
    }
  }
  const { zh, en } = resolveCalendarTagLabel(calendar.tagLabels, mark.key)
  return { ...marked, ...TAG_FLAGS[mark.key], labelText: pickByLocale(zh, en, locale) }
}
