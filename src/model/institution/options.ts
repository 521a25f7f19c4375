/**
 * Options that staff keep for all institutions: regions, slogan tags, class types. A record stores the key of an
 * option, a page shows its label in the person's language.
 */
import { shallowRef } from 'vue'
import { isRecord, scalarTextOrEmpty, toList, toNumber, toRecord } from '@/base/fields'
import { clamp } from '@/base/numbers'
import type { AppLocale } from '@/locale/lookup'
import { pickByLocale } from '../text/bilingual'

export const TAG_DIMENSIONS = ['teachers', 'materials', 'students', 'environment'] as const

/** Tells when a slogan tag is given out by itself: enough reviews praise what it stands for. */
export interface AutoTagRule {
  /** What the reviews rate. "" for none: the tag is then chosen by hand. */
  dimension: (typeof TAG_DIMENSIONS)[number] | ''
  autoEnabled: boolean
  /** Share of good ratings, 0 to 1. */
  autoMinRatio: number
  /** Number of ratings, 1 to 200. */
  autoMinRated: number
}

export interface BilingualOption extends Partial<AutoTagRule> {
  key: string
  /** Either label may be "", not both unless there is only a key. */
  zh: string
  en: string
}

export interface InstitutionAppOptions {
  regionOptions: BilingualOption[]
  classTypeOptions: readonly string[]
  homeSloganTagOptions: BilingualOption[]
}

export const OPTION_ACTIONS = [
  'addRegion',
  'renameRegion',
  'removeRegion',
  'moveUpRegion',
  'moveDownRegion',
  'addHomeSloganTag',
  'renameHomeSloganTag',
  'removeHomeSloganTag',
  'moveUpHomeSloganTag',
  'moveDownHomeSloganTag',
  'setHomeSloganTagDimension',
] as const

/** A change to the regions or the slogan tags. Options go by their Chinese label. */
export interface OptionChange {
  action: (typeof OPTION_ACTIONS)[number]
  label?: string
  labelEn?: string
  /** Renames the option of this label: a region to `label`, a tag to `newLabel`. */
  oldLabel?: string
  newLabel?: string
  newLabelEn?: string
  dimension?: AutoTagRule['dimension']
}

export const DEFAULT_REGION_OPTIONS: readonly BilingualOption[] = [
  { key: '吉隆坡KLCC双子塔', zh: '吉隆坡KLCC双子塔', en: 'KLCC Twin Towers, Kuala Lumpur' },
  { key: '吉隆坡满家乐', zh: '吉隆坡满家乐', en: 'Mont Kiara, Kuala Lumpur' },
]

/** Slogan tags on one home card. */
export const MAX_HOME_TAGS = 6

export const CLASS_TYPE_OPTIONS: readonly string[] = ['小班', '少儿班', '青少年班', '成人班']

function toBilingualOption(value: unknown): Pick<BilingualOption, 'key' | 'zh' | 'en'> {
  if (!isRecord(value)) {
    const text = scalarTextOrEmpty(value)
    return { key: text, zh: text, en: text }
  }
  const zh = scalarTextOrEmpty(value.zh) || scalarTextOrEmpty(value.label)
  const en = scalarTextOrEmpty(value.en) || scalarTextOrEmpty(value.labelEn)
  return { key: scalarTextOrEmpty(value.key) || zh, zh, en }
}

export function normalizeBilingualOption(value: unknown): BilingualOption | null {
  const { key, zh, en } = toBilingualOption(value)
  if (!key && !en) return null
  return { key: key || en, zh, en, ...readAutoTagRule(toRecord(value)) }
}

function readAutoTagRule(stored: Readonly<Record<string, unknown>>): AutoTagRule | null {
  const dimension = TAG_DIMENSIONS.find(name => name === scalarTextOrEmpty(stored.dimension)) ?? ''
  const isSet = [stored.autoEnabled, stored.autoMinRatio, stored.autoMinRated].some(value => (value ?? null) !== null)
  if (!dimension && !isSet) return null
  return {
    dimension,
    autoEnabled: dimension !== '' && stored.autoEnabled !== false,
    autoMinRatio: clamp(toNumber(stored.autoMinRatio) || 0.6, 0, 1),
    autoMinRated: clamp(Math.floor(toNumber(stored.autoMinRated) || 5), 1, 200),
  }
}

/** The options of the list, or of the fallback when it is empty; each key once. */
export function normalizeBilingualOptionList(list: unknown, fallback?: unknown): BilingualOption[] {
  const options = new Map<string, BilingualOption>()
  for (const value of toList(list).length ? toList(list) : toList(fallback)) {
    const option = normalizeBilingualOption(value)
    if (option && !options.has(option.key)) options.set(option.key, option)
  }
  return [...options.values()]
}

export function bilingualOptionKey(value: unknown): string {
  const { key, en } = toBilingualOption(value)
  return key || en
}

export function bilingualOptionDisplayLabel({ zh, en }: BilingualOption, locale: AppLocale): string {
  return pickByLocale(zh, en, locale)
}

/** The label of a stored value; a value that no option stands for is shown as it is. */
export function resolveBilingualOptionLabel(
  value: string,
  options: readonly BilingualOption[],
  locale: AppLocale,
): string {
  const option = value && options.find(({ key, zh, en }) => [zh, en, key].includes(value))
  return (option && bilingualOptionDisplayLabel(option, locale)) || value
}

export function bilingualOptionLabelOrNotSet(option: BilingualOption, locale: AppLocale, fallback = '未设置'): string {
  return option[locale === 'en' ? 'en' : 'zh'] || fallback
}

export function defaultInstitutionAppOptions(): InstitutionAppOptions {
  return normalizeInstitutionAppOptions(null)
}

export function normalizeInstitutionAppOptions(value: unknown): InstitutionAppOptions {
  const { regionOptions, classTypeOptions, homeSloganTagOptions } = toRecord(value)
  return {
    regionOptions: normalizeRegionOptions(regionOptions),
    classTypeOptions: Array.isArray(classTypeOptions) ? classTypeOptions.map(scalarTextOrEmpty) : CLASS_TYPE_OPTIONS,
    homeSloganTagOptions: normalizeBilingualOptionList(homeSloganTagOptions),
  }
}

export function normalizeRegionOptions(list: unknown): BilingualOption[] {
  return normalizeBilingualOptionList(list, DEFAULT_REGION_OPTIONS)
}

/** What a record stores for a region. */
export const regionName = ({ zh, key }: BilingualOption) => zh || key

/** Without a list, the regions that the app has loaded; in place of an empty one, those that it comes with. */
const regionsOf = (list: readonly BilingualOption[] = currentRegionOptions.value) =>
  list.length > 0 ? list : DEFAULT_REGION_OPTIONS

export function listRegionOptionLabels(list?: readonly BilingualOption[]): string[] {
  return regionsOf(list).map(regionName)
}

export interface RegionNames {
  /** As records store it. */
  regionKey: string
  /** In the person's language. */
  regionDisplay: string
}

/** The region that a text means, be it part of the name, longer or English; a text that means none stays. */
export function resolveRegionNames(text: string, locale: AppLocale, list?: readonly BilingualOption[]): RegionNames {
  const options = regionsOf(list)
  const isMeant = ({ key, zh, en }: BilingualOption) =>
    en === text || (zh ? text.includes(zh) || zh.includes(text) : key === text)
  const option = text ? (options.find(({ zh }) => zh === text) ?? options.find(isMeant)) : undefined
  if (!option) return { regionKey: text, regionDisplay: text }
  const regionKey = regionName(option)
  return { regionKey, regionDisplay: bilingualOptionDisplayLabel(option, locale) || regionKey }
}

export function resolveCanonicalRegion(text: string, list?: readonly BilingualOption[]): string {
  return resolveRegionNames(text, 'zh-Hans', list).regionKey
}

export function findRegionPickerIndex(text: string, list?: readonly BilingualOption[]): number {
  return Math.max(0, listRegionOptionLabels(list).indexOf(resolveCanonicalRegion(text, list)))
}

export function formatRegionDisplay(text: string, locale: AppLocale, list?: readonly BilingualOption[]): string {
  return resolveRegionNames(text, locale, list).regionDisplay
}

/** The regions of this run. Like the language, they are what functions go by that get no others. */
const currentRegionOptions = shallowRef(DEFAULT_REGION_OPTIONS)

export function getCachedInstitutionRegionOptions(): readonly BilingualOption[] {
  return currentRegionOptions.value
}

/** For whoever loads the options of the app. */
export function setInstitutionRegionOptions(list: unknown): void {
  currentRegionOptions.value = normalizeRegionOptions(list)
}
