/** Names of countries and nationalities, and the options of the pickers that ask for them. */
import { toText } from '@/base/fields'
import type { AppLocale } from '@/locale/lookup'
import { COUNTRY_TABLE, type CountryEntry } from './country-table'
import { joinSearchKeywords, type PickerOption } from './picker-options'

export { COUNTRY_TABLE, type CountryEntry }

/** Where most people come from: pickers list these first. */
export const COMMON_COUNTRY_CODES: readonly string[] = (
  'CHN HKG TWN KOR JPN SAU ARE QAT KWT JOR EGY IRN BHR OMN IRQ YEM SYR LBN MNG IDN VNM ' +
  'THA MMR KHM LAO BGD IND PAK LKA NPL RUS KAZ UZB KGZ TUR NGA KEN GHA ETH TZA MAR DZA'
).split(' ')

export const COMMON_COUNTRY_LABELS: Readonly<Record<string, string>> = {
  HKG: 'HKG · HONG KONG 中国香港',
  TWN: 'TWN · TAIWAN 中国台湾',
  IDN: 'IDN · INDONESIA 印度尼西亚',
}

/** By code and by either name; where two rows share a name, the first one has it. */
const entries = new Map<string, CountryEntry>()
for (const entry of COUNTRY_TABLE) {
  for (const name of [entry.code, entry.nameZh, entry.nameEn]) if (!entries.has(name)) entries.set(name, entry)
}
for (const [name, code] of [
  ['中国香港', 'HKG'],
  ['中国台湾', 'TWN'],
  ['台湾', 'TWN'],
  ['印度尼西亚', 'IDN'],
] as const) {
  entries.set(name, entries.get(code)!)
}

/** The row of a code or a name. */
export function findCountryEntry(value: unknown): CountryEntry | null {
  return entries.get(toText(value).toUpperCase()) ?? null
}

export function resolveNationalityNames(value: unknown): { zh: string; en: string } {
  const entry = findCountryEntry(value)
  return entry ? { zh: entry.nameZh, en: entry.nameEn } : { zh: toText(value), en: '' }
}

/** "Malaysia"; "" for what isn't a country. */
export function countryShortNameEn(value: unknown): string {
  return findCountryEntry(value)?.shortNameEn ?? ''
}

export function countryDisplayName(value: string, locale: AppLocale): string {
  const entry = findCountryEntry(value)
  if (locale !== 'en') return entry?.nameZh ?? value.trim()
  const name = entry?.shortNameEn ?? value.trim()
  return /^(united\s*kingdom|u\.?k\.?)$/i.test(name) ? 'UK' : name
}

/** "MYS · MALAYSIA 马来西亚" */
export function countryOptionLabel(entry: CountryEntry | null | undefined): string {
  return entry ? `${entry.code} · ${entry.nameEn} ${entry.nameZh}` : ''
}

export function buildCountryPickerOptions(): PickerOption[] {
  return COUNTRY_TABLE.map(entry => ({
    value: entry.code,
    label: countryOptionLabel(entry),
    keywords: joinSearchKeywords([entry.code, entry.nameEn, entry.nameZh]),
  }))
}
