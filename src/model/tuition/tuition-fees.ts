import type { AppLocale } from '@/locale/lookup'
import { convertTo, sumOf, writeMoney, type Currency, type Money } from '../money'
import { formatPriceWithCurrency, isPlainAmount, readTuitionPrice, stripCurrencyPrefix } from './price'
import { legacyWeekLabel, localizeTuitionPeriodLabel } from './tuition-periods'
import {
  firstPricedWeek,
  parseTuitionLabelText,
  weekPricesOf,
  type TuitionPeriodRow,
  type TuitionTable,
} from './tuition-table'

/** The fields of an institution that its fees are read from. */
export interface FeeFields {
  tuitionCurrency?: Currency
  /** Without one, that of the tuition. */
  extraFeesCurrency?: Currency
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

export function tuitionIncludesExtraFees(institution: FeeFields | null | undefined): boolean {
  return institution?.tuitionIncludeExtraFees !== false
}

export function resolveExtraFeesCurrency(institution: FeeFields | null | undefined): Currency {
  return institution?.extraFeesCurrency ?? institution?.tuitionCurrency ?? 'RM'
}

/** One that can't be read, such as "100-200", stays until the school has corrected it. */
function isFee(fee: string): boolean {
  const money = readTuitionPrice(fee, 'RM')
  return money ? money.cents > 0 : /^[1-9]/.test(stripCurrencyPrefix(fee))
}

export function feeAmountTextOrZero(fee: string): string {
  return isFee(fee) ? stripCurrencyPrefix(fee) : '0'
}

export function formatFeeWithCurrency(fee: string, currency: Currency): string {
  return isFee(fee) ? formatPriceWithCurrency(fee, currency) : ''
}

function sumExtraFees(institution: FeeFields, currency: Currency): Money {
  const { registrationFee = '', bookFee = '', internationalFee = '' } = institution
  const written = resolveExtraFeesCurrency(institution)
  const fees = [registrationFee, bookFee, internationalFee].map(fee => readTuitionPrice(fee, written))
  return convertTo(currency, sumOf(written, fees))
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
  const fees = sumExtraFees(institution, institution.tuitionCurrency ?? 'RM')
  return fees.cents > 0 ? writeMoney(fees) : ''
}

type Price = Pick<TuitionPeriodRow, 'price' | 'money'>

/** What a family pays for a period: with the fees added where the institution includes them. Null for a price in words. */
export function addExtraFees({ money }: Pick<Price, 'money'>, institution: FeeFields | null | undefined): Money | null {
  if (!money || !institution || !tuitionIncludesExtraFees(institution)) return money
  return sumOf(money.currency, [money, sumExtraFees(institution, money.currency)])
}

/** The same as families see it. One that has nothing to add stays as the school has written it. */
export function formatTuitionWithExtraFees(price: Price, institution: FeeFields | null | undefined): string {
  const sum = tuitionIncludesExtraFees(institution) ? addExtraFees(price, institution) : null
  return sum ? writeMoney(sum) : price.price
}

/** The tuition line that an institution is stored with: "一周 RM 800". */
export function formatFirstWeekTuition(table: TuitionTable | undefined, fallback: string, currency: Currency): string {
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
  currency: Currency,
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
