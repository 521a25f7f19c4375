import { malaysiaDateKey, toDateKey } from '@/base/dates'
import { toFlag, toList, toNumber, toRecord, toText } from '@/base/fields'
import { clamp, roundHalfUp } from '@/base/numbers'
import type { AppLocale } from '@/locale/lookup'
import { formatAmountText, formatPriceWithCurrency, isPlainAmount, parsePriceAmount, roundToCents } from './price'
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
  tuitionDiscountGlobal?: unknown
  enrollmentConfig?: unknown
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
        .map(([key, price]): [string, number] => [key.trim(), parsePriceAmount(price)])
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
  discount: Partial<TuitionDiscount> | null | undefined,
  now: Date | number = new Date(),
): boolean {
  const today = malaysiaDateKey(now)
  if (toFlag(discount?.dateEnabled) !== true || !today) return true
  const end = toDateKey(discount?.endDate)
  return toDateKey(discount?.startDate) <= today && (!end || today <= end)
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
  const classes = toRecord(toRecord(institution?.enrollmentConfig).classes)
  const ownDiscount = normalizeTuitionDiscount(toRecord(classes[toText(classKey)]).discount)
  const discount: ActiveTuitionDiscount = ownDiscount.enabled
    ? { ...ownDiscount, source: 'class' }
    : { ...normalizeTuitionDiscount(institution?.tuitionDiscountGlobal), source: 'global' }
  return discount.enabled && isDiscountDateActive(discount, now) ? discount : null
}

/** Tuition rows with the discount on their prices; a final price counts only where it is lower. */
export function applyDiscountToPeriodRows<R extends TuitionPeriodRow>(
  rows: readonly R[] | null | undefined,
  discount: Partial<ActiveTuitionDiscount> | null | undefined,
  currency: unknown = 'RM',
  locale: AppLocale = 'zh-Hans',
  now: Date | number = new Date(),
): (R & RowDiscount)[] {
  const terms = normalizeTuitionDiscount(discount)
  const { mode, zhe, finalByPeriod } = terms
  const active = terms.enabled && isDiscountDateActive(terms, now)
  const badge = mode === 'zhe' ? formatZheBadge(zhe, locale) : locale === 'en' ? 'SALE' : '特价'

  return toList(rows).map(row => {
    const full = active && isPlainAmount(row.price) ? parsePriceAmount(row.price) : 0
    const price = mode === 'zhe' ? roundToCents((full * zhe) / 10) : finalByPeriod[toText(row.storageKey) || row.label]
    // `Object.assign` adds fields many times faster than a spread does, and lists hold thousands of rows.
    if (!price || price >= full) {
      return Object.assign({}, row, { discounted: false, priceOriginal: '', discountBadge: '' })
    }
    return Object.assign({}, row, {
      price: formatPriceWithCurrency(formatAmountText(price), currency),
      priceOriginal: formatPriceWithCurrency(formatAmountText(full), currency),
      discounted: true,
      discountBadge: badge,
      discountSource: discount?.source ?? '',
    })
  })
}

/** "8.5折", in English "15% OFF"; "" for a rate that takes nothing off. */
export function formatZheBadge(zhe: unknown, locale: AppLocale = 'zh-Hans'): string {
  const rate = roundHalfUp(toNumber(zhe) ?? 0, 1)
  if (rate <= 0 || rate >= 10) return ''
  return locale === 'en' ? `${Math.round(10 * (10 - rate))}% OFF` : `${rate}折`
}

/** What a rate makes of one price. */
export function discountedPriceText(price: unknown, zhe: unknown, currency: unknown = 'RM'): string {
  const full = parsePriceAmount(price)
  const rate = toNumber(zhe)
  if (full <= 0 || rate === null) return ''
  return formatPriceWithCurrency(formatAmountText((full * roundHalfUp(rate, 1)) / 10), currency)
}

/** The dates of a discount: "2026.07.01 – 2026.08.31", "Until 31/8/2026", short "7.1 – 8.31". */
export function formatDiscountDateRange(
  discount: Partial<TuitionDiscount> | null | undefined,
  locale: AppLocale = 'zh-Hans',
  short = false,
): string {
  if (toFlag(discount?.dateEnabled) !== true) return ''
  const english = locale === 'en'
  const write = (value: unknown) => {
    const key = toDateKey(value)
    if (!key) return ''
    const [year, month, day] = key.split('-').map(Number)
    if (short) return english ? `${month}/${day}` : `${month}.${day}`
    return english ? `${day}/${month}/${year}` : key.replaceAll('-', '.')
  }
  const start = write(discount?.startDate)
  const end = write(discount?.endDate)
  if (start && end) return `${start} – ${end}`
  if (!start && !end) return ''
  if (!english) return end ? `至 ${end}` : `${start} 起`
  const [until, from] = short ? ['to', 'from'] : ['Until', 'From']
  return end ? `${until} ${end}` : `${from} ${start}`
}
