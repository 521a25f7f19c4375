import type { AppLocale } from '@/locale/lookup'
import { PRICE_UNITS, readPrice, type Money, type TypedPrice } from '../money'

/** "3周" is "3 weeks", "24 块" is "24 pcs". */
function translateUnit(typed: string, count: string, unit: string): string {
  const english = PRICE_UNITS[unit]
  if (!english) return typed
  if (!count) return english
  const hasPlural = Number(count) > 1 && !['pcs', 'kg', 'g'].includes(english)
  return `${count} ${english}${hasPlural ? (english === 'box' ? 'es' : 's') : ''}`
}

/**
 * The price as families see it, its currency before the sum. "RM 600/床位/月" is "RM 600/bed/month", "RM 98/人起" is "from RM
 * 98/person"; other words leave a text as it is.
 */
export function localizePriceText(typed: string, locale: AppLocale): string {
  const found: Partial<TypedPrice> = readPrice(typed) ?? {}
  const { lead = '', sumText = '', rest = typed.trim(), perUnit = rest } = found
  const text = lead + sumText + rest
  // "RM 100/人，2人起" says how many have to come.
  const endsInNote = sumText && perUnit.endsWith('起') && /([^/\d] |[,，])./.test(perUnit.slice(0, -1))
  if (locale !== 'en' || endsInNote) return text
  const [, price = '', from] = /^(.*?) ?(起?)$/.exec(lead + sumText + perUnit) ?? []
  const english = price
    .replace('/两', '/2')
    // "/月/周2节", typed as "/月 每周2节"
    .replace(/(\p{Script=Han})(?=\/\p{Script=Han}+\d)/gu, sumText ? '$1, ' : '$1')
    .replace(/(\d{0,3}) ?(\p{Script=Han}+)/gu, translateUnit)
    .replace(/([a-z])(?=\d|RM|USD)/g, '$1 ')
    .replace(/([(（，,] ?)\//g, '$1per ')
  if (/\p{Script=Han}/u.test(english)) return text
  return from ? `from ${english}` : english
}

/** By which services are compared: "RM 6,500/月" in two parts. There is no sum where other words stand beside the amount. */
export function readComparablePrice(text: string): { sum: Money | null; unit: string } {
  const { lead, sum, perUnit } = readPrice(text) ?? { lead: '', sum: null, perUnit: '' }
  return { sum: lead || /[起(（]/.test(perUnit) ? null : sum, unit: perUnit.replaceAll(' ', '') }
}
