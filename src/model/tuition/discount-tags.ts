import { toList, toRecord, toText } from '@/base/fields'
import type { AppLocale } from '@/locale/lookup'
import { pickByLocale } from '../text/bilingual'

/** A label for discounts, chosen from the built-in ones and an institution's own. */
export interface DiscountTag {
  id: string
  label: string
  labelEn: string
  /** Built-in tags can be renamed, not removed. */
  builtin: boolean
}

/** Why there is a discount: the season. */
export const BUILTIN_DISCOUNT_TAGS: readonly DiscountTag[] = [
  { id: 'summer-camp', label: '夏令营', labelEn: 'Summer Camp', builtin: true },
  { id: 'winter-camp', label: '冬令营', labelEn: 'Winter Camp', builtin: true },
]

/** What kind of offer it is. */
export const BUILTIN_OFFER_TAGS: readonly DiscountTag[] = [
  { id: 'early-bird', label: '早鸟价', labelEn: 'Early Bird', builtin: true },
]

const MAX_TAGS = 40

function generateCustomTagId(label: string, now: Date | number = new Date()): string {
  const slug = label
    .toLowerCase()
    .replace(/\s+/g, '-')
    .replace(/[^a-z0-9\u4e00-\u9fff-]/g, '')
    .slice(0, 24)
  return `custom-${slug || 'tag'}-${Number(now).toString(36)}`
}

/** A stored library: labelled tags only, each id once, at most 40. */
export function normalizePromoTagList(list: unknown, builtins: readonly DiscountTag[]): DiscountTag[] {
  const tags = new Map<string, DiscountTag>()
  for (const entry of toList(list)) {
    if (tags.size >= MAX_TAGS) break
    const stored = toRecord(entry)
    const label = toText(stored.label)
    if (!label) continue
    const storedId = toText(stored.id)
    const id = storedId && !tags.has(storedId) ? storedId : generateCustomTagId(label)
    if (tags.has(id)) continue
    tags.set(id, { id, label, labelEn: toText(stored.labelEn), builtin: builtins.some(tag => tag.id === id) })
  }
  return [...tags.values()]
}

/** The tags to choose from: the built-in ones first, under the names that the library gives them. */
export function mergePromoTagLibrary(library: readonly DiscountTag[], builtins: readonly DiscountTag[]): DiscountTag[] {
  return [
    ...builtins.map(builtin => library.find(tag => tag.id === builtin.id) ?? builtin),
    ...library.filter(tag => !tag.builtin),
  ]
}

export const normalizeDiscountTagLibrary = (list: unknown) => normalizePromoTagList(list, BUILTIN_DISCOUNT_TAGS)
export const normalizeOfferTagLibrary = (list: unknown) => normalizePromoTagList(list, BUILTIN_OFFER_TAGS)
export const mergeDiscountTagLibrary = (library: readonly DiscountTag[]) =>
  mergePromoTagLibrary(library, BUILTIN_DISCOUNT_TAGS)

function tagLabel(tags: readonly DiscountTag[], tagId: string, locale: AppLocale): string {
  const tag = tags.find(({ id }) => id === tagId)
  return tag ? pickByLocale(tag.label, tag.labelEn, locale) : ''
}

export function discountTagLabel(tagId: string, locale: AppLocale, library: readonly DiscountTag[] = []): string {
  return tagLabel(mergeDiscountTagLibrary(library), tagId, locale)
}
