/** Discounts while they are typed. A school has one for all its classes or one for each class, never both. */
import { roundHalfUp } from '@/base/numbers'
import { getAppLocale, t, type MessageKey } from '@/locale/lookup'
import {
  createDefaultTuitionDiscount,
  normalizeTuitionDiscount,
  zheText,
  type TuitionDiscount,
} from '@/model/tuition/discounts'
import { readTypedAmount } from '@/model/tuition/price'

export interface DiscountDraft extends Omit<TuitionDiscount, 'zhe' | 'finalByPeriod'> {
  zhe: string
  finalByPeriod: Record<string, string>
}

export interface Discounts<Each = TuitionDiscount> {
  global: Each
  byClass: Record<string, Each>
}

export type DiscountScope = 'global' | 'class'

export const DISCOUNT_REFUSALS = {
  zhe: 'instEdit.tuitionDiscountZheInvalid',
  finalByPeriod: 'instEdit.tuitionDiscountFinalEmpty',
  finalPrice: 'instEdit.tuitionDiscountFinalInvalid',
  dates: 'instEdit.tuitionDiscountDateOrder',
} as const satisfies Record<string, MessageKey>

export type RefusedField = keyof typeof DISCOUNT_REFUSALS

interface DiscountRefusal {
  field: RefusedField
  /** None for the discount of the whole school. */
  classKey?: string
}

function mapValues<From, To>(record: Record<string, From>, convert: (value: From) => To): Record<string, To> {
  return Object.fromEntries(Object.entries(record).map(([key, value]) => [key, convert(value)]))
}

export function discountDraftsOf({ global, byClass }: Discounts): Discounts<DiscountDraft> {
  const draftOf = (stored: TuitionDiscount) => ({
    ...stored,
    zhe: String(stored.zhe),
    finalByPeriod: mapValues(stored.finalByPeriod, String),
  })
  return { global: draftOf({ ...global, mode: 'zhe', finalByPeriod: {} }), byClass: mapValues(byClass, draftOf) }
}

/** Nothing typed, or what is no number, is 0. */
export const readRate = (text: string) => roundHalfUp(Number(readTypedAmount(text) ?? 0), 1)

/** On the chip of a class: "8折", "按最终价"; "" while its discount is off. */
export function discountStatusText({ enabled, mode, zhe }: DiscountDraft): string {
  if (!enabled) return ''
  if (mode === 'final') return t('instEdit.tuitionDiscountModeFinal')
  const rate = readRate(zhe)
  return zheText(rate, getAppLocale())
}

function refusedFieldOf(draft: DiscountDraft): RefusedField | undefined {
  const { enabled, mode, finalByPeriod, dateEnabled, startDate, endDate } = draft
  if (!enabled) return undefined
  const rate = readRate(draft.zhe)
  if (mode === 'zhe' && (rate < 1 || rate > 9.9)) return 'zhe'
  const prices = Object.values(finalByPeriod).map(readTypedAmount)
  if (mode === 'final' && prices.includes(null)) return 'finalPrice'
  if (mode === 'final' && !prices.some(price => Number(price) > 0)) return 'finalByPeriod'
  return dateEnabled && endDate && startDate > endDate ? 'dates' : undefined
}

/** What is switched off forgets its rate, tags and dates. */
function discountOf(draft: DiscountDraft): TuitionDiscount {
  return draft.enabled
    ? normalizeTuitionDiscount({
        ...draft,
        zhe: readRate(draft.zhe),
        finalByPeriod: mapValues(draft.finalByPeriod, readTypedAmount),
      })
    : createDefaultTuitionDiscount()
}

/**
 * `scope` is the tab that is confirmed. The school's discount gives way to those of the classes when it is switched off, or
 * when one of them is switched on in their own tab.
 */
export function confirmDiscounts(
  { global, byClass }: Discounts<DiscountDraft>,
  scope: DiscountScope,
): Discounts | DiscountRefusal {
  const hasClassDiscount = Object.values(byClass).some(draft => draft.enabled)
  if (global.enabled && (scope === 'global' || !hasClassDiscount)) {
    const field = refusedFieldOf(global)
    return field ? { field } : { global: discountOf(global), byClass: mapValues(byClass, createDefaultTuitionDiscount) }
  }
  for (const [classKey, draft] of Object.entries(byClass)) {
    const field = refusedFieldOf(draft)
    if (field) return { field, classKey }
  }
  return { global: createDefaultTuitionDiscount(), byClass: mapValues(byClass, discountOf) }
}
