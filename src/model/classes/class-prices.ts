/**
 * What a class costs: the prices of its own table, else those of the school's own table. Where neither has any, it has no
 * price and can't be ordered; the prices of another class never stand in.
 */
import { isRecord } from '@/base/fields'
import type { AppLocale } from '@/locale/lookup'
import {
  applyDiscountToPeriodRows,
  resolveActiveTuitionDiscount,
  type DiscountFields,
  type RowDiscount,
} from '../tuition/discounts'
import { readTuitionPrice, stripCurrencyPrefix } from '../tuition/price'
import type { FeeFields } from '../tuition/tuition-fees'
import { localizeTuitionPeriodLabel } from '../tuition/tuition-periods'
import {
  buildAllTuitionPeriodRows,
  buildTuitionDisplayRows,
  markBestValue,
  type TuitionFields,
  type TuitionPeriodRow,
  type TuitionTable,
  type TuitionView,
} from '../tuition/tuition-table'
import { formatShowcaseClassSize } from './class-size'
import { classEnrollmentLabel, DEMO_CLASS_KEYS, type ClassList } from './class-list'

/** The fields of an institution that the prices of its classes are read from. */
export interface ClassPriceFields extends TuitionFields, FeeFields, DiscountFields {
  enrollmentConfig?: ClassList
}

type Institution = ClassPriceFields | null | undefined

/** A period with the discount in force. */
export type ClassPeriodRow = TuitionPeriodRow & RowDiscount

export interface ClassTuitionView extends TuitionView {
  periodRows: ClassPeriodRow[]
}

/** By class key; "_default" is the institution's own tuition. */
type TuitionByClass = Record<string, ClassTuitionView>

/** A priced period on a card. */
export interface ClassTuitionPeriod {
  /** In the person's language: "4周", "4wks" */
  label: string
  /** "RM 3200" */
  price: string
  priceOriginal: ''
  discounted: boolean
  discountBadge: string
}

/** A class in the editor's list. "—" stands for what is not known. */
interface ClassSummaryRow {
  key: string
  name: string
  sizeText: string
  tuitionText: string
  hidden: boolean
}

const DEFAULT_KEY = '_default'

const currencyOf = (institution: Institution) => institution?.tuitionCurrency ?? 'RM'

export const isPriced = ({ price }: Pick<TuitionPeriodRow, 'price'>) => !['', '-'].includes(stripCurrencyPrefix(price))

export function buildInstitutionTuitionData(institution: Institution): TuitionView {
  return buildTuitionDisplayRows(institution, currencyOf(institution))
}

export function filterPricedPeriodRows<R extends TuitionPeriodRow>(rows: readonly R[]): R[] {
  return rows.filter(isPriced)
}

const hasPricedPeriodRows = ({ periodRows }: TuitionView) => periodRows.some(isPriced)

/** The view with the discount on a class in its prices; the best value is found after it. */
export function applyTuitionDiscountView(
  view: TuitionView,
  institution: Institution,
  classKey: string,
  locale: AppLocale,
  now: Date | number = new Date(),
): ClassTuitionView {
  const discount = resolveActiveTuitionDiscount(institution, classKey, now)
  const currency = institution?.tuitionCurrency ?? view.currency
  const rows = applyDiscountToPeriodRows(view.periodRows, discount, currency, locale)
  return { mode: view.mode, currency: view.currency, ...markBestValue(rows) }
}

/**
 * The editor gives an empty table to a class whose prices nobody has set yet, and some hold only a 0. The table of the school
 * can't stand in: the editor fills that with the prices of the first class on its card.
 */
export const awaitsPrices = (table: TuitionTable | null | undefined) =>
  isRecord(table) && Object.values(table).every(price => readTuitionPrice(price, 'RM')?.cents === 0)

/** Gives the full prices of one class after the other: their own, else those of the institution. */
function fullTuitionReader(institution: Institution): (classKey: string) => TuitionView {
  let institutionView: TuitionView | undefined
  return classKey => {
    const { tuitionTable, tuitionPriceDisplayMode = 'week' } = institution?.enrollmentConfig?.classes[classKey] ?? {}
    const ownView = buildAllTuitionPeriodRows(tuitionTable, tuitionPriceDisplayMode, currencyOf(institution))
    return hasPricedPeriodRows(ownView) || awaitsPrices(tuitionTable)
      ? ownView
      : (institutionView ??= buildInstitutionTuitionData(institution))
  }
}

/** The keys of all views. */
function tuitionViewKeys(institution: Institution): string[] {
  const classKeys = institution?.enrollmentConfig?.classDefs.map(({ key }) => key) ?? []
  return [...new Set([DEFAULT_KEY, ...DEMO_CLASS_KEYS, ...classKeys])]
}

export function normalizeTuitionByClass(
  institution: Institution,
  locale: AppLocale,
  now: Date | number = new Date(),
): TuitionByClass {
  const fullTuitionOf = fullTuitionReader(institution)
  return Object.fromEntries(
    tuitionViewKeys(institution).map(key => [
      key,
      applyTuitionDiscountView(fullTuitionOf(key), institution, key, locale, now),
    ]),
  )
}

/** The view of a class. One that the school has not entered has the school's own prices. */
export function pickClassTuitionView(views: Readonly<TuitionByClass>, classKey: string): ClassTuitionView {
  return views[classKey] ?? views[DEFAULT_KEY] ?? { mode: 'week', periodRows: [], hasBestValue: false, currency: 'RM' }
}

/** Whether a family can order this class. About a sample, and one without a price, it has to ask the school. */
export function isOnSale({ key, isDemo }: { key: string; isDemo?: boolean }, views: Readonly<TuitionByClass>): boolean {
  return !isDemo && hasPricedPeriodRows(pickClassTuitionView(views, key))
}

/** Gives the priced periods of one class after the other, as cards list them. */
export function classPeriodReader(
  institution: Institution,
  locale: AppLocale,
  now: Date | number = new Date(),
): (classKey: string) => ClassTuitionPeriod[] {
  const fullTuitionOf = fullTuitionReader(institution)
  return classKey => {
    const rows = filterPricedPeriodRows(fullTuitionOf(classKey).periodRows)
    const discount = resolveActiveTuitionDiscount(institution, classKey, now)
    return applyDiscountToPeriodRows(rows, discount, currencyOf(institution), locale).map(row => ({
      label: localizeTuitionPeriodLabel(row.label, locale),
      price: row.price,
      priceOriginal: '',
      discounted: row.discounted,
      discountBadge: row.discountBadge,
    }))
  }
}

export function buildClassTuitionPeriods(
  institution: Institution,
  classKey: string,
  locale: AppLocale,
): ClassTuitionPeriod[] {
  return classPeriodReader(institution, locale)(classKey)
}

/** All classes of the editor's form, hidden ones included. */
export function buildClassSummaryRows(
  enrollmentConfig: ClassList,
  institution: Institution,
  locale: AppLocale,
): ClassSummaryRow[] {
  const periodsOf = classPeriodReader({ ...institution, enrollmentConfig }, locale)
  return enrollmentConfig.classDefs.map(({ key }) => {
    const { minCount, maxCount, showClass, ...names } = enrollmentConfig.classes[key]!
    return {
      key,
      name: classEnrollmentLabel(names, locale),
      sizeText: formatShowcaseClassSize(minCount, maxCount, locale) || '—',
      tuitionText: writeTuitionPeriods(periodsOf(key)) || '—',
      hidden: !showClass,
    }
  })
}

/** "1周 RM 800  4周 RM 3000" */
export function writeTuitionPeriods(periods: readonly ClassTuitionPeriod[]): string {
  return periods.map(({ label, price }) => `${label} ${price}`).join('  ')
}
