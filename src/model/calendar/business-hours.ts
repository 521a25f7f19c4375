import { toDateKey } from '@/base/dates'
import { isRecord, toList, toRecord, toText } from '@/base/fields'
import type { AppLocale } from '@/locale/lookup'
import { clockTimeToMinutes, normalizeClockTime } from './clock-time'

export type Weekday = 'mon' | 'tue' | 'wed' | 'thu' | 'fri' | 'sat' | 'sun'

/** Monday first: names, and the letters that head a calendar's columns. */
export const WEEKDAY_TABLE: readonly { key: Weekday; zh: string; en: string; shortZh: string; shortEn: string }[] = [
  { key: 'mon', zh: '周一', en: 'Mon', shortZh: '一', shortEn: 'M' },
  { key: 'tue', zh: '周二', en: 'Tue', shortZh: '二', shortEn: 'T' },
  { key: 'wed', zh: '周三', en: 'Wed', shortZh: '三', shortEn: 'W' },
  { key: 'thu', zh: '周四', en: 'Thu', shortZh: '四', shortEn: 'T' },
  { key: 'fri', zh: '周五', en: 'Fri', shortZh: '五', shortEn: 'F' },
  { key: 'sat', zh: '周六', en: 'Sat', shortZh: '六', shortEn: 'S' },
  { key: 'sun', zh: '周日', en: 'Sun', shortZh: '日', shortEn: 'S' },
]

/** When an institution is open. Times are "09:00"; a close time not after the open time lies past midnight. */
export interface BusinessHoursSchedule {
  workDays: Weekday[]
  restDays: Weekday[]
  openTime: string
  closeTime: string
  /** The hours of a working Friday, in Malaysia often other ones. */
  fridayHours: { enabled: boolean; openTime: string; closeTime: string }
  /** Single dates ("2026-05-01") that are closed, or open in spite of the week; both follow the special dates. */
  closedDates: string[]
  openOverrideDates: string[]
}

export interface BusinessOpenStatus {
  isOpen: boolean
  /** The lines in one. */
  display: string
  lines: string[]
  schedule: BusinessHoursSchedule
  closedToday: boolean
}

const MAX_DATES = 120
/** Schools keep Malaysia's time, wherever the phone is. It never changes for the summer. */
const MALAYSIA_AHEAD_MS = 8 * 3_600_000
const DEFAULT_WORK_DAYS: readonly Weekday[] = ['mon', 'tue', 'wed', 'thu', 'fri']

function weekdayLabel(key: Weekday, locale: AppLocale): string {
  const { zh, en } = WEEKDAY_TABLE.find(day => day.key === key)!
  return locale === 'en' ? en : zh
}

export function buildWeekdayOptions(locale: AppLocale): { key: Weekday; label: string }[] {
  return WEEKDAY_TABLE.map(({ key }) => ({ key, label: weekdayLabel(key, locale) }))
}

export function buildWeekdayShortLabels(locale: AppLocale): string[] {
  return WEEKDAY_TABLE.map(day => (locale === 'en' ? day.shortEn : day.shortZh))
}

function normalizeWeekdayKeys(list: unknown): Weekday[] {
  const keys = toList(list).map(toText)
  return [...new Set(keys)].filter((key): key is Weekday => WEEKDAY_TABLE.some(day => day.key === key))
}

/** Date keys, each once, the earliest first. Of more than 120 the oldest go: they are past. */
export function normalizeDateKeyList(list: unknown): string[] {
  const keys = toList(list).map(toDateKey).filter(Boolean)
  return [...new Set(keys)].sort().slice(-MAX_DATES)
}

/** Accepts a schedule, else an old text such as "09:00-21:00" for Monday to Friday. */
export function normalizeBusinessHours(value: unknown, legacyText: unknown = ''): BusinessHoursSchedule {
  if (!isRecord(value)) {
    const [, openTime, closeTime] = /(\d{1,2}:\d{2})\s*-\s*(\d{1,2}:\d{2})/.exec(toText(legacyText)) ?? []
    const hours = normalizeBusinessHours({ restDays: ['sat', 'sun'], openTime, closeTime })
    return { ...hours, fridayHours: { ...hours.fridayHours, enabled: Boolean(openTime) } }
  }
  const named = normalizeWeekdayKeys(value.workDays)
  const restDays = normalizeWeekdayKeys(value.restDays)
  // A school may rest on all days, between two terms for instance, and then says so.
  const isAtRest = DEFAULT_WORK_DAYS.every(day => restDays.includes(day))
  const workDays = named.length || isAtRest ? named : [...DEFAULT_WORK_DAYS]
  const openTime = normalizeClockTime(value.openTime) || '09:00'
  const closeTime = normalizeClockTime(value.closeTime) || '18:00'
  const friday = toRecord(value.fridayHours)
  return {
    workDays,
    restDays,
    openTime,
    closeTime,
    fridayHours: {
      enabled: workDays.includes('fri'),
      openTime: normalizeClockTime(friday.openTime) || openTime,
      closeTime: normalizeClockTime(friday.closeTime) || closeTime,
    },
    closedDates: normalizeDateKeyList(value.closedDates),
    openOverrideDates: normalizeDateKeyList(value.openOverrideDates),
  }
}

/** What families see of a school that has never said when it is open. */
export const USUAL_BUSINESS_HOURS = normalizeBusinessHours(null, '09:00-21:00')

/** Weekdays in runs: 周一至周三 and 周六周日, "Mon-Wed" and "Sat & Sun". */
export function formatWeekdayRanges(days: readonly Weekday[], locale: AppLocale): string[] {
  const english = locale === 'en'
  const runs: string[][] = [[]]
  for (const { key } of WEEKDAY_TABLE) {
    if (days.includes(key)) runs.at(-1)!.push(weekdayLabel(key, locale))
    else runs.push([])
  }
  return runs
    .filter(run => run.length)
    .map(run => {
      if (run.length <= 2) return run.join(english ? ' & ' : '')
      return `${run[0]}${english ? '-' : '至'}${run.at(-1)}`
    })
}

function describeHours(schedule: BusinessHoursSchedule, locale: AppLocale, today: string): string[] {
  const english = locale === 'en'
  const { workDays, restDays, fridayHours, closedDates } = schedule
  const times = (hours: { openTime: string; closeTime: string }) => `${hours.openTime}-${hours.closeTime}`
  const ranges = (days: Weekday[]) => formatWeekdayRanges(days, locale).join(english ? ', ' : '、')
  const fridayApart = workDays.includes('fri') && times(fridayHours) !== times(schedule)
  const usualDays = workDays.filter(day => !fridayApart || day !== 'fri')

  const lines: string[] = []
  if (usualDays.length) lines.push(`${ranges(usualDays)} ${times(schedule)}`)
  if (fridayApart) lines.push(`${weekdayLabel('fri', locale)} ${times(fridayHours)}`)
  if (restDays.length) lines.push(ranges(restDays) + (english ? ' closed' : '休息'))
  const daysOff = closedDates.filter(date => date >= today).length
  if (daysOff) {
    lines.push(english ? `${daysOff} closed calendar day(s)` : `日历休息${daysOff}天`)
  }
  return lines
}

export function buildBusinessHoursLines(schedule: BusinessHoursSchedule, locale: AppLocale): string[] {
  return describeHours(schedule, locale, malaysianTime(Date.now()).today)
}

/** "周一至周五 09:00-18:00 · 周六周日休息" */
export function formatBusinessHoursText(schedule: BusinessHoursSchedule, locale: AppLocale): string {
  return buildBusinessHoursLines(schedule, locale).join(' · ')
}

function malaysianTime(moment: number): { today: string; weekday: Weekday; minute: number } {
  const there = new Date(moment + MALAYSIA_AHEAD_MS)
  return {
    today: there.toISOString().slice(0, 10),
    weekday: WEEKDAY_TABLE[(there.getUTCDay() + 6) % 7]!.key,
    minute: there.getUTCHours() * 60 + there.getUTCMinutes(),
  }
}

/** Whether an institution is open at a moment, and its hours in words. */
export function computeBusinessOpenStatus(
  schedule: BusinessHoursSchedule,
  moment: Date | number,
  locale: AppLocale,
): BusinessOpenStatus {
  const { today, weekday, minute } = malaysianTime(Number(moment))
  const lines = describeHours(schedule, locale, today)
  const works = schedule.workDays.includes(weekday)
  const closedToday = schedule.closedDates.includes(today)
  const openToday =
    schedule.openOverrideDates.includes(today) || (works && !closedToday && !schedule.restDays.includes(weekday))

  const { openTime, closeTime } = works && weekday === 'fri' ? schedule.fridayHours : schedule
  const open = clockTimeToMinutes(openTime)
  const close = clockTimeToMinutes(closeTime)
  const inHours = close > open ? minute >= open && minute < close : minute >= open || minute < close
  return { isOpen: openToday && inHours, display: lines.join(' · '), lines, schedule, closedToday }
}
