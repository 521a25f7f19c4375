import type { Currency, Money } from '../money'
import {
  formatPriceMapWithCurrency,
  formatPriceWithCurrency,
  isPlainAmount,
  readTuitionPrice,
  stripCurrencyPrefix,
} from './price'
import {
  formatMixedPeriodKey,
  formatMonthPeriodKey,
  formatWeekPeriodKey,
  LEGACY_WEEK_PERIOD_LABELS,
  legacyWeekLabel,
  parseMixedPeriodKey,
  parseMonthPeriodCount,
  parseWeekPeriodCount,
  tuitionPeriodUnits,
  WEEKS_PER_MONTH,
  type LegacyWeekLabel,
  type TuitionPeriodKind,
} from './tuition-periods'

/** Price text by period key: {"4周": "RM 3600", "1月2周": "RM 5000"}. */
export type TuitionTable = Record<string, string>

/** Amounts of one to four weeks without currency, "" where there is none. */
export type WeekPriceTable = Record<LegacyWeekLabel, string>

/** Amounts without currency by canonical period key. */
interface TuitionAmounts {
  weeks: Record<string, string>
  months: Record<string, string>
  mixed: Record<string, string>
}

/** One priced period as cards, the detail page and the cart show it. */
export interface TuitionPeriodRow {
  label: string
  /** The period's key in the tuition table and in a discount's `finalByPeriod`. */
  storageKey: string
  /** "RM 1200" */
  price: string
  /** The same as a sum; null for a price in words. */
  money: Money | null
  /** False for "RM 800起", which can't be charged as it stands. */
  isPlain: boolean
  /** The lowest price per week of its list. */
  bestValue: boolean
  /** Length in weeks, a month counting as four; in a list of months alone, the number of months. */
  periodUnits: number
  /** Only in lists that mix the kinds. */
  kind?: TuitionPeriodKind
}

export interface TuitionView {
  mode: TuitionPeriodKind
  periodRows: TuitionPeriodRow[]
  hasBestValue: boolean
  currency: Currency
}

/** The fields of an institution that its own tuition is read from. */
export interface TuitionFields {
  tuitionTable?: TuitionTable
  tuitionPriceDisplayMode?: TuitionPeriodKind
  tuitionCurrency?: Currency
  /** A line such as "一周 RM 800", from before there was a table. */
  tuition?: string
  tuitionPerWeek?: string
}

/** Where an entry belongs, under its canonical key; "" for a count out of range, null for a key that is none. */
function filePeriodKey(key: string): [keyof TuitionAmounts, string] | null {
  const mixed = parseMixedPeriodKey(key)
  if (mixed) return ['mixed', formatMixedPeriodKey(mixed.month, mixed.week)]
  const weeks = parseWeekPeriodCount(key) ?? parseWeekPeriodCount(legacyWeekLabel(key) ?? '')
  if (weeks !== null) return ['weeks', formatWeekPeriodKey(weeks)]
  // "一月" may as well be January.
  const months = key === '一月' ? null : parseMonthPeriodCount(key)
  return months === null ? null : ['months', formatMonthPeriodKey(months)]
}

/** The priced entries of a table under canonical keys; the later of two equal periods counts, and 0 is no price. */
export function amountsByKind(table: TuitionTable | null | undefined): TuitionAmounts {
  const split: TuitionAmounts = { weeks: {}, months: {}, mixed: {} }
  for (const [key, price] of Object.entries(table ?? {})) {
    const amount = stripCurrencyPrefix(price)
    const [kind, canonicalKey] = filePeriodKey(key.trim()) ?? []
    if (kind && canonicalKey && Number(amount) !== 0) split[kind][canonicalKey] = amount
  }
  return split
}

/** The table as it is stored: canonical keys, priced periods only, every price with its currency. */
export function composeTuitionTable(amounts: Partial<TuitionAmounts>, currency: Currency): TuitionTable {
  const { weeks, months, mixed } = amountsByKind({ ...amounts.weeks, ...amounts.months, ...amounts.mixed })
  return formatPriceMapWithCurrency({ ...weeks, ...months, ...mixed }, currency)
}

/** The prices of one to four weeks. */
export function weekPricesOf(table?: TuitionTable): WeekPriceTable {
  const slots: WeekPriceTable = { 一周: '', 二周: '', 三周: '', 四周: '' }
  for (const [key, price] of Object.entries(table ?? {})) {
    const label = legacyWeekLabel(key)
    const amount = stripCurrencyPrefix(price)
    if (label && Number(amount) !== 0) slots[label] = amount
  }
  return slots
}

export function firstPricedWeek(slots: WeekPriceTable): LegacyWeekLabel | undefined {
  return LEGACY_WEEK_PERIOD_LABELS.find(label => slots[label])
}

/** "一周价格 RM 800起" as 一周 and "RM 800"; a text without a week label is all amount. */
export function parseTuitionLabelText(value: string): { tuitionLabel: string; tuitionAmount: string } {
  const text = value.trim()
  const [, label, amount] = /^([一二三四]周)(?:价格)?\s+([^]+)$/.exec(text) ?? []
  if (!label || !amount) return { tuitionLabel: '', tuitionAmount: text }
  return { tuitionLabel: label, tuitionAmount: amount.replace(/起\s*$/, '').trim() }
}

/** An institution's prices of one to four weeks: from its table, else out of its old tuition line. */
export function resolveWeekPriceTable(institution: TuitionFields | null | undefined): WeekPriceTable {
  const stored = weekPricesOf(institution?.tuitionTable)
  if (firstPricedWeek(stored)) return stored

  // "一周 RM 800；二周 RM 1500", where "十二周" is not two weeks
  const prices = (institution?.tuition || institution?.tuitionPerWeek || '').matchAll(
    /(?:^|[^十])([一二三四]周(?:价格)?\s+(?![一二三四]周)[^\n；;]+)/g,
  )
  const lines = [...prices].map(([, text = '']) => parseTuitionLabelText(text))
  return weekPricesOf(Object.fromEntries(lines.map(line => [line.tuitionLabel, line.tuitionAmount])))
}

/** Marks the row with the lowest price per unit of its length, the first of equals. */
export function markBestValue<R extends TuitionPeriodRow>(
  rows: readonly R[],
): { periodRows: R[]; hasBestValue: boolean } {
  let best = -1
  let lowest = Infinity
  rows.forEach((row, i) => {
    const perUnit = row.money ? row.money.cents / row.periodUnits : Infinity
    if (perUnit < lowest) [best, lowest] = [i, perUnit]
  })
  // `Object.assign` is many times faster here than a spread.
  return {
    periodRows: rows.map((row, i) => Object.assign({}, row, { bestValue: i === best })),
    hasBestValue: best >= 0,
  }
}

function buildRows(kind: TuitionPeriodKind, amounts: Record<string, string>, currency: Currency): TuitionPeriodRow[] {
  return Object.entries(amounts).map(([key, amount]) => ({
    label: key,
    storageKey: key,
    price: formatPriceWithCurrency(amount, currency),
    money: readTuitionPrice(amount, currency),
    isPlain: isPlainAmount(amount),
    bestValue: false,
    periodUnits: tuitionPeriodUnits(kind, key) ?? 1,
  }))
}

const byLength = (a: TuitionPeriodRow, b: TuitionPeriodRow) => a.periodUnits - b.periodUnits

/** The priced periods of an institution's own table, of the kind that it lists. */
export function buildTuitionDisplayRows(
  institution: Pick<TuitionFields, 'tuitionTable' | 'tuitionPriceDisplayMode'> | null | undefined,
  currency: Currency,
): TuitionView {
  const { tuitionTable, tuitionPriceDisplayMode: mode = 'week' } = institution ?? {}
  const { weeks, months, mixed } = amountsByKind(tuitionTable)
  if (mode === 'week') return { mode, ...markBestValue(buildRows(mode, weeks, currency).sort(byLength)), currency }
  const periodRows = buildRows(mode, mode === 'month' ? months : mixed, currency).sort(byLength)
  if (mode === 'month') for (const row of periodRows) row.periodUnits /= WEEKS_PER_MONTH
  return { mode, periodRows, hasBestValue: false, currency }
}

/** Every priced period of a table, of all kinds together. */
export function buildAllTuitionPeriodRows(
  table: TuitionTable | null | undefined,
  mode: TuitionPeriodKind,
  currency: Currency,
): TuitionView {
  const { weeks, months, mixed } = amountsByKind(table)
  const ofKind = (kind: TuitionPeriodKind, amounts: Record<string, string>) =>
    buildRows(kind, amounts, currency).map(row => Object.assign(row, { kind }))
  // Where two periods are equally long, a month comes after weeks, as in `tuitionPeriodSortWeight`.
  const rows = [...ofKind('week', weeks), ...ofKind('mixed', mixed), ...ofKind('month', months)].sort(byLength)
  return { mode, ...markBestValue(rows), currency }
}
