/** Texts that a record holds in Chinese and English. */
import { toRecord, toText } from '@/base/fields'

export function isEnglishLocale(locale: unknown): boolean {
  return /^en/i.test(toText(locale))
}

/** The text in the language of the locale, else in the other one. */
export function pickByLocale(chinese: string, english: string, locale: unknown): string {
  return isEnglishLocale(locale) ? english || chinese : chinese || english
}

/**
 * "开放日 Open day" and "泳池Pool" are typed into one field: who reads English is spared the Chinese. Chinese readers have the
 * whole text, since the Latin part may be a name.
 */
export function withoutChineseInEnglish(text: string, locale: unknown): string {
  const [, english] = /^[^A-Za-z]*\p{Script=Han}\s*([A-Za-z]{3}\P{Script=Han}*)$/u.exec(text) ?? []
  return pickByLocale(text, english ?? '', locale)
}

/** `slogan` and `sloganEn`, `name` and `nameEn`, ... */
export function pickBilingualField(record: unknown, key: string, locale: unknown = 'zh-Hans'): string {
  const fields = toRecord(record)
  return pickByLocale(toText(fields[key]), toText(fields[`${key}En`]), locale)
}
