/** How long an institution has existed: the year of its founding, or in older records a range. */
import { toText } from '@/base/fields'
import type { AppLocale } from '@/locale/lookup'

interface FoundingYearOption {
  /** "2016" */
  year: string
  /** "2016年" */
  label: string
}

/** "办学 10 年", in parts because a card stresses the number. */
export interface OperatingYearsBadge {
  prefix: string
  num: string
  suffix: string
}

const FIRST_YEAR = 1950

/** A range reaches up to and with `maxYears`; `typicalYears` stands for it on cards. */
const OPERATING_YEARS_RANGES = [
  { key: 'lt1', label: '1年以内', labelEn: '< 1 Year', maxYears: 0, typicalYears: 1 },
  { key: '1-3', label: '1-3年', labelEn: '1-3 Year', maxYears: 3, typicalYears: 2 },
  { key: '3-5', label: '3-5年', labelEn: '3-5 Year', maxYears: 5, typicalYears: 4 },
  { key: '5-10', label: '5-10年', labelEn: '5-10 Year', maxYears: 10, typicalYears: 7 },
  { key: '10-20', label: '10-20年', labelEn: '10-20 Year', maxYears: 20, typicalYears: 15 },
  { key: '20+', label: '20年以上', labelEn: '20+ Years', maxYears: Infinity, typicalYears: 20 },
] as const

export function currentYear(): number {
  return new Date().getFullYear()
}

/** Next year first: a school may open soon. */
export function buildOperatingSinceYearOptions(year = currentYear()): FoundingYearOption[] {
  return Array.from({ length: year + 2 - FIRST_YEAR }, (_, index) => {
    const option = String(year + 1 - index)
    return { year: option, label: `${option}年` }
  })
}

export function parseFoundingYear(value: string, now = currentYear()): number | null {
  const year = Number(value)
  return /^\d{4}$/.test(value) && year >= FIRST_YEAR && year <= now + 1 ? year : null
}

function yearsSince(year: number | null, now: number): number | null {
  return year === null ? null : Math.max(0, now - year)
}

function findRange(value: string, now: number) {
  const years = yearsSince(parseFoundingYear(value, now), now)
  return OPERATING_YEARS_RANGES.find(range => (years === null ? range.key === value : years <= range.maxYears))
}

export function operatingYearsRangeKey(value: string, now = currentYear()): string {
  return findRange(value, now)?.key ?? ''
}

/** "5-10年"; "—" for a value that says nothing. */
export function operatingYearsRangeLabel(value: string, locale: AppLocale, now = currentYear()): string {
  return findRange(value, now)?.[locale === 'en' ? 'labelEn' : 'label'] ?? '—'
}

/** As records store it: a founding year or the key of a range, else "". */
export function normalizeOperatingYearsValue(value: unknown): string {
  const text = toText(value)
  return findRange(text, currentYear()) ? text : ''
}

/** The place of a founding year among the options; the first one for anything else. */
export function operatingSinceYearIndex(
  value: string,
  options: readonly FoundingYearOption[] = buildOperatingSinceYearOptions(),
): number {
  return Math.max(
    0,
    options.findIndex(({ year }) => year === value),
  )
}

export function operatingYearsBadgeParts(
  value: string,
  locale: AppLocale,
  now = currentYear(),
): OperatingYearsBadge | null {
  const years = yearsSince(parseFoundingYear(value, now), now) ?? findRange(value, now)?.typicalYears
  if (years === undefined) return null
  return writeOperatingYearsBadge(String(Math.max(1, years)), locale)
}

export function writeOperatingYearsBadge(num: string, locale: AppLocale): OperatingYearsBadge {
  if (locale !== 'en') return { prefix: '办学', num, suffix: '年' }
  return { prefix: 'Operating ', num, suffix: num === '1' ? ' year' : ' years' }
}
