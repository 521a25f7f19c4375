/** What a class costs, and the choice of a class and a period that a family makes. */
import { toList, toRecord, toText } from '@/base/fields'
import type { MessagePair } from '@/locale/family'
import { localText, type AppLocale } from '@/locale/lookup'
import {
  applyDiscountToPeriodRows,
  resolveActiveTuitionDiscount,
  type DiscountFields,
  type RowDiscount,
} from '../tuition/discounts'
import { normalizeTuitionCurrency, stripCurrencyPrefix } from '../tuition/price'
import { formatTuitionWithExtraFees, type FeeFields } from '../tuition/tuition-fees'
import {
  localizeTuitionPeriodLabel,
  normalizeTuitionDisplayMode,
  type TuitionPeriodKind,
} from '../tuition/tuition-periods'
import {
  buildAllTuitionPeriodRows,
  buildTuitionDisplayRows,
  markBestValue,
  type TuitionFields,
  type TuitionPeriodRow,
  type TuitionView,
} from '../tuition/tuition-table'
import { formatShowcaseClassSize } from './class-size'
import type { EnrollmentClass } from './class-views'
import { classEnrollmentLabel, DEMO_CLASS_KEYS, normalizeEnrollmentConfig } from './classes'

/** The fields of an institution that the prices of its classes are read from. */
export interface ClassPriceFields extends TuitionFields, FeeFields, DiscountFields {}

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

/** What the wish list keeps of a choice. */
export interface EnrollmentSelection {
  classKey: string
  classLabel: string
  classMinCount: number | null
  classMaxCount: number | null
  tuitionPeriod: string
  /** "RM:1380" */
  priceText: string
  /** "少儿班 · 4周" */
  subtitle: string
}

type SelectionCheck = { ok: true } | { ok: false; message: string }

/** A class in the editor's list. "—" stands for what is not known. */
interface ClassSummaryRow {
  key: string
  name: string
  sizeText: string
  tuitionText: string
  hidden: boolean
}

const DEFAULT_KEY = '_default'

const currencyOf = (institution: Institution) => normalizeTuitionCurrency(institution?.tuitionCurrency)

const isPriced = ({ price }: Pick<TuitionPeriodRow, 'price'>) => !['', '-'].includes(stripCurrencyPrefix(price))

export function buildInstitutionTuitionData(institution: Institution): TuitionView {
  return buildTuitionDisplayRows(institution, currencyOf(institution))
}

export function filterPricedPeriodRows<R extends TuitionPeriodRow>(rows: readonly R[] | null | undefined): R[] {
  return toList(rows).filter(isPriced)
}

function hasPricedPeriodRows(view: Pick<TuitionView, 'periodRows'> | null | undefined): boolean {
  return toList(view?.periodRows).some(isPriced)
}

/** The view with the discount on a class in its prices; the best value is found after it. */
export function applyTuitionDiscountView(
  view: TuitionView,
  institution: Institution,
  classKey: string,
  locale: AppLocale = 'zh-Hans',
  now: Date | number = new Date(),
): ClassTuitionView {
  const discount = resolveActiveTuitionDiscount(institution, classKey, now)
  const currency = normalizeTuitionCurrency(toText(institution?.tuitionCurrency) || view.currency)
  const rows = applyDiscountToPeriodRows(view.periodRows, discount, currency, locale, now)
  return { mode: view.mode, currency: view.currency, ...markBestValue(rows) }
}

/** Gives the full prices of one class after the other: their own, else those of the institution. */
function fullTuitionReader(institution: Institution): (classKey: string) => TuitionView {
  const classes = toRecord(toRecord(institution?.enrollmentConfig).classes)
  let institutionView: TuitionView | undefined
  return classKey => {
    const { tuitionTable, tuitionPriceDisplayMode } = toRecord(classes[classKey])
    const mode = tuitionPriceDisplayMode ?? institution?.tuitionPriceDisplayMode
    const ownView = buildAllTuitionPeriodRows(tuitionTable, mode, currencyOf(institution))
    return hasPricedPeriodRows(ownView) ? ownView : (institutionView ??= buildInstitutionTuitionData(institution))
  }
}

/** The keys of all views, in the order in which one stands in for another. */
function tuitionViewKeys(institution: Institution): string[] {
  const classDefs = toList(toRecord(institution?.enrollmentConfig).classDefs)
  const classKeys = classDefs.map(def => toText(toRecord(def).key)).filter(Boolean)
  return [...new Set([DEFAULT_KEY, ...DEMO_CLASS_KEYS, ...classKeys])]
}

export function normalizeTuitionByClass(
  institution: Institution,
  locale: AppLocale = 'zh-Hans',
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

/** The view of a class, or where it has no price that of the institution, else of any class. */
export function pickClassTuitionView(
  views: Readonly<TuitionByClass>,
  classKey: string,
  institution?: Institution,
): ClassTuitionView {
  const keys = [classKey, DEFAULT_KEY, ...DEMO_CLASS_KEYS, ...Object.keys(views)]
  const priced = keys.map(key => views[key]).find(hasPricedPeriodRows)
  if (priced) return priced
  if (institution) return applyTuitionDiscountView(buildInstitutionTuitionData(institution), institution, classKey)
  return views[classKey] ?? views[DEFAULT_KEY] ?? { mode: 'week', periodRows: [], hasBestValue: false, currency: 'RM' }
}

/** Gives the priced periods of one class after the other, as cards list them. */
export function classPeriodReader(
  institution: Institution,
  locale: AppLocale = 'zh-Hans',
  now: Date | number = new Date(),
): (classKey: string) => ClassTuitionPeriod[] {
  const fullTuitionOf = fullTuitionReader(institution)
  return classKey => {
    for (const key of keysToTry(institution, classKey)) {
      const rows = filterPricedPeriodRows(fullTuitionOf(key).periodRows)
      if (!rows.length) continue
      const discount = resolveActiveTuitionDiscount(institution, key, now)
      return applyDiscountToPeriodRows(rows, discount, currencyOf(institution), locale, now).map(row => ({
        label: localizeTuitionPeriodLabel(row.label, locale),
        price: row.price,
        priceOriginal: '',
        discounted: row.discounted,
        discountBadge: row.discountBadge,
      }))
    }
    return []
  }
}

function* keysToTry(institution: Institution, classKey: string): Iterable<string> {
  yield classKey
  yield* tuitionViewKeys(institution)
}

export function buildClassTuitionPeriods(
  institution: Institution,
  classKey: string,
  locale: AppLocale = 'zh-Hans',
): ClassTuitionPeriod[] {
  return classPeriodReader(institution, locale)(classKey)
}

/** The price on the buttons that pay and confirm, fees included: "RM:1380" */
export function periodPayPriceText(institution: Institution, periodRow: Pick<TuitionPeriodRow, 'price'>): string {
  return formatTuitionWithExtraFees(periodRow.price, institution).replace(/^(RM|USD) /, '$1:')
}

const PERIOD_MESSAGES: Record<TuitionPeriodKind, { missing: MessagePair; unpriced: MessagePair }> = {
  week: {
    missing: ['请选择学费周数', 'Select tuition weeks'],
    unpriced: ['该周次暂未设置价格', 'No price for this week'],
  },
  month: {
    missing: ['请选择付费月份', 'Select billing month'],
    unpriced: ['该月份暂未设置价格', 'No price for this month'],
  },
  mixed: {
    missing: ['请选择学费周期', 'Select a tuition period'],
    unpriced: ['该周期暂未设置价格', 'No price for this period'],
  },
}

/** Whether a family can take this class for this period, else why not. */
export function validateEnrollmentSelection(
  classView: Pick<EnrollmentClass, 'enrolled' | 'maxCount'> | null | undefined,
  periodRow: Pick<TuitionPeriodRow, 'price'> | null | undefined,
  priceMode: TuitionPeriodKind = 'week',
): SelectionCheck {
  const { missing, unpriced } = PERIOD_MESSAGES[normalizeTuitionDisplayMode(priceMode)]
  const refuse = (message: MessagePair) => ({ ok: false, message: localText(message) }) as const
  if (!classView) return refuse(['请选择班级名称', 'Select a class'])
  if (classView.enrolled >= classView.maxCount) return refuse(['该班已满员', 'Class is full'])
  if (!periodRow) return refuse(missing)
  return isPriced(periodRow) ? { ok: true } : refuse(unpriced)
}

export function buildEnrollmentSelection(
  institution: Institution,
  classView: EnrollmentClass | null | undefined,
  periodRow: Pick<TuitionPeriodRow, 'label' | 'price'> | null | undefined,
  locale: AppLocale = 'zh-Hans',
): EnrollmentSelection {
  const classLabel = classEnrollmentLabel(classView, locale)
  const tuitionPeriod = periodRow?.label ?? ''
  return {
    classKey: classView?.key ?? '',
    classLabel,
    classMinCount: classView?.minCount ?? null,
    classMaxCount: classView?.maxCount ?? null,
    tuitionPeriod,
    priceText: periodRow ? periodPayPriceText(institution, periodRow) : '',
    subtitle: [classLabel, tuitionPeriod].filter(Boolean).join(' · '),
  }
}

/** All classes of the editor's form, hidden ones included. */
export function buildClassSummaryRows(
  enrollmentConfig: unknown,
  institution: Institution,
  locale: AppLocale = 'zh-Hans',
): ClassSummaryRow[] {
  const config = normalizeEnrollmentConfig(enrollmentConfig)
  const periodsOf = classPeriodReader({ ...institution, enrollmentConfig: config }, locale)
  return config.classDefs.map(({ key }) => {
    const { minCount, maxCount, showClass, ...names } = config.classes[key]!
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
