/** The calendar of an institution's special dates: intakes, holidays, tests and days of its own. */
import { calendarDateKey, daysSinceMonday, toDateKey } from '@/base/dates'
import { toList, toRecord, toText } from '@/base/fields'
import { normalizeBusinessHours, normalizeDateKeyList, type BusinessHoursSchedule } from './business-hours'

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

export function resolveCalendarTagLabel(tagLabels: unknown, key: unknown): { zh: string; en: string } {
  const tag = findPreset(key)
  const own = toRecord(toRecord(tagLabels)[toText(key)])
  const choose = (label: unknown, fallback = '') => {
    const text = toText(label)
    return !text || (key === DEFAULT_TAG && RETIRED_LABELS.includes(text)) ? fallback : text
  }
  return { zh: choose(own.zh, tag?.labelZh), en: choose(own.en, tag?.labelEn) }
}

function defaultCalendarTagLabels(): CalendarTagLabels {
  return forEachTag(tag => ({ zh: tag.labelZh, en: tag.labelEn }))
}

function defaultCalendarActiveTags(): CalendarTagKey[] {
  return [DEFAULT_TAG]
}

function defaultCalendarTagBusinessStatus(): EnrollmentCalendar['tagBusinessStatus'] {
  return normalizeCalendarTagBusinessStatus({})
}

function normalizeCalendarTagBusinessStatus(value: unknown): EnrollmentCalendar['tagBusinessStatus'] {
  const stored = toRecord(value)
  return forEachTag(({ key }) => {
    const status = toText(stored[key])
    if (status === 'open' || status === 'closed') return status
    return key === 'public_holiday' || key === 'year_end' ? 'closed' : 'open'
  })
}

/** The calendar of an institution that has none yet: it has no tag in use either. */
export function createEmptyEnrollmentCalendar(): EnrollmentCalendar {
  return {
    enabled: false,
    marks: {},
    tagLabels: defaultCalendarTagLabels(),
    activeTags: [],
    tagBusinessStatus: defaultCalendarTagBusinessStatus(),
  }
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
    tagLabels: forEachTag(({ key }) => resolveCalendarTagLabel(stored.tagLabels, key)),
    activeTags: activeTags.includes(DEFAULT_TAG) ? activeTags : [DEFAULT_TAG, ...activeTags],
    tagBusinessStatus: normalizeCalendarTagBusinessStatus(stored.tagBusinessStatus),
  }
}

type CalendarMark = { type: 'custom'; label: string } | { type: 'preset'; key: CalendarTagKey; preset: CalendarPreset }

export function parseCalendarMark(value: unknown): CalendarMark | null {
  const text = toText(value)
  if (text.startsWith(CUSTOM_PREFIX)) {
    const label = text.slice(CUSTOM_PREFIX.length).trim()
    return label ? { type: 'custom', label } : null
  }
  const tag = findPreset(text)
  return tag ? { type: 'preset', key: tag.key, preset: tag } : null
}

/** The marks that stay when only these tags are in use: theirs and all custom ones. */
export function filterCalendarMarks(marks: unknown, allowedKeys: readonly string[]): Record<string, string> {
  return Object.fromEntries(
    Object.entries(toRecord(marks))
      .map(([date, mark]): [string, string] => [date, toText(mark)])
      .filter(([, mark]) => mark.startsWith(CUSTOM_PREFIX) || allowedKeys.includes(mark)),
  )
}

export function buildCalendarLegendItems(activeTags: unknown, tagLabels: unknown): CalendarPreset[] {
  return toList(activeTags).flatMap(key => {
    const tag = findPreset(key)
    if (!tag) return []
    const { zh, en } = resolveCalendarTagLabel(tagLabels, key)
    return { ...tag, labelZh: zh, labelEn: en }
  })
}

/** The hours with their closed and extra open dates taken from the calendar. */
export function deriveBusinessHoursFromCalendar(calendar: unknown, hours: unknown): BusinessHoursSchedule {
  const { marks, tagBusinessStatus } = normalizeEnrollmentCalendar(calendar)
  const datesThatAre = (status: CalendarBusinessStatus) =>
    Object.keys(marks).filter(date => {
      const mark = parseCalendarMark(marks[date])
      return mark?.type === 'preset' && tagBusinessStatus[mark.key] === status
    })
  // A day without lessons opens no school that is closed on it.
  const isWithoutLessons = (date: string) => marks[date] === 'non_teaching'
  return {
    ...normalizeBusinessHours(hours),
    closedDates: normalizeDateKeyList(datesThatAre('closed')),
    openOverrideDates: normalizeDateKeyList(datesThatAre('open').filter(date => !isWithoutLessons(date))),
  }
}

/** Older records have closed dates that no mark of the calendar stands for; each becomes a day off. */
export function mergeClosedDatesIntoCalendar(hours: unknown, calendar: unknown): EnrollmentCalendar {
  const merged = normalizeEnrollmentCalendar(calendar)
  const unmarked = normalizeBusinessHours(hours).closedDates.filter(date => !merged.marks[date])
  if (!unmarked.length) return merged
  return {
    ...merged,
    enabled: true,
    marks: { ...merged.marks, ...Object.fromEntries(unmarked.map(date => [date, DEFAULT_TAG])) },
    activeTags: merged.activeTags.length ? merged.activeTags : defaultCalendarActiveTags(),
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
  calendar: unknown,
  now: Date | number = new Date(),
): CalendarMonthCell[] {
  const { marks } = normalizeEnrollmentCalendar(calendar)
  const today = calendarDateKey(now)
  const pads = Array.from({ length: daysSinceMonday(new Date(year, month - 1, 1)) }, (_, i) => ({
    empty: true,
    key: `pad-${year}-${month - 1}-${i}`,
    mark: '',
    markClass: '',
    hasMark: false,
  }))
  const days = Array.from({ length: new Date(year, month, 0).getDate() }, (_, i) => {
    const key = calendarDateKey(new Date(year, month - 1, i + 1))
    const mark = marks[key] ?? ''
    return {
      empty: false,
      key,
      dateKey: key,
      day: i + 1,
      today: key === today,
      mark,
      markClass: calendarMarkClass(parseCalendarMark(mark)),
      hasMark: mark !== '',
    }
  })
  return [...pads, ...days]
}
