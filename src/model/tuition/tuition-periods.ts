/**
 * The periods that tuition is priced by: "4周", "3月" or "1月2周". These keys stand in every tuition table and,
 * as `finalByPeriod`, in every discount. Older records name them "一周", "week1", "二月" or "一年".
 */
import { localText, type AppLocale } from '@/locale/lookup'

export type TuitionPeriodKind = 'week' | 'month' | 'mixed'

export const LEGACY_WEEK_PERIOD_LABELS = ['一周', '二周', '三周', '四周'] as const
export type LegacyWeekLabel = (typeof LEGACY_WEEK_PERIOD_LABELS)[number]

const WEEK_LABEL_ALIASES: Readonly<Record<LegacyWeekLabel, readonly string[]>> = {
  一周: ['1周', '第一周', 'week1', 'oneWeek'],
  二周: ['2周', '第二周', 'week2', 'twoWeeks'],
  三周: ['3周', '第三周', 'week3', 'threeWeeks'],
  四周: ['4周', '第四周', 'week4', 'fourWeeks'],
}

/** The table slot of a week key in any of its forms. */
export function legacyWeekLabel(key: string): LegacyWeekLabel | undefined {
  return LEGACY_WEEK_PERIOD_LABELS.find(label => label === key || WEEK_LABEL_ALIASES[label].includes(key))
}

const NUMERALS = '一二三四五六七八九'
const MONTH_NAMES = ['一月', '二月', '三月', '四月', '五月', '六月', '七月', '八月', '九月', '十月', '十一月', '十二月']
/** For lengths and order; a calendar month is longer. */
export const WEEKS_PER_MONTH = 4

function formatCount(value: number, max: number, unit: string): string {
  const count = Math.floor(value)
  return count >= 1 && count <= max ? `${count}${unit}` : ''
}

/** "<n>周" for 1 to 52 weeks, else "". */
export function formatWeekPeriodKey(weeks: number): string {
  return formatCount(weeks, 52, '周')
}

/** "<n>月" for 1 to 12 months, else "". */
export function formatMonthPeriodKey(months: number): string {
  return formatCount(months, 12, '月')
}

/** "<m>月<w>周" for 1 to 12 months and 1 to 4 weeks, else "". */
export function formatMixedPeriodKey(months: number, weeks: number): string {
  const monthPart = formatMonthPeriodKey(months)
  const weekPart = formatCount(weeks, WEEKS_PER_MONTH, '周')
  return monthPart && weekPart && monthPart + weekPart
}

/** 一 to 九十九 */
function parseChineseNumeral(text: string): number | null {
  const [, tens, ten, ones] = /^([一二三四五六七八九])?(十)?([一二三四五六七八九])?$/.exec(text) ?? []
  const digit = (numeral = '') => NUMERALS.indexOf(numeral) + 1
  if (ten) return (tens ? digit(tens) : 1) * 10 + (ones ? digit(ones) : 0)
  return tens && !ones ? digit(tens) : null
}

export function parseWeekPeriodCount(key: string): number | null {
  const count = /^(.+)周$/.exec(key.trim())?.[1] ?? ''
  return /^\d+$/.test(count) ? Number(count) : parseChineseNumeral(count)
}

export function parseMonthPeriodCount(key: string): number | null {
  const text = key.trim()
  if (text === '一年') return 12
  const digits = /^(\d+)月$/.exec(text)?.[1]
  return digits ? Number(digits) : MONTH_NAMES.indexOf(text) + 1 || null
}

export function parseMixedPeriodKey(key: string): { month: number; week: number } | null {
  const [, month, week] = /^(\d+)月(\d+)周$/.exec(key.trim()) ?? []
  return month && week ? { month: Number(month), week: Number(week) } : null
}

/** The period as it is shown in Chinese: "一周" as "1周", "一年" as "12月"; other texts stay. */
export function canonicalTuitionPeriodLabel(key: string): string {
  const text = key.trim()
  const mixed = parseMixedPeriodKey(text)
  if (mixed) return `${mixed.month}月${mixed.week}周`
  if (/^\d+[周月]$/.test(text)) return text
  const weeks = parseWeekPeriodCount(text)
  if (weeks !== null) return `${weeks}周`
  const months = parseMonthPeriodCount(text)
  return months === null ? text : `${months}月`
}

/** A key may tell another kind than the one that it is stored under. The key is right then. */
function measurePeriod(kind: TuitionPeriodKind, key: string): { kind: TuitionPeriodKind; weeks: number | null } {
  const mixed = parseMixedPeriodKey(key)
  if (mixed) return { kind: 'mixed', weeks: WEEKS_PER_MONTH * mixed.month + mixed.week }
  if (kind === 'mixed') return { kind, weeks: null }
  const months = parseMonthPeriodCount(key)
  if (months !== null) return { kind: 'month', weeks: WEEKS_PER_MONTH * months }
  return kind === 'month' ? { kind, weeks: null } : { kind: 'week', weeks: parseWeekPeriodCount(key) }
}

/** Length in weeks, a month counting as four; null for an unreadable key. */
export function tuitionPeriodUnits(kind: TuitionPeriodKind, key: string): number | null {
  return measurePeriod(kind, key).weeks
}

/** Orders periods by length, a month right after its four weeks; unreadable keys come last. */
export function tuitionPeriodSortWeight(kind: TuitionPeriodKind, key: string): number {
  const period = measurePeriod(kind, key)
  const unreadable = { week: 99, month: 99 * WEEKS_PER_MONTH, mixed: 99999 }[period.kind]
  return (period.weeks ?? unreadable) + (period.kind === 'month' ? 0.5 : 0)
}

export function normalizeTuitionDisplayMode(value: unknown): TuitionPeriodKind {
  return value === 'month' || value === 'mixed' ? value : 'week'
}

interface WeekMonthConflict {
  week: number
  month: number
  message: string
}

/** Finds a period that is priced twice, such as "8周" beside "2月". */
export function findWeekMonthConflict(
  periods: readonly { kind: TuitionPeriodKind; key: string }[],
): WeekMonthConflict | null {
  const months = new Set(periods.filter(p => p.kind === 'month').map(p => parseMonthPeriodCount(p.key)))
  for (const { kind, key } of periods) {
    const week = kind === 'week' ? parseWeekPeriodCount(key) : null
    const month = (week ?? 0) / WEEKS_PER_MONTH
    if (!week || !months.has(month)) continue
    const length = month === 1 ? 'a month' : `${month} months`
    const message = localText([
      `${week}周就是${month}月，请重新设置`,
      `${week} weeks are ${length}: price only one of them`,
    ])
    return { week, month, message }
  }
  return null
}

const ENGLISH_UNITS = {
  short: { month: ['mo', 'mos'], week: ['wk', 'wks'], gap: '' },
  full: { month: ['Month', 'Months'], week: ['Week', 'Weeks'], gap: ' ' },
} as const

/**
 * A period label in the person's language: "1月2周" as "1mo 2wks", or "1 Month 2 Weeks" with `full`. In Chinese it is
 * "1个月2周", since "1月" is January. Its own labels are read too. Texts that name no period stay, and so do
 * Chinese week labels in Chinese.
 */
export function localizeTuitionPeriodLabel(
  label: string,
  locale: AppLocale,
  { full = false }: { full?: boolean } = {},
): string {
  const text = label.trim()
  const key = text
    .replace(/\s/g, '')
    .replace(/个月|mo(nth)?s?/i, '月')
    .replace(/w(ee)?ks?$/i, '周')
  const { month, week } = parseMixedPeriodKey(key) ?? {
    month: parseMonthPeriodCount(key),
    week: key.startsWith('0') ? null : parseWeekPeriodCount(key),
  }
  if (month === 0 || week === 0 || (!month && !week)) return text
  if (locale !== 'en') return month ? `${month}个月${week ? `${week}周` : ''}` : text

  const units = ENGLISH_UNITS[full ? 'full' : 'short']
  const english = (count: number | null, [one, many]: readonly [string, string]) =>
    count && `${count}${units.gap}${count === 1 ? one : many}`
  return [english(month, units.month), english(week, units.week)].filter(Boolean).join(' ')
}
