/** How many students a class takes: as a class itself states it, and in short on the home card of its institution. */
import { firstPresent, toNumber, toText } from '@/base/fields'
import { clamp } from '@/base/numbers'
import type { AppLocale } from '@/locale/lookup'

/** The class size that an institution states on its home card. */
export interface ClassSizeRange {
  classMinCount: number | null
  classMaxCount: number | null
}

/** Without one, the size is open to that side. */
type Count = number | null | undefined

const MAX_SEATS = 30
const DEFAULT_SEATS = 8
const MAX_CARD_COUNT = 20

/** Seats of a class: 1 to 30, 8 where nothing usable is stated. */
export function normalizeSeatCount(value: unknown): number {
  return clamp(Math.floor(toNumber(value) || DEFAULT_SEATS), 1, MAX_SEATS)
}

/** A count that may be left open: 1 to 30, else null. */
export function normalizeClassCount(value: unknown): number | null {
  const count = Math.floor(toNumber(value) ?? 0)
  return count < 1 ? null : Math.min(count, MAX_SEATS)
}

interface SizeForms {
  /** Minimum and maximum are the same. */
  exact: string
  range: string
  upTo: string
  from: string
}

const SEAT_FORMS: Record<'zh' | 'en' | 'enShort', SizeForms> = {
  zh: { exact: '{max}人', range: '{min}–{max}人', upTo: '≤{max}人', from: '≥{min}人' },
  en: { exact: '{max} max', range: '{min}–{max}', upTo: 'Up to {max}', from: 'Min {min}' },
  enShort: { exact: '{max} Pax', range: '{min}-{max} Pax', upTo: '≤{max} Pax', from: '{min}+ Pax' },
}

const CARD_FORMS: Record<'zh' | 'en', SizeForms> = {
  zh: { exact: '{max}人班', range: '{min}-{max}人班', upTo: '≤{max}人班', from: '{min}人班' },
  en: { exact: 'Class {max}', range: 'Class {min}-{max}', upTo: 'Class ≤{max}', from: 'Class {min}' },
}

function writeSize(min: number | null, max: number | null, forms: SizeForms): string {
  if (max === null) return min === null ? '' : forms.from.replace('{min}', `${min}`)
  const form = min === null ? forms.upTo : min < max ? forms.range : forms.exact
  return form.replace('{min}', `${min}`).replace('{max}', `${max}`)
}

/** "4–8人", in English "4–8" */
export function formatClassSizeText(minCount: Count, maxCount: Count, locale: AppLocale): string {
  const forms = SEAT_FORMS[locale === 'en' ? 'en' : 'zh']
  return writeSize(normalizeClassCount(minCount), normalizeClassCount(maxCount), forms)
}

/** For narrow columns: "4–8人", in English "4-8 Pax" */
export function formatShowcaseClassSize(minCount: Count, maxCount: Count, locale: AppLocale): string {
  const forms = SEAT_FORMS[locale === 'en' ? 'enShort' : 'zh']
  return writeSize(normalizeClassCount(minCount), normalizeClassCount(maxCount), forms)
}

/** The number that a count is, or the first one in its text: "小班6人" is 6. Null below 1. */
function readCount(value: unknown): number | null {
  const text = toText(value)
  const count = Math.floor(toNumber(text) ?? Number(/\d+/.exec(text)?.[0] ?? 0))
  return count < 1 ? null : count
}

/** A count of the home card: 1 to 20, else null. */
export function parseClassSizeCount(value: unknown): number | null {
  const count = readCount(value)
  return count && Math.min(count, MAX_CARD_COUNT)
}

/** The two counts of a record; an older single size is the smallest one. */
export function normalizeClassSizeRange(record: unknown): ClassSizeRange {
  const min = parseClassSizeCount(firstPresent(record, 'classMinCount'))
  const max = parseClassSizeCount(firstPresent(record, 'classMaxCount'))
  if (min === null && max === null) {
    const size = readCount(firstPresent(record, 'classSize'))
    return { classMinCount: size && size <= MAX_CARD_COUNT ? size : null, classMaxCount: null }
  }
  return { classMinCount: min, classMaxCount: max && Math.max(max, min ?? 0) }
}

export function classSizeRangeLabelZh(min: Count, max: Count): string {
  return localizeClassSizeLabel(min, max, 'zh-Hans')
}

/** "6-10人班", "Class 6-10" */
export function localizeClassSizeLabel(min: Count, max: Count, locale: AppLocale): string {
  return writeSize(parseClassSizeCount(min), parseClassSizeCount(max), CARD_FORMS[locale === 'en' ? 'en' : 'zh'])
}

export function formatClassSizeFromCounts(min: Count, max: Count, classSize?: Count): string {
  const range = normalizeClassSizeRange({ classMinCount: min, classMaxCount: max, classSize })
  return classSizeRangeLabelZh(range.classMinCount, range.classMaxCount)
}

/** The fields of a card that tell the class size; `line` is a text that the record already has. */
export function buildClassSizeLine(
  min: Count,
  max: Count,
  line?: string,
): { classSizeNum: string; classTypeLabel: ''; classLine: string } {
  const text = line?.trim() || formatClassSizeFromCounts(min, max)
  return { classSizeNum: text, classTypeLabel: '', classLine: text }
}

/** A stored line in the person's language, written anew where the counts are known. */
export function localizeClassSizeText(line: string, min: Count, max: Count, locale: AppLocale): string {
  if ((min ?? max ?? null) !== null) return localizeClassSizeLabel(min, max, locale)
  if (locale !== 'en') return line
  return line.replace(/^Class size /, 'Class ').replace(/^(\d+-\d+|≤?\d+)(人班| Pax)$/i, 'Class $1')
}

/** "—" for none, then "1人" to "20人": a count stands at its own index. */
export function buildClassSizePickerOptions(): string[] {
  return ['—', ...Array.from({ length: MAX_CARD_COUNT }, (_, index) => `${index + 1}人`)]
}

export function classSizeToPickerIndex(value: Count): number {
  return parseClassSizeCount(value) ?? 0
}

export function classSizeFromPickerIndex(index: number): number | null {
  return parseClassSizeCount(index)
}
