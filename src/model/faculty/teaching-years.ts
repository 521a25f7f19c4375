/** How long a teacher has taught: "1年" to "20年", then "20+". */
import { toText } from '@/base/fields'
import type { AppLocale } from '@/locale/lookup'

/**
 * The position carries meaning: index 0 is "1年" and index 20 is "20+", so index plus one is the
 * count that teachingYearsTextEn takes.
 */
export const TEACHING_YEARS_OPTIONS: readonly string[] = [
  ...Array.from({ length: 20 }, (_, index) => `${index + 1}年`),
  '20+',
]

/** The first entry stands for no choice. */
export const TEACHING_YEARS_PICKER_VALUES: readonly string[] = ['', ...TEACHING_YEARS_OPTIONS]

/** Texts that say something else stay as they are. */
export function normalizeDetailTeachingYears(value: unknown): string {
  const text = toText(value)
  // Has to precede parseInt, which would read "20年以上" as 20 and lose the "or more".
  if (/^20(\+|年以上|年\+)$/.test(text)) return '20+'
  const years = parseInt(text, 10)
  if (years > 20) return '20+'
  // Text without a leading number parses to NaN, which fails both comparisons, so "Senior" stays,
  // while "5" becomes "5年".
  return years >= 1 ? `${years}年` : text
}

export function teachingYearsTextEn(count: number): string {
  if (count <= 0) return ''
  // Any count from 21 up means "20+", the last option.
  if (count > 20) return '20+ years of teaching EXP'
  return count === 1 ? '1 year of teaching EXP' : `${count} Years Of Teaching EXP`
}

export function teachingYearsLabel(years: string, locale: AppLocale): string {
  if (locale !== 'en') return years
  if (years === '20+') return '20+ years'
  return TEACHING_YEARS_OPTIONS.includes(years) ? years.replace('年', years === '1年' ? ' Year' : ' Years') : years
}

export function teachingYearsPickerLabels(locale: AppLocale, placeholder = ''): string[] {
  const label = (years: string, index: number) => (locale === 'en' ? teachingYearsTextEn(index + 1) : years)
  return [placeholder, ...TEACHING_YEARS_OPTIONS.map(label)]
}
