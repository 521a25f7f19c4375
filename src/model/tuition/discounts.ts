import { englishDateOf, malaysiaDateKey, readDateParts, toDateKey } from '@/base/dates'
import { toFlag, toNumber, toRecord, toText } from '@/base/fields'
import { clamp, roundHalfUp } from '@/base/numbers'
import type { AppLocale } from '@/locale/lookup'
import { toMoney, writeMoney, type Currency, type Money } from '../money'
import { parsePriceAmount } from './price'
import type { TuitionPeriodRow } from './tuition-table'

/** A discount on the tuition of one class, or of the whole institution. */
export interface TuitionDiscount {
  enabled: boolean
  /** A rate on every price, or final prices of single periods. */
  mode: 'zhe' | 'final'
  /** The rate as Chinese shops write it: 8 asks 80 % of the price. From 1 to 9.9. */
  zhe: number
  /** Final price by period key ("4周"). */
  finalByPeriod: Record<string, number>
  /** Season tag, such as the summer camp. */
  tagId: string
  /** Offer tag, such as the early bird. */
  offerTagId: string
  /** Whether the dates below limit the discount. */
  dateEnabled: boolean
  /** First and last day ("2026-07-01"), either may be "". */
  startDate: string
  endDate: string
}

/** The discount in force, and whose it is. */
interface ActiveTuitionDiscount extends TuitionDiscount {
  source: 'class' | 'global'
}

/** What a discount does to a tuition row; `price` is then the lower price. */
export interface RowDiscount {
  discounted: boolean
  priceOriginal: string
  discountBadge: string
  discountSource?: string
}

/** The fields of an institution that its discounts are read from. */
export interface DiscountFields {
  tuitionDiscountGlobal?: TuitionDiscount
  enrollmentConfig?: { readonly classes: Readonly<Record<string, { readonly discount: TuitionDiscount }>> }
}

export function createDefaultTuitionDiscount(): TuitionDiscount {
  return normalizeTuitionDiscount({})
}

export function normalizeTuitionDiscount(raw: unknown): TuitionDiscount {
  const stored = toRecord(raw)
  const endDate = toDateKey(stored.endDate)
  const start = toDateKey(stored.startDate)
  const startDate = endDate && start > endDate ? '' : start
  return {
    enabled: toFlag(stored.enabled) ?? false,
    mode: toText(stored.mode) === 'final' ? 'final' : 'zhe',
    zhe: clamp(roundHalfUp(toNumber(stored.zhe) ?? 8, 1), 1, 9.9),
    finalByPeriod: Object.fromEntries(
      Object.entries(toRecord(stored.finalByPeriod))
        .map(([key, price]): [string, number] => [key.trim(), toNumber(price) ?? parsePriceAmount(toText(price))])
        .filter(([key, price]) => key && price > 0),
    ),
    tagId: toText(stored.tagId) || 'summer-camp',
    offerTagId: toText(stored.offerTagId) || 'early-bird',
    dateEnabled: toFlag(stored.dateEnabled) ?? Boolean(startDate || endDate),
    startDate,
    endDate,
  }
}

/** True when today lies inside the discount's dates, both ends included, or no dates limit it. */
export function isDiscountDateActive(
  { dateEnabled, startDate, endDate }: Pick<TuitionDiscount, 'dateEnabled' | 'startDate' | 'endDate'>,
  now: Date | number = new Date(),
): boolean {
  const today = malaysiaDateKey(now)
  return !dateEnabled || !today || (startDate <= today && (!endDate || today <= endDate))
}

/**
 * The discount on a class's tuition. A class with an enabled discount of its own never gets the institution-wide one,
 * also before and after its dates.
 */
export function resolveActiveTuitionDiscount(
  institution: DiscountFields | null | undefined,
  classKey: string,
  now: Date | number = new Date(),
): ActiveTuitionDiscount | null {
  const own = institution?.enrollmentConfig?.classes[classKey]?.discount
  const discount = own?.enabled ? own : institution?.tuitionDiscountGlobal
  if (!discount?.enabled || !isDiscountDateActive(discount, now)) return null
  return { ...discount, source: discount === own ? 'class' : 'global' }
}

/** What stands beside a final price. */
export const SALE_BADGE: Readonly<Record<AppLocale, string>> = { 'zh-Hans': '特价', en: 'SALE' }

/** Tuition rows with the discount in force on their prices; a final price counts only where it is lower. */
export function applyDiscountToPeriodRows<R extends TuitionPeriodRow>(
  rows: readonly R[],
  discount: ActiveTuitionDiscount | null,
  currency: Currency,
  locale: AppLocale,
): (R & RowDiscount)[] {
  const badge = discount?.mode === 'zhe' ? formatZheBadge(discount.zhe, locale) : SALE_BADGE[locale]
  const lowered = ({ storageKey }: R, full: Money) =>
    discount?.mode === 'zhe'
      ? { currency, cents: atRate(full.cents, discount.zhe) }
      : toMoney(discount?.finalByPeriod[storageKey] ?? 0, currency)

  return rows.map(row => {
    const full = discount && row.isPlain ? row.money : null
    const money = full && lowered(row, full)
    // `Object.assign` adds fields many times faster than a spread does, and lists hold thousands of rows.
    if (!money?.cents || money.cents >= full!.cents) {
      return Object.assign({}, row, { discounted: false, priceOriginal: '', discountBadge: '' })
    }
    return Object.assign({}, row, {
      money,
      price: writeMoney(money),
      priceOriginal: writeMoney({ currency, cents: full!.cents }),
      discounted: true,
      discountBadge: badge,
      discountSource: discount?.source,
    })
  })
}

/** "8.5折", in English "15% OFF"; "" for a rate that takes nothing off. */
export function formatZheBadge(zhe: number, locale: AppLocale): string {
  const rate = roundHalfUp(zhe, 1)
  if (!(rate > 0 && rate < 10)) return ''
  return zheText(rate, locale)
}

export function zheText(rate: number, locale: AppLocale): string {
  return locale === 'en' ? `${Math.round(10 * (10 - rate))}% OFF` : `${rate}折`
}

const atRate = (cents: number, zhe: number) => roundHalfUp((cents * zhe) / 10)

/** What a rate makes of one price; "" for a price in words. */
export function discountedPriceText(price: Money | null, zhe: number): string {
  return price?.cents && zhe > 0 ? writeMoney({ ...price, cents: atRate(price.cents, roundHalfUp(zhe, 1)) }) : ''
}

/** The dates of a discount: "2026.07.01 – 2026.08.31", "Until 31 Aug 2026", short "7.1 – 8.31". */
export function formatDiscountDateRange(
  discount: Pick<TuitionDiscount, 'dateEnabled' | 'startDate' | 'endDate'> | null | undefined,
  locale: AppLocale,
  short = false,
): string {
  if (!discount?.dateEnabled) return ''
  const english = locale === 'en'
  const write = (key: string) => {
    const parts = readDateParts(key)
    if (!parts) return ''
    if (short) return [parts.month, parts.day].join(english ? '/' : '.')
    return english ? englishDateOf(parts) : key.replaceAll('-', '.')
  }
  const start = write(discount.startDate)
  const end = write(discount.endDate)
  if (start && end) return `${start} – ${end}`
  if (!start && !end) return ''
  if (!english) return end ? `至 ${end}` : `${start} 起`
  const [until, from] = short ? ['to', 'from'] : ['Until', 'From']
  return end ? `${until} ${end}` : `${from} ${start}`
}
