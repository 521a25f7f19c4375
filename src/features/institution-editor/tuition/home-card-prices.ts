/** What a school's record says of size and prices beside its classes. Every save works it out from the first showcase class. */
import { filterPricedPeriodRows } from '@/model/classes/class-prices'
import { normalizeClassSizeRange, type ClassSizeRange } from '@/model/classes/class-size'
import { DEMO_CLASS_KEYS } from '@/model/classes/class-views'
import type { EnrollmentConfig } from '@/model/classes/classes'
import type { InstitutionRecord } from '@/model/institution/institution'
import { formatPriceMapWithCurrency, stripCurrencyPrefix, type TuitionCurrency } from '@/model/tuition/price'
import { formatFirstWeekTuition } from '@/model/tuition/tuition-fees'
import { legacyWeekLabel } from '@/model/tuition/tuition-periods'
import {
  buildAllTuitionPeriodRows,
  normalizeWeekPriceTable,
  resolveWeekPriceTable,
  splitTuitionTableByKind,
} from '@/model/tuition/tuition-table'

/** Stands as long as no class says otherwise. */
export interface OwnCardFields extends ClassSizeRange {
  /** Amounts without currency, by period. */
  prices: Record<string, string>
}

export function readOwnCardFields(content: InstitutionRecord): OwnCardFields {
  const weekPrices = Object.entries(normalizeWeekPriceTable(content.tuitionWeekPrices)).filter(([, amount]) => amount)
  const { weeks, months, mixed } = splitTuitionTableByKind(content.tuitionTable)
  // No form shows these, but a school without class prices would lose them by a mere save.
  const longer = Object.entries({ ...weeks, ...months, ...mixed }).filter(([key]) => !legacyWeekLabel(key))
  return {
    ...normalizeClassSizeRange(content),
    prices: { ...resolveWeekPriceTable(content), ...Object.fromEntries([...weekPrices, ...longer]) },
  }
}

/** Before any discount. A class without prices takes those of another one. */
function showcasePrices({ classes, classDefs }: EnrollmentConfig, showcaseKey: string): Record<string, string> | null {
  const rows = [showcaseKey, ...DEMO_CLASS_KEYS, ...classDefs.map(def => def.key)]
    .map(key => filterPricedPeriodRows(buildAllTuitionPeriodRows(classes[key]?.tuitionTable, 'week').periodRows))
    .find(each => each.length > 0)
  if (!rows) return null
  const amounts = rows.map(row => [row.label, stripCurrencyPrefix(row.price)])
  return { ...normalizeWeekPriceTable(null), ...Object.fromEntries(amounts) }
}

export function resolveHomepageFieldsFromShowcase(
  config: EnrollmentConfig,
  showcaseKey: string | undefined,
  own: OwnCardFields,
  currency: TuitionCurrency,
) {
  const first = showcaseKey ? config.classes[showcaseKey] : undefined
  const prices = (showcaseKey && showcasePrices(config, showcaseKey)) || own.prices
  const priceLine = formatFirstWeekTuition(prices, '', currency)
  return {
    ...normalizeClassSizeRange(first ? { classMinCount: first.minCount, classMaxCount: first.maxCount } : own),
    tuitionWeekPrices: prices,
    tuitionTable: formatPriceMapWithCurrency(prices, currency),
    tuition: priceLine,
    tuitionPerWeek: priceLine,
  }
}
