/** Texts that a record holds in Chinese and English. */
import { toRecord, toText } from '@/base/fields'

export function isEnglishLocale(locale: unknown): boolean {
  return /^en/i.test(toText(locale))
}

/** The text in the language of the locale, else in the other one. */
export function pickByLocale(chinese: string, english: string, locale: unknown): string {
  return isEnglishLocale(locale) ? english || chinese : chinese || english
}

/** "开放日 Open day", typed into one field, in the language of the locale; any other text as it is. */
export function pickFromBoth(text: string, locale: unknown): string {
  const [, chinese, english] = /^([^A-Za-z]*\p{Script=Han}[^A-Za-z]*)\s([A-Za-z]\P{Script=Han}*)$/u.exec(text) ?? []
  return chinese && english ? pickByLocale(chinese.trim(), english, locale) : text
}

/** `slogan` and `sloganEn`, `name` and `nameEn`, ... */
export function pickBilingualField(record: unknown, key: string, locale: unknown = 'zh-Hans'): string {
  const fields = toRecord(record)
  return pickByLocale(toText(fields[key]), toText(fields[`${key}En`]), locale)
}
