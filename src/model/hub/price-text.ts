import type { AppLocale } from '@/locale/lookup'
import { readMoney, toHalfWidth, type Money } from '../money'
import { isPlainAmount } from '../tuition/price'

/** What staff write behind an amount. */
const PRICE_UNITS: Readonly<Record<string, string>> = {
  床位: 'bed',
  小时: 'hour',
  两周: '2 weeks',
  周: 'week',
  月: 'month',
  年: 'year',
  期: 'term',
  节: 'lesson',
  人: 'person',
  次: 'visit',
  趟: 'trip',
  台: 'unit',
  箱: 'box',
  公斤: 'kg',
  个: 'pcs',
  块: 'pcs',
}

/** "RM 600/床位/月" is "RM 600/bed/month", "RM 98/人起" is "from RM 98/person". Other words leave a text as it is. */
export function localizePriceText(typed: string, locale: AppLocale): string {
  const text = readMoney(typed) ? toHalfWidth(typed) : typed
  if (locale !== 'en') return text
  const [, price = '', from] = /^(.*?)(起?)$/.exec(text.trim()) ?? []
  const english = price.replace(/\p{Script=Han}+/gu, unit => PRICE_UNITS[unit] ?? unit)
  if (/\p{Script=Han}/u.test(english)) return text
  return from ? `from ${english}` : english
}

/** By which services are compared: "RM 6,500/月" in two parts. There is no sum where other words stand beside the amount. */
export function readComparablePrice(text: string): { sum: Money | null; unit: string } {
  const [, amount = '', unit = ''] = /^(.*?)\s*(\/.*)?$/.exec(text.trim()) ?? []
  return { sum: isPlainAmount(amount) && !unit.endsWith('起') ? readMoney(amount) : null, unit }
}
