/** The choice of a class and a period that a family makes. */
import type { MessagePair } from '@/locale/family'
import { localText, type AppLocale } from '@/locale/lookup'
import { pickByLocale } from '../text/bilingual'
import { extraFeesText, formatTuitionWithExtraFees } from '../tuition/tuition-fees'
import type { TuitionPeriodKind } from '../tuition/tuition-periods'
import type { TuitionPeriodRow } from '../tuition/tuition-table'
import { isPriced, type ClassPriceFields } from './class-prices'
import { classTermName } from './class-terms'
import type { EnrollmentClass } from './class-views'
import { classEnrollmentLabel } from './class-list'
import { demoClassMark } from './demo-classes'

type Institution = ClassPriceFields | null | undefined

/** What the wish list keeps of a choice. */
export interface EnrollmentSelection {
  classKey: string
  classLabel: string
  classMinCount: number | null
  classMaxCount: number | null
  tuitionPeriod: string
  /** The month or camp with which it begins, as `classTermName` reads it. */
  classTerm: string
  /** "RM:1380", all fees included. */
  priceText: string
  /** What of it are fees: "RM 240", or "". */
  feesText: string
  /** "少儿班 · 4周 · 2027年1月" */
  subtitle: string
}

type PricedPeriod = Pick<TuitionPeriodRow, 'price' | 'money'>

type SelectionCheck = { ok: true } | { ok: false; message: string }

/** The price on the buttons that pay and confirm, fees included: "RM:1380" */
export function periodPayPriceText(institution: Institution, periodRow: PricedPeriod): string {
  return formatTuitionWithExtraFees(periodRow, institution).replace(/^(RM|USD) /, '$1:')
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
  priceMode: TuitionPeriodKind,
): SelectionCheck {
  const { missing, unpriced } = PERIOD_MESSAGES[priceMode]
  const refuse = (message: MessagePair) => ({ ok: false, message: localText(message) }) as const
  if (!classView) return refuse(['请选择班级名称', 'Select a class'])
  if (classView.enrolled >= classView.maxCount) return refuse(['该班已满员', 'Class is full'])
  if (!periodRow) return refuse(missing)
  return isPriced(periodRow) ? { ok: true } : refuse(unpriced)
}

export function buildEnrollmentSelection(
  institution: Institution,
  classView: EnrollmentClass | null | undefined,
  periodRow: (PricedPeriod & Pick<TuitionPeriodRow, 'label'>) | null | undefined,
  locale: AppLocale,
  classTerm = '',
): EnrollmentSelection {
  const classLabel = classView ? classLineLabel(classView, locale) : ''
  const tuitionPeriod = periodRow?.label ?? ''
  return {
    classKey: classView?.key ?? '',
    classLabel,
    classMinCount: classView?.minCount ?? null,
    classMaxCount: classView?.maxCount ?? null,
    tuitionPeriod,
    classTerm,
    priceText: periodRow ? periodPayPriceText(institution, periodRow) : '',
    feesText: periodRow ? extraFeesText(institution) : '',
    subtitle: [classLabel, tuitionPeriod, classTermName(classTerm, locale)].filter(Boolean).join(' · '),
  }
}

/** "青少年班（示例）": a sample class keeps its mark wherever its name goes. */
export function classLineLabel(classView: EnrollmentClass, locale: AppLocale): string {
  const mark = demoClassMark(classView, locale)
  return classEnrollmentLabel(classView, locale) + (mark && pickByLocale(`（${mark}）`, ` (${mark})`, locale))
}
