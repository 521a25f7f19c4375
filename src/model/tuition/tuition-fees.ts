import type { AppLocale } from '@/locale/lookup'
import {
  formatAmountText,
  formatPriceWithCurrency,
  isPlainAmount,
  parsePriceAmount,
  stripCurrencyPrefix,
  type TuitionCurrency,
} from './price'
import { legacyWeekLabel, localizeTuitionPeriodLabel } from './tuition-periods'
import { firstPricedWeek, parseTuitionLabelText, weekPricesOf, type TuitionTable } from './tuition-table'

/** Fees and prices of two currencies are added and compared at this fixed rate, which no exchange moves. */
export const USD_TO_RM_RATE = 4.7

/** The fields of an institution that its fees are read from. */
export interface FeeFields {
  tuitionCurrency?: TuitionCurrency
  /** Without one, that of the tuition. */
  extraFeesCurrency?: TuitionCurrency
  /** Fees are texts such as "RM 100"; "0" and "" are no fee. */
  registrationFee?: string
  bookFee?: string
  internationalFee?: string
  /** Prices are shown with the fees added, unless this is false. */
  tuitionIncludeExtraFees?: boolean
}

/** A short tuition text in two parts: "1wk" and "RM 800". */
export interface TuitionHeadline {
  tuitionLabel: string
  tuitionAmount: string
}

type FeeSource = FeeFields | boolean | null | undefined

export function tuitionIncludesExtraFees(source: FeeSource): boolean {
  return typeof source === 'boolean' ? source : source?.tuitionIncludeExtraFees !== false
}

export function resolveExtraFeesCurrency(institution: FeeFields | null | undefined): TuitionCurrency {
  return institution?.extraFeesCurrency ?? institution?.tuitionCurrency ?? 'RM'
}

export function feeAmountTextOrZero(fee: string): string {
  return parsePriceAmount(fee) > 0 ? stripCurrencyPrefix(fee) : '0'
}

export function formatFeeWithCurrency(fee: string, currency: TuitionCurrency): string {
  return parsePriceAmount(fee) > 0 ? formatPriceWithCurrency(fee, currency) : ''
}

function sumExtraFees(institution: FeeFields, currency: TuitionCurrency): number {
  const { registrationFee = '', bookFee = '', internationalFee = '' } = institution
  const fees = parsePriceAmount(registrationFee) + parsePriceAmount(bookFee) + parsePriceAmount(internationalFee)
  if (resolveExtraFeesCurrency(institution) === currency) return fees
  return currency === 'RM' ? fees * USD_TO_RM_RATE : fees / USD_TO_RM_RATE
}

/** False when a fee that is charged is no plain amount, such as "1 200 Books". */
export function areFeesPlain(institution: FeeFields | null | undefined): boolean {
  if (!institution || !tuitionIncludesExtraFees(institution)) return true
  const { registrationFee, bookFee, internationalFee } = institution
  return [registrationFee, bookFee, internationalFee].every(fee => !fee || isPlainAmount(fee))
}

/** The fees that every price of a school includes, "RM 240"; "" where there are none. */
export function extraFeesText(institution: FeeFields | null | undefined): string {
  if (!institution || !tuitionIncludesExtraFees(institution)) return ''
  const { tuitionCurrency: currency = 'RM' } = institution
  const sum = sumExtraFees(institution, currency)
  return sum > 0 ? `${currency} ${formatAmountText(sum)}` : ''
}

/** A tuition price as families see it: with the fees added where the institution includes them. */
export function formatTuitionWithExtraFees(price: string, source: FeeSource, currency?: TuitionCurrency): string {
  const amount = stripCurrencyPrefix(price)
  if (!amount || amount === '-') return price

  const institution = typeof source === 'object' && source ? source : {}
  const shown = currency ?? institution.tuitionCurrency ?? 'RM'
  // A price in words ("面议") has nothing to add fees to.
  if (!tuitionIncludesExtraFees(source) || !/\d/.test(amount)) return formatPriceWithCurrency(amount, shown)
  return `${shown} ${formatAmountText(parsePriceAmount(amount) + sumExtraFees(institution, shown))}`
}

/** The tuition line that an institution is stored with: "一周 RM 800". */
export function formatFirstWeekTuition(
  table: TuitionTable | undefined,
  fallback: string,
  currency: TuitionCurrency,
): string {
  const slots = weekPricesOf(table)
  const label = firstPricedWeek(slots)
  if (label) return `${label} ${formatPriceWithCurrency(slots[label], currency)}`
  return formatPriceWithCurrency(fallback, currency) || fallback
}

function localizeHeadline({ tuitionLabel, tuitionAmount }: TuitionHeadline, locale: AppLocale): TuitionHeadline {
  return { tuitionLabel: localizeTuitionPeriodLabel(tuitionLabel, locale), tuitionAmount }
}

/** The tuition of a card: the first priced week, else what an older tuition text says. */
export function resolveTuitionHeadline(
  table: TuitionTable | undefined,
  fallback: string,
  currency: TuitionCurrency,
  locale: AppLocale,
): TuitionHeadline {
  const slots = weekPricesOf(table)
  const week = firstPricedWeek(slots)
  const parsed = parseTuitionLabelText(fallback)
  if (!week && parsed.tuitionLabel) return localizeHeadline(parsed, locale)
  const amount = formatPriceWithCurrency(week ? slots[week] : fallback, currency)
  return localizeHeadline({ tuitionLabel: week ?? '', tuitionAmount: amount }, locale)
}

/** A stored headline in the person's language; some older ones hold label and amount in one text. */
export function localizeTuitionLabelAmount(label: string, amount: string, locale: AppLocale): TuitionHeadline {
  const stored = { tuitionLabel: label.trim(), tuitionAmount: amount.trim() }
  if (legacyWeekLabel(stored.tuitionLabel)) return localizeHeadline(stored, locale)
  const parsed = parseTuitionLabelText(`${stored.tuitionLabel} ${stored.tuitionAmount}`)
  return parsed.tuitionLabel ? localizeHeadline(parsed, locale) : stored
}
