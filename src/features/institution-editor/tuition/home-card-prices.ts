/** What a school's record says of size and prices beside its classes. Every save works it out from the first showcase class. */
import { buildInstitutionTuitionData, filterPricedPeriodRows } from '@/model/classes/class-prices'
import { normalizeClassSizeRange, type ClassSizeRange } from '@/model/classes/class-size'
import { DEMO_CLASS_KEYS } from '@/model/classes/class-list'
import type { EnrollmentConfig } from '@/model/classes/classes'
import type { InstitutionRecord } from '@/model/institution/institution'
import type { Currency } from '@/model/money'
import { formatPriceMapWithCurrency, stripCurrencyPrefix } from '@/model/tuition/price'
import { formatFirstWeekTuition } from '@/model/tuition/tuition-fees'
import { legacyWeekLabel } from '@/model/tuition/tuition-periods'
import {
  buildAllTuitionPeriodRows,
  resolveWeekPriceTable,
  weekPricesOf,
  type TuitionTable,
  type TuitionView,
  type WeekPriceTable,
} from '@/model/tuition/tuition-table'

/** Amounts without currency, by period. The four old week slots are always there. */
type CardPrices = WeekPriceTable & Record<string, string>

/** What the home card shows as long as no class has a size or prices. */
interface OwnCardFields extends ClassSizeRange {
  prices: CardPrices
  /** What families see of them. */
  shownAmounts: Amounts
  hasClassPrices: boolean
}

type Amounts = [period: string, amount: string][]

function amountsIn({ periodRows }: TuitionView): Amounts {
  return filterPricedPeriodRows(periodRows).map(row => [row.label, stripCurrencyPrefix(row.price)])
}

const pricedAmounts = (table: TuitionTable | null | undefined) =>
  amountsIn(buildAllTuitionPeriodRows(table, 'week', 'RM'))

/** Before any discount. Without a price of the showcase class, those of another one that families see. */
function showcaseAmounts({ classes, classDefs }: EnrollmentConfig, showcaseKey = '') {
  return [showcaseKey, ...DEMO_CLASS_KEYS, ...classDefs.map(def => def.key)]
    .map(key => (classes[key]?.showClass ? pricedAmounts(classes[key].tuitionTable) : []))
    .find(amounts => amounts.length > 0)
}

export function readOwnCardFields(
  content: InstitutionRecord,
  config: EnrollmentConfig,
  showcaseKey?: string,
): OwnCardFields {
  // No form shows these, but a school without class prices would lose them by a mere save.
  const longer = pricedAmounts(content.tuitionTable).filter(([period]) => !legacyWeekLabel(period))
  const prices = { ...resolveWeekPriceTable(content), ...Object.fromEntries(longer) }
  return {
    ...normalizeClassSizeRange(content),
    prices,
    shownAmounts: amountsIn(buildInstitutionTuitionData(content)),
    hasClassPrices: showcaseAmounts(config, showcaseKey) !== undefined,
  }
}

/** Those of the showcase class. What was copied from a class goes when none has a price any more. */
function cardPricesOf(config: EnrollmentConfig, showcaseKey: string | undefined, own: OwnCardFields): CardPrices {
  const amounts = showcaseAmounts(config, showcaseKey)
  if (!amounts && !own.hasClassPrices) return own.prices
  // A school may have prices that its page doesn't list, by the month beside those by the week.
  const isSame = JSON.stringify(amounts) === JSON.stringify(own.shownAmounts)
  if (isSame && pricedAmounts(own.prices).length > own.shownAmounts.length) return own.prices
  return { ...weekPricesOf(), ...Object.fromEntries(amounts ?? []) }
}

export function resolveHomepageFieldsFromShowcase(
  config: EnrollmentConfig,
  showcaseKey: string | undefined,
  own: OwnCardFields,
  currency: Currency,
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
