/** The section and kind of a kept school or service: for labels, filters, and what may be compared with what. */
import { firstText, toText } from '@/base/fields'
import { getAppLocale, t, type MessageKey } from '@/locale/lookup'
import { HUB_SUB_META, HUB_SUB_MODULES, type HubModule } from '@/model/hub/hub-tables'
import {
  formatRegionDisplay,
  getCachedInstitutionRegionOptions,
  resolveBilingualOptionLabel,
} from '@/model/institution/options'
import { getHubAppOptions } from '../hub/hub-options'

/** A favourite, an entry of the history or of a comparison. */
interface CategorizedRecord {
  type?: string
  module?: string
  sub?: string
  sub_category?: string
}

type SubtitleField = 'subtitle' | 'region' | 'homeSloganEn'

type Kept = CategorizedRecord | null | undefined

export type RecordCategory = 'all' | HubModule

export const CART_CATEGORIES: readonly { key: RecordCategory; labelKey: MessageKey }[] = [
  { key: 'all', labelKey: 'cart.categoryAll' },
  { key: 'english', labelKey: 'cart.categoryEnglish' },
  { key: 'stay', labelKey: 'cart.categoryStay' },
  { key: 'sport', labelKey: 'cart.categorySport' },
  { key: 'travel', labelKey: 'cart.categoryTravel' },
  { key: 'life', labelKey: 'cart.categoryLife' },
]

const HUB_SUB_I18N_KEYS = new Map<string, MessageKey>([
  ['institution', 'cart.institutionSub'],
  ['english-inst', 'home.hubEnglishInst'],
  ...Object.values(HUB_SUB_META).map(({ key, name }) => [key, name] as const),
])

export function resolveRecordModuleSub(record: Kept): { module: string; sub: string } {
  if (record?.type === 'institution') return { module: 'english', sub: 'institution' }
  const sub = firstText(record, 'sub', 'sub_category')
  return { module: toText(record?.module) || (HUB_SUB_MODULES[sub]?.module ?? ''), sub }
}

/** "sport:swim"; "" when either is unknown. */
function recordModuleSubKey(record: Kept): string {
  const { module, sub } = resolveRecordModuleSub(record)
  return module && sub && `${module}:${sub}`
}

/** "运动"; "" for a section that this version doesn't know. */
export function categoryLabel(category: string): string {
  const found = CART_CATEGORIES.find(({ key }) => key === category)
  return found ? t(found.labelKey) : ''
}

/** "体适能". A kind that this version doesn't know shows its key. */
export function recordSubLabel(record: Kept): string {
  const { sub } = resolveRecordModuleSub(record)
  const key = HUB_SUB_I18N_KEYS.get(sub)
  return key ? t(key) : sub || t('cart.sameSubCategory')
}

/** "运动 · 体适能" */
export function recordCategoryLabel(record: Kept): string {
  const { module } = resolveRecordModuleSub(record)
  return [categoryLabel(module) || module, recordSubLabel(record)].filter(Boolean).join(' · ')
}

/** The kept title is the Chinese one. */
export function recordDisplayTitle({ title, name }: { title: string; name: string }): string {
  return (getAppLocale() === 'en' && name) || title
}

/** What stands under the title. The kept words are Chinese: in English a school has its slogan, a service its place. */
export function recordDisplaySubtitle(record: CategorizedRecord & Partial<Record<SubtitleField, string>>): string {
  const { subtitle = '', region, homeSloganEn } = record
  if (getAppLocale() !== 'en') return subtitle
  if (record.type === 'institution') return homeSloganEn || (region && formatRegionDisplay(region, 'en')) || subtitle
  const { regionOptions } = getHubAppOptions(resolveRecordModuleSub(record).module)
  const regions = [...regionOptions, ...getCachedInstitutionRegionOptions()]
  return resolveBilingualOptionLabel(region || subtitle, regions, 'en')
}

/** The tag on a row. */
export function contentRecordTypeLabel(record: Kept): string {
  if (!record) return ''
  if (record.type === 'institution' || toText(record.sub)) return recordSubLabel(record)
  return record.type === 'hub' ? t('common.content') : t('cart.institutionSub')
}

export function filterRecordsByCategory<T extends CategorizedRecord>(list: readonly T[], category = 'all'): T[] {
  return list.filter(record => !category || category === 'all' || resolveRecordModuleSub(record).module === category)
}

/** The first of the list decides which kind may join it. */
export function isCompareCompatible([first]: readonly CategorizedRecord[], record: Kept): boolean {
  if (!record) return false
  const key = recordModuleSubKey(record)
  return !first || (key !== '' && key === recordModuleSubKey(first))
}
