/** What a school's record says of size and prices beside its classes. Every save works it out from the first showcase class. */
import { filterPricedPeriodRows } from '@/model/classes/class-prices'
import { normalizeClassSizeRange, type ClassSizeRange } from '@/model/classes/class-size'
import { DEMO_CLASS_KEYS, type EnrollmentConfig } from '@/model/classes/classes'
import type { InstitutionRecord } from '@/model/institution/institution'
import { formatPriceMapWithCurrency, stripCurrencyPrefix, type TuitionCurrency } from '@/model/tuition/price'
import { formatFirstWeekTuition } from '@/model/tuition/tuition-fees'
import { legacyWeekLabel } from '@/model/tuition/tuition-periods'
import {
  buildAllTuitionPeriodRows,
  normalizeWeekPriceTable,
  resolveWeekPriceTable,
  type WeekPriceTable,
} from '@/model/tuition/tuition-table'

/** Amounts without currency, by period. The four old week slots are always there. */
type CardPrices = WeekPriceTable & Record<string, string>

/** What the home card shows as long as no class has a size or prices of its own. */
interface OwnCardFields extends ClassSizeRange {
  prices: CardPrices
  /** The prices are no copy of a class's: the school set them for all classes that have none. */
  arePricesOwn: boolean
}

function pricedAmounts(table: unknown): [period: string, amount: string][] {
  const { periodRows } = buildAllTuitionPeriodRows(table, 'week')
  return filterPricedPeriodRows(periodRows).map(row => [row.label, stripCurrencyPrefix(row.price)])
}

/** Before any discount. A class without prices takes those of another one. */
function showcaseAmounts({ classes, classDefs }: EnrollmentConfig, showcaseKey = '') {
  return [showcaseKey, ...DEMO_CLASS_KEYS, ...classDefs.map(def => def.key)]
    .map(key => pricedAmounts(classes[key]?.tuitionTable))
    .find(amounts => amounts.length > 0)
}

export function readOwnCardFields(
  content: InstitutionRecord,
  config: EnrollmentConfig,
  showcaseKey?: string,
): OwnCardFields {
  const weekPrices = Object.entries(normalizeWeekPriceTable(content.tuitionWeekPrices)).filter(([, amount]) => amount)
  // No form shows these, but a school without class prices would lose them by a mere save.
  const longer = pricedAmounts(content.tuitionTable).filter(([period]) => !legacyWeekLabel(period))
  const prices = { ...resolveWeekPriceTable(content), ...Object.fromEntries([...weekPrices, ...longer]) }
  const amounts = pricedAmounts(prices)
  const isCopy = JSON.stringify(amounts) === JSON.stringify(showcaseAmounts(config, showcaseKey))
  return { ...normalizeClassSizeRange(content), prices, arePricesOwn: amounts.length > 0 && !isCopy }
}

function cardPricesOf(config: EnrollmentConfig, showcaseKey: string | undefined, own: OwnCardFields): CardPrices {
  // Families pay the school's own prices for such a class; replacing them would change what it costs unasked.
  const hasUnpricedClass = Object.values(config.classes).some(each => pricedAmounts(each.tuitionTable).length === 0)
  const amounts = showcaseAmounts(config, showcaseKey)
  if (!amounts || (own.arePricesOwn && hasUnpricedClass)) return own.prices
  return { ...normalizeWeekPriceTable(null), ...Object.fromEntries(amounts) }
}

export function resolveHomepageFieldsFromShowcase(
  config: EnrollmentConfig,
  showcaseKey: string | undefined,
  own: OwnCardFields,
  currency: TuitionCurrency,
) {
  const first = showcaseKey ? config.classes[showcaseKey] : undefined
  const prices = cardPricesOf(config, showcaseKey, own)
  const priceLine = formatFirstWeekTuition(prices, '', currency)
  return {
    ...normalizeClassSizeRange(first ? { classMinCount: first.minCount, classMaxCount: first.maxCount } : own),
    tuitionWeekPrices: prices,
    tuitionTable: formatPriceMapWithCurrency(prices, currency),
    tuition: priceLine,
    tuitionPerWeek: priceLine,
  }
}
