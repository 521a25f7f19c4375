/** Reads what a school's record says of tuition, fees and discounts. Older forms of these fields are settled here. */
import { firstPresent, firstText, isRecord, readGivenFields, toText, type LooseRecord } from '@/base/fields'
import type { Currency } from '../money'
import { normalizeDiscountTagLibrary, normalizeOfferTagLibrary, type DiscountTag } from './discount-tags'
import { normalizeTuitionDiscount, type TuitionDiscount } from './discounts'
import { normalizeTuitionCurrency } from './price'
import type { FeeFields } from './tuition-fees'
import { LEGACY_WEEK_PERIOD_LABELS, normalizeTuitionDisplayMode } from './tuition-periods'
import {
  amountsByKind,
  weekPricesOf,
  type TuitionFields,
  type TuitionTable,
  type WeekPriceTable,
} from './tuition-table'

interface ReadFields extends TuitionFields, FeeFields {
  tuitionDiscountGlobal?: TuitionDiscount
  tuitionDiscountTagLibrary?: DiscountTag[]
  tuitionDiscountOfferTagLibrary?: DiscountTag[]
}

export function readTuitionFields(stored: LooseRecord): ReadFields {
  const fields = readGivenFields<ReadFields>(stored, {
    tuitionTable: readTuitionTable,
    tuitionPriceDisplayMode: normalizeTuitionDisplayMode,
    tuition: toText,
    tuitionPerWeek: toText,
    tuitionCurrency: normalizeTuitionCurrency,
    registrationFee: toText,
    bookFee: toText,
    internationalFee: toText,
    tuitionIncludeExtraFees: value => value !== false,
    tuitionDiscountGlobal: normalizeTuitionDiscount,
    tuitionDiscountTagLibrary: normalizeDiscountTagLibrary,
    tuitionDiscountOfferTagLibrary: normalizeOfferTagLibrary,
  })
  if (stored.tuitionWeekPrices) fields.tuitionTable = withOlderWeeks(fields.tuitionTable, stored.tuitionWeekPrices)
  const currency = feesCurrencyIn(stored)
  return currency ? { ...fields, extraFeesCurrency: normalizeTuitionCurrency(currency) } : fields
}

/** The stated one, else the one that the first fee is written in. */
function feesCurrencyIn(stored: LooseRecord): string | undefined {
  const fee = firstText(stored, 'registrationFee', 'bookFee', 'internationalFee')
  return toText(stored.extraFeesCurrency) || /\b(RM|USD)\b/i.exec(fee)?.[0]
}

/** For a record that nobody has read yet. */
export function readFeesCurrency(stored: LooseRecord): Currency {
  return normalizeTuitionCurrency(feesCurrencyIn(stored) ?? stored.tuitionCurrency)
}

/** Prices of one to four weeks that come from before there was a table count where the table has none. */
function withOlderWeeks(table: TuitionTable = {}, weekPrices: unknown): TuitionTable {
  const priced = weekPricesOf(table)
  const older = normalizeWeekPriceTable(weekPrices)
  const missing = LEGACY_WEEK_PERIOD_LABELS.filter(week => !priced[week] && older[week])
  return { ...table, ...Object.fromEntries(missing.map(week => [week, older[week]])) }
}

/** A table in any of its three forms: a map, JSON text of it, or a list of named prices. */
export function readTuitionTable(stored: unknown): TuitionTable {
  const table = parseTable(stored)
  const entries = Array.isArray(table)
    ? table
        .map(entry => [firstText(entry, 'name', 'label'), priceTextIn(firstPresent(entry, 'price'))])
        .filter(([, price]) => price)
    : isRecord(table)
      ? Object.entries(table).map(([key, price]) => [key.trim(), priceTextIn(price)])
      : []
  return Object.fromEntries(entries) as TuitionTable
}

function parseTable(table: unknown): unknown {
  if (typeof table !== 'string') return table
  try {
    return JSON.parse(table)
  } catch {
    return null
  }
}

function priceTextIn(price: unknown): string {
  return toText(isRecord(price) ? firstPresent(price, 'current', 'original', 'price', 'value', 'amount') : price)
}

/** For a table that nobody has read yet. */
export const splitTuitionTableByKind = (table: unknown) => amountsByKind(readTuitionTable(table))

/** The same for the prices of one to four weeks. Their other names count in a map, but not in a list. */
export function normalizeWeekPriceTable(stored: unknown): WeekPriceTable {
  const table = readTuitionTable(stored)
  const isList = Array.isArray(parseTable(stored))
  return weekPricesOf(
    isList ? Object.fromEntries(LEGACY_WEEK_PERIOD_LABELS.map(week => [week, table[week] ?? ''])) : table,
  )
}
