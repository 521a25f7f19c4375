/**
 * What can be ordered right now, and for how much. The phone asks before it offers something, the server before it takes
 * an order and again before it is paid, so both name the same price.
 */
import { SPORTS_CLASS } from '@/model/hub/hub-tables'
import { firstText, toText } from '@/base/fields'
import type { MessagePair } from '@/locale/family'
import type { AppLocale } from '@/locale/lookup'
import { isClassFull, resolveEnrollmentClasses } from '../classes/class-choice'
import { isPriced, normalizeTuitionByClass, pickClassTuitionView, type ClassPriceFields } from '../classes/class-prices'
import { classTermName } from '../classes/class-terms'
import { buildEnrollmentSelection, classLineLabel, type EnrollmentSelection } from '../classes/class-selection'
import type { ClassFields } from '../classes/class-views'
import type { HubItem } from '../hub/hub-items'
import { readPrices } from '../hub/sports-class'
import { readMoney } from '../money'
import { addExtraFees, areFeesPlain } from '../tuition/tuition-fees'
import { canBePaid } from './order-limits'

/** `reason` is for the person. `lacksPrice`: what was ordered before can still be had, at the price of that moment. */
export type Offer<Terms> = ({ ok: true } & Terms) | { ok: false; reason: MessagePair; lacksPrice?: true }

/** What a family has chosen of a school. */
export interface ClassChoice {
  classKey: string
  tuitionPeriod: string
  classTerm?: string
}

const refuse = (zh: string, en: string) => ({ ok: false, reason: [zh, en] }) as const
const refusePrice = (zh: string, en: string) => ({ ...refuse(zh, en), lacksPrice: true }) as const

export const NO_LONGER_ONLINE: MessagePair = ['该项目已下线', 'This is no longer available']
export const NO_FIXED_PRICE: MessagePair = ['价格需确认，请咨询客服', 'This has no fixed price. Please ask support']

/** `now` decides on discounts. The record is that of a school that is online. */
export function classOffer(
  institution: ClassFields & ClassPriceFields,
  { classKey, tuitionPeriod, classTerm = '' }: ClassChoice,
  locale: AppLocale,
  now = new Date(),
): Offer<{ selection: EnrollmentSelection; classNames: MessagePair }> {
  const chosen = resolveEnrollmentClasses(institution, now).find(({ key }) => key === classKey)
  if (!chosen) return refuse('该班级已不再开设，请重新选择', 'This class is no longer offered. Please choose again')
  if (chosen.isDemo)
    return refuse('该班级仅为示例，请联系机构咨询报名', 'This is only a sample class. Please ask the school')
  if (isClassFull(chosen)) return refuse('该班已满员', 'Class is full')
  const { periodRows } = pickClassTuitionView(normalizeTuitionByClass(institution, locale, now), classKey)
  if (!periodRows.some(isPriced)) {
    return refusePrice('该班级暂未设置学费，请咨询机构', 'This class has no price yet. Please ask the school')
  }
  const period = periodRows.find(({ label }) => label === tuitionPeriod)
  if (!period || !isPriced(period)) {
    return refuse('该学费周期已不再提供，请重新选择', 'This period is no longer offered. Please choose again')
  }
  const term = classTermName(classTerm, locale) && classTerm
  const selection = buildEnrollmentSelection(institution, chosen, period, locale, term)
  const isPlain = period.isPlain && areFeesPlain(institution)
  if (!isPlain || !period.money?.cents || !canBePaid(addExtraFees(period, institution))) {
    return refusePrice('该班级的学费有误，请咨询机构', 'The price of this class is not right. Please ask the school')
  }
  return { ok: true, selection, classNames: [classLineLabel(chosen, 'zh-Hans'), classLineLabel(chosen, 'en')] }
}

/** What is paid for a service. The price text of a fitness class names several sums. */
export function servicePriceText({ sub_category, content, price_text }: HubItem): string {
  if (sub_category !== SPORTS_CLASS) return price_text
  const { priceCurrentRm, priceOriginalRm } = readPrices(content)
  const price = priceCurrentRm || priceOriginalRm
  return price ? `RM ${price}` : price_text
}

/** The fees of a fitness class, which are paid at the place: "RM 50 + RM 20". One may be "免费". */
export function serviceFeesText({ sub_category, content }: HubItem): string {
  if (sub_category !== SPORTS_CLASS) return ''
  const fees = [firstText(content, 'registrationFee'), firstText(content, 'bookFee')]
  return fees
    .filter(fee => /[1-9]/.test(fee))
    .map(fee => (/^\d/.test(fee) ? `RM ${fee}` : fee))
    .join(' + ')
}

/** The item is one that is online. */
export function serviceOffer(item: HubItem): Offer<{ priceText: string; feesText: string }> {
  const priceText = toText(servicePriceText(item))
  return canBePaid(readMoney(priceText))
    ? { ok: true, priceText, feesText: serviceFeesText(item) }
    : refusePrice(...NO_FIXED_PRICE)
}
