/** The timetable of a class: rows of a time span and what happens on each day from Monday to Friday. */
import { toList, toNumber, toRecord, toText } from '@/base/fields'
import type { AppLocale } from '@/locale/lookup'
import { buildWeekdayOptions } from '../calendar/business-hours'
import { joinScheduleTimeRange } from '../calendar/clock-time'
import { pickByLocale } from '../text/bilingual'

/** 1 is Monday; timetables have no weekend. */
export type ScheduleWeekday = 1 | 2 | 3 | 4 | 5

export interface ScheduleRow {
  /** "09:00-10:30", or words */
  time: string
  /** What happens on the shared days. */
  activity: string
  activityEn: string
  sharedDays: ScheduleWeekday[]
  /** What happens on the other days, each for itself. */
  dayActivities: Partial<Record<ScheduleWeekday, string>>
}

/** A row as the editor's form holds it. */
export interface ScheduleRowForm extends Partial<Omit<ScheduleRow, 'time'>> {
  timeStart?: string
  timeEnd?: string
}

const SCHEDULE_DAYS: readonly ScheduleWeekday[] = [1, 2, 3, 4, 5]
const ENGLISH_DAYS = ['mon', 'tue', 'wed', 'thu', 'fri']
const CHINESE_DAYS = ['一', '二', '三', '四', '五']

const DAY = `\\b(${ENGLISH_DAYS.join('|')})\\b\\.?`
const TO = '\\s*[-–—~至到]+\\s*'
const ENGLISH_RANGE = new RegExp(DAY + TO + DAY, 'i')
const CHINESE_RANGE = new RegExp(`周([一二三四五])${TO}周([一二三四五])`)
/** "Tue-Thu: Reading", "周二至周四 阅读", or a range alone; the rest is the last group. */
const LEADING_RANGE = new RegExp(
  `^(?:${ENGLISH_RANGE.source}(?:\\s*[:：]|\\s|$)|${CHINESE_RANGE.source}\\s*[:：]?)\\s*([^]*)$`,
  'i',
)

export function weekdayOptionsForLocale(locale: AppLocale): { key: ScheduleWeekday; label: string }[] {
  const labels = buildWeekdayOptions(locale)
  return SCHEDULE_DAYS.map(key => ({ key, label: labels[key - 1]!.label }))
}

/** Monday to Friday where no list is given; an empty list stays empty. */
export function normalizeScheduleWeekdays(list: unknown): ScheduleWeekday[] {
  const days = toList(list).map(toNumber)
  return SCHEDULE_DAYS.filter(day => !Array.isArray(list) || days.includes(day))
}

/** The days of the first range in a text: "Mon-Wed", "周一至周三". Null for none, or one that runs backwards. */
function parseWeekdayRange(text: string): ScheduleWeekday[] | null {
  const [, from = '', to = ''] = ENGLISH_RANGE.exec(text) ?? CHINESE_RANGE.exec(text) ?? []
  const position = (day: string) => Math.max(ENGLISH_DAYS.indexOf(day.toLowerCase()), CHINESE_DAYS.indexOf(day)) + 1
  const days = SCHEDULE_DAYS.filter(day => day >= position(from) && day <= position(to))
  return days.length ? days : null
}

/** Splits typed text such as "Tue-Thu: Reading", or a first line that holds the range, into days and activity. */
export function parseLeadingWeekdayRange(value: string): { sharedDays: ScheduleWeekday[] | null; activity: string } {
  const text = value.trim()
  const [firstLine = '', ...otherLines] = text.split('\n').map(toText).filter(Boolean)
  const lineDays = otherLines.length ? parseWeekdayRange(firstLine) : null
  if (lineDays) return { sharedDays: lineDays, activity: otherLines.join('\n') }

  const activity = LEADING_RANGE.exec(text)?.at(-1)
  const sharedDays = activity === undefined ? null : parseWeekdayRange(text.slice(0, text.length - activity.length))
  return sharedDays ? { sharedDays, activity: activity!.trim() } : { sharedDays: null, activity: text }
}

/** "周一至周三", "Mon, Wed, Fri" */
export function formatWeekdaySetLabel(days: readonly ScheduleWeekday[], locale: AppLocale): string {
  const english = locale === 'en'
  const keys = normalizeScheduleWeekdays(days)
  const labels = weekdayOptionsForLocale(locale)
    .filter(({ key }) => keys.includes(key))
    .map(({ label }) => label)
  const consecutive = keys.length > 1 && keys.at(-1)! - keys[0]! === keys.length - 1
  if (consecutive) return `${labels[0]}${english ? '–' : '至'}${labels.at(-1)}`
  return labels.join(english ? ', ' : '、')
}

/** An activity of one or more lines, without blank ones and needless spaces. */
export function cleanScheduleActivityText(text: string): string {
  return text
    .split(/[\r\n]+/)
    .map(line => line.replace(/\s+/g, ' ').trim())
    .filter(Boolean)
    .join('\n')
}

/** Texts that differ in spaces and letter case only give the same result. */
export function normalizeTextForCompare(text: string): string {
  return text.trim().replace(/\s+/g, ' ').toLowerCase()
}

/** Days named at the start of an activity count where the row has none of its own choice. */
function takeLeadingDays(activity: string, days: ScheduleWeekday[]): Pick<ScheduleRow, 'activity' | 'sharedDays'> {
  const found = parseLeadingWeekdayRange(activity)
  const sharedDays = found.sharedDays && days.length === SCHEDULE_DAYS.length ? found.sharedDays : days
  if (!found.activity || found.activity === activity) return { activity, sharedDays }
  return takeLeadingDays(found.activity, sharedDays)
}

export function normalizeScheduleRow(raw: unknown): ScheduleRow {
  const stored = toRecord(raw)
  const { activity, sharedDays } = takeLeadingDays(
    cleanScheduleActivityText(toText(stored.activity)),
    normalizeScheduleWeekdays(stored.sharedDays),
  )
  const row: ScheduleRow = {
    time: toText(stored.time),
    activity,
    activityEn: cleanScheduleActivityText(toText(stored.activityEn)),
    sharedDays,
    dayActivities: {},
  }
  const dayTexts = toRecord(stored.dayActivities)
  for (const day of SCHEDULE_DAYS) {
    const text = sharedDays.includes(day) ? '' : cleanScheduleActivityText(toText(dayTexts[day]))
    if (text) row.dayActivities[day] = text
  }
  return foldEqualDays(row)
}

/** Days that were filled in one by one with the same text share it. Those without one stay free. */
function foldEqualDays(row: ScheduleRow): ScheduleRow {
  if (!Object.keys(row.dayActivities).length) return row
  const textOn = (day: ScheduleWeekday) => row.dayActivities[day] ?? (row.sharedDays.includes(day) ? row.activity : '')
  const sharedDays = SCHEDULE_DAYS.filter(textOn)
  const texts = sharedDays.map(textOn)
  if (texts.length < 2 || new Set(texts.map(normalizeTextForCompare)).size > 1) return row
  return normalizeScheduleRow({ time: row.time, activity: texts[0], activityEn: row.activityEn, sharedDays })
}

/** What happens on a weekday of a normalised row, in the language where it has a text in it. */
export function activityOnDay(row: ScheduleRow, day: ScheduleWeekday, locale: AppLocale): string {
  if (!row.sharedDays.includes(day)) return row.dayActivities[day] ?? ''
  return pickByLocale(row.activity, row.activityEn, locale)
}

export function buildScheduleRowFromForm(form: ScheduleRowForm): ScheduleRow {
  const sharedDays = normalizeScheduleWeekdays(form.sharedDays)
  return normalizeScheduleRow({
    time: joinScheduleTimeRange(form.timeStart, form.timeEnd),
    activity: sharedDays.length ? form.activity : '',
    activityEn: sharedDays.length ? form.activityEn : '',
    sharedDays,
    dayActivities: form.dayActivities,
  })
}

export function scheduleRowHasContent(row: ScheduleRow): boolean {
  return Boolean(row.time || row.activity || row.activityEn || Object.keys(row.dayActivities).length)
}

export function filledScheduleRows(rows: readonly ScheduleRow[]): ScheduleRow[] {
  return rows.filter(scheduleRowHasContent)
}
