/** The calendar of an institution's special dates: intakes, holidays, tests and days of its own. */
import { calendarDateKey, daysOfMonth, daysSinceMonday, toDateKey } from '@/base/dates'
import { toList, toRecord, toText } from '@/base/fields'
import { normalizeDateKeyList, type BusinessHoursSchedule } from './business-hours'

export type CalendarTagKey = 'new_intake' | 'public_holiday' | 'non_teaching' | 'end_intake' | 'year_end'
type CalendarBusinessStatus = 'open' | 'closed'
type CalendarTagLabels = Record<CalendarTagKey, { zh: string; en: string }>

export interface EnrollmentCalendar {
  enabled: boolean
  /** By date ("2026-05-01") a tag key, or "custom:" and a label. */
  marks: Record<string, string>
  /** What the institution calls the tags. */
  tagLabels: CalendarTagLabels
  /** The tags that the editor offers and the legend shows. */
  activeTags: CalendarTagKey[]
  /** Whether the institution is open on the dates of a tag. */
  tagBusinessStatus: Record<CalendarTagKey, CalendarBusinessStatus>
}

interface CalendarPreset {
  key: CalendarTagKey
  labelZh: string
  labelEn: string
  cellClass: string
  legendClass: string
}

export const ENROLLMENT_CALENDAR_PRESETS: readonly CalendarPreset[] = [
  preset('new_intake', '新开课程', 'New Intake', 'birthday'),
  preset('public_holiday', '公共节假日', 'Public Holiday', 'holiday'),
  preset('non_teaching', '非教学日', 'Non Teaching Day', 'non-teaching'),
  preset('end_intake', '结业测评', 'End of Intake', 'graduation'),
  preset('year_end', '休息日', 'Closed Days', 'year-end'),
]

export const CALENDAR_BUSINESS_STATUS_OPTIONS: readonly {
  value: CalendarBusinessStatus
  labelZh: string
  labelEn: string
}[] = [
  { value: 'open', labelZh: '营业', labelEn: 'Open' },
  { value: 'closed', labelZh: '不营业', labelEn: 'Closed' },
]

const DEFAULT_TAG: CalendarTagKey = 'year_end'
/** Earlier names of the default tag, which records still carry as if they were chosen. */
const RETIRED_LABELS = ['年底假期', 'Year End Holiday']
const CUSTOM_PREFIX = 'custom:'

function preset(key: CalendarTagKey, labelZh: string, labelEn: string, cellClass: string): CalendarPreset {
  return { key, labelZh, labelEn, cellClass, legendClass: `calendar-legend-${cellClass}` }
}

function findPreset(key: unknown): CalendarPreset | undefined {
  return ENROLLMENT_CALENDAR_PRESETS.find(tag => tag.key === key)
}

function forEachTag<T>(value: (tag: CalendarPreset) => T): Record<CalendarTagKey, T> {
  return Object.fromEntries(ENROLLMENT_CALENDAR_PRESETS.map(tag => [tag.key, value(tag)])) as Record<CalendarTagKey, T>
}

/** A label that is left empty is the usual one. */
export function resolveCalendarTagLabel(
  tagLabels: Partial<CalendarTagLabels>,
  key: CalendarTagKey,
): { zh: string; en: string } {
  return readTagLabel(tagLabels[key], findPreset(key)!)
}

function readTagLabel(value: unknown, { key, labelZh, labelEn }: CalendarPreset): { zh: string; en: string } {
  const own = toRecord(value)
  const choose = (label: unknown, usual: string) => {
    const text = toText(label)
    return !text || (key === DEFAULT_TAG && RETIRED_LABELS.includes(text)) ? usual : text
  }
  return { zh: choose(own.zh, labelZh), en: choose(own.en, labelEn) }
}

function normalizeCalendarTagBusinessStatus(value: unknown): EnrollmentCalendar['tagBusinessStatus'] {
  const stored = toRecord(value)
  return forEachTag(({ key }) => {
    const status = toText(stored[key])
    if (status === 'open' || status === 'closed') return status
    return key === 'public_holiday' || key === 'year_end' ? 'closed' : 'open'
  })
}

/** What a school has announced. Each save enables its calendar, also before it has marked a day. */
export function announcedCalendar(school: { enrollmentCalendar?: EnrollmentCalendar } | null | undefined) {
  const calendar = school?.enrollmentCalendar
  return calendar?.enabled && Object.keys(calendar.marks).length > 0 ? calendar : undefined
}

/** A calendar of its own, sharing nothing with the given one. The day off is always among its tags. */
export function normalizeEnrollmentCalendar(value: unknown): EnrollmentCalendar {
  const stored = toRecord(value)
  const activeTags = toList(stored.activeTags).flatMap(key => findPreset(toText(key))?.key ?? [])
  return {
    enabled: stored.enabled === true,
    marks: Object.fromEntries(
      Object.entries(toRecord(stored.marks))
        .map(([date, mark]) => [toDateKey(date), toText(mark)])
        .filter(([date, mark]) => date && mark),
    ),
    tagLabels: forEachTag(tag => readTagLabel(toRecord(stored.tagLabels)[tag.key], tag)),
    activeTags: activeTags.includes(DEFAULT_TAG) ? activeTags : [DEFAULT_TAG, ...activeTags],
    tagBusinessStatus: normalizeCalendarTagBusinessStatus(stored.tagBusinessStatus),
  }
}

type CalendarMark = { type: 'custom'; label: string } | { type: 'preset'; key: CalendarTagKey; preset: CalendarPreset }

export function parseCalendarMark(mark: string): CalendarMark | null {
  if (mark.startsWith(CUSTOM_PREFIX)) {
    const label = mark.slice(CUSTOM_PREFIX.length).trim()
    return label ? { type: 'custom', label } : null
  }
  const tag = findPreset(mark)
  return tag ? { type: 'preset', key: tag.key, preset: tag } : null
}

/** The marks that stay when only these tags are in use: theirs and all custom ones. */
export function filterCalendarMarks(
  marks: EnrollmentCalendar['marks'],
  allowedKeys: readonly CalendarTagKey[],
): EnrollmentCalendar['marks'] {
  const isAllowed = (mark: string) => mark.startsWith(CUSTOM_PREFIX) || allowedKeys.some(key => key === mark)
  return Object.fromEntries(Object.entries(marks).filter(([, mark]) => isAllowed(mark)))
}

export function buildCalendarLegendItems(
  activeTags: readonly CalendarTagKey[],
  tagLabels: CalendarTagLabels,
): CalendarPreset[] {
  return activeTags.map(key => {
    const { zh, en } = resolveCalendarTagLabel(tagLabels, key)
    return { ...findPreset(key)!, labelZh: zh, labelEn: en }
  })
}

/** The hours with their closed and extra open dates taken from the calendar. */
export function deriveBusinessHoursFromCalendar(
  { marks, tagBusinessStatus }: EnrollmentCalendar,
  hours: BusinessHoursSchedule,
): BusinessHoursSchedule {
  const datesThatAre = (status: CalendarBusinessStatus) =>
    Object.keys(marks).filter(date => {
      const mark = parseCalendarMark(marks[date]!)
      return mark?.type === 'preset' && tagBusinessStatus[mark.key] === status
    })
  // A day without lessons opens no school that is closed on it.
  const isWithoutLessons = (date: string) => marks[date] === 'non_teaching'
  return {
    ...hours,
    closedDates: normalizeDateKeyList(datesThatAre('closed')),
    openOverrideDates: normalizeDateKeyList(datesThatAre('open').filter(date => !isWithoutLessons(date))),
  }
}

/** Older records have closed dates that no mark of the calendar stands for; each becomes a day off. */
export function mergeClosedDatesIntoCalendar(
  { closedDates }: BusinessHoursSchedule,
  calendar: EnrollmentCalendar,
): EnrollmentCalendar {
  const { marks, activeTags } = calendar
  const unmarked = closedDates.filter(date => !marks[date])
  if (!unmarked.length) return calendar
  return {
    ...calendar,
    enabled: true,
    marks: { ...marks, ...Object.fromEntries(unmarked.map(date => [date, DEFAULT_TAG])) },
    activeTags: activeTags.length ? activeTags : [DEFAULT_TAG],
  }
}

interface CalendarMonthCell {
  /** A blank before the first of the month. */
  empty: boolean
  key: string
  dateKey?: string
  day?: number
  today?: boolean
  mark: string
  markClass: string
  hasMark: boolean
}

export function calendarMarkClass(mark: CalendarMark | null): string {
  if (!mark) return ''
  return mark.type === 'preset' ? mark.preset.cellClass : 'custom-mark'
}

/** The days of a month (1 to 12) in weeks that begin on Monday. */
export function buildEnrollmentCalendarMonth(
  year: number,
  month: number,
  { marks }: EnrollmentCalendar,
  now: Date | number = new Date(),
): CalendarMonthCell[] {
  const today = calendarDateKey(now)
  const pads = Array.from({ length: daysSinceMonday(new Date(year, month - 1, 1)) }, (_, i) => ({
    empty: true,
    key: `pad-${year}-${month - 1}-${i}`,
    mark: '',
    markClass: '',
    hasMark: false,
  }))
  const days = daysOfMonth(year, month).map(date => {
    const key = calendarDateKey(date)
    const mark = marks[key] ?? ''
    return {
      empty: false,
      key,
      dateKey: key,
      day: date.getDate(),
      today: key === today,
      mark,
      markClass: calendarMarkClass(parseCalendarMark(mark)),
      hasMark: mark !== '',
    }
  })
  return [...pads, ...days]
}
