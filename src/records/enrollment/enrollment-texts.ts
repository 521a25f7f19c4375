/** What is said of lines of the wish list: their choice, their price, the question before paying. */
import { toList, toNumber, toRecord, toText } from '@/base/fields'
import { getAppLocale, t } from '@/locale/lookup'
import { classEnrollmentLabel } from '@/model/classes/class-list'
import { classTermName } from '@/model/classes/class-terms'
import { localizePriceText } from '@/model/hub/price-text'
import { amountOf, sumOf } from '@/model/money'
import { groupThousands, tidyPrices } from '@/model/tuition/price'
import { localizeTuitionPeriodLabel } from '@/model/tuition/tuition-periods'
import { recordDisplaySubtitle, recordDisplayTitle } from '../favorites/record-categories'
import { findHomeInstitution } from '../institutions/home-list'
import type { EnrollmentItem } from './enrollment-item'

type Line = EnrollmentItem | null | undefined

const choiceOf = (item: Line, name: 'classLabel' | 'tuitionPeriod' | 'priceText') =>
  item?.type === 'institution' ? toText(item[name]) : ''

/** A line keeps the name of its class in the language of that day. The school knows the other one. */
export function enrollmentSelectionClassName(item: Line): string {
  const kept = choiceOf(item, 'classLabel')
  if (!kept) return ''
  const school = findHomeInstitution(toNumber(item?.productId))
  const classes = toList(toRecord(school?.enrollmentConfig).classDefs).map(toRecord)
  const same = classes.find(each => each.key === item?.classKey && [each.label, each.labelEn].includes(kept))
  return classEnrollmentLabel({ label: toText(same?.label), labelEn: toText(same?.labelEn) }, getAppLocale()) || kept
}

export const enrollmentSelectionTuitionPrice = (item: Line): string => choiceOf(item, 'priceText')

/** A period is kept under a fixed key: "4周" is "4 Weeks" in English, and "3月" is "3个月" in Chinese. */
export function tuitionPeriodName(period: string): string {
  return localizeTuitionPeriodLabel(period, getAppLocale(), { full: true })
}

export const enrollmentSelectionTuitionPeriod = (item: Line): string =>
  tuitionPeriodName(choiceOf(item, 'tuitionPeriod'))

/** Only a school needs a choice. */
export function enrollmentSelectionComplete(item: Line): boolean {
  return item?.type !== 'institution' || (choiceOf(item, 'classLabel') !== '' && choiceOf(item, 'tuitionPeriod') !== '')
}

/** "2027年1月", "Winter camp Dec 29 - Jan 23"; "" when it is not known. */
export const enrollmentTermName = ({ classTerm }: EnrollmentItem): string => classTermName(classTerm, getAppLocale())

/** "少儿班 · 4周 · 2027年1月", or what a service says of itself. */
export function enrollmentSubtitle(item: EnrollmentItem): string {
  if (item.type === 'hub') return recordDisplaySubtitle(item)
  const className = enrollmentSelectionClassName(item)
  const choice = [className, enrollmentSelectionTuitionPeriod(item), enrollmentTermName(item)]
  return className ? choice.filter(Boolean).join(' · ') : item.subtitle
}

/** "含附加费用 RM 240", "不含附加费用 RM 50"; "" where there are none. */
export const feesNote = ({ type, feesText }: Pick<EnrollmentItem, 'type' | 'feesText'>): string =>
  feesText && t(type === 'hub' ? 'cart.excludesFees' : 'cart.includesFees', { fees: tidyPrices(feesText) })

/** "RM 3,800/月", "RM 3,800/month" */
export const enrollmentPriceText = ({ priceText }: EnrollmentItem) =>
  tidyPrices(localizePriceText(priceText, getAppLocale()))

/** "RM 9,480"; "RM 9,480 + USD 760" in two currencies; "" when there is nothing to pay. */
export function totalPriceText(items: readonly EnrollmentItem[]): string {
  const currencyOf = ({ price }: EnrollmentItem) => price?.currency ?? 'RM'
  return [...new Set(items.map(currencyOf))]
    .map(currency => sumEnrollmentPrices(items.filter(item => currencyOf(item) === currency)))
    .flatMap(sum => (sum ? `${sum.currency} ${groupThousands(sum.amount)}` : []))
    .join(' + ')
}

interface PaymentQuestion {
  title: string
  price: string
  text: string
  confirmText: string
}

/**
 * The question before submitting or paying: the sum, and the numbered lines. `seen` are the same lines as the family has
 * last seen them: a price that has changed since is told, and the title says so.
 */
export function describePayment(
  title: string,
  items: readonly EnrollmentItem[],
  seen: readonly EnrollmentItem[] = items,
  { pays = false } = {},
): PaymentQuestion {
  const price = totalPriceText(items)
  const hasChanged = items.some((item, index) => item.priceText !== seen[index]?.priceText)
  return {
    title: hasChanged ? t('cart.priceChanged') : title,
    price,
    text: buildPayConfirmText(items, seen),
    confirmText: pays ? t('cart.pay', { price }) : t('cart.placeOrder'),
  }
}

export function buildPayConfirmText(items: readonly EnrollmentItem[], seen = items): string {
  const choice = (value: string) => ({ value: value || t('cart.notSelected') })
  return items
    .map((item, index) => {
      const subtitle = enrollmentSubtitle(item)
      const price = enrollmentPriceText(item)
      const before = seen[index] ? enrollmentPriceText(seen[index]) : price
      const term = enrollmentTermName(item)
      const details =
        item.type === 'institution'
          ? [
              t('cart.payConfirmClass', choice(enrollmentSelectionClassName(item))),
              t('cart.payConfirmTuition', choice(enrollmentSelectionTuitionPeriod(item))),
              term && t('cart.payConfirmTerm', { value: term }),
            ]
          : [subtitle && `   ${subtitle}`]
      const fees = feesNote(item)
      const amounts = [
        price && t('cart.payConfirmAmount', { price }) + (fees && t('cart.feesInBrackets', { fees })),
        before !== price && t('cart.payConfirmChanged', { before }),
      ]
      return [`${index + 1}. ${recordDisplayTitle(item)}`, ...details, ...amounts].filter(Boolean).join('\n')
    })
    .join('\n\n')
}

/** Null when there is nothing to pay, or when the prices are in different currencies. */
export function sumEnrollmentPrices(items: readonly EnrollmentItem[]): { currency: string; amount: string } | null {
  const prices = items.map(({ price }) => price).filter(price => price?.cents)
  const currency = prices[0]?.currency
  if (!currency || prices.some(price => price?.currency !== currency)) return null
  return { currency, amount: String(amountOf(sumOf(currency, prices))) }
}

/** The words on the button that submits these lines. Prices in two currencies have no sum, so it only counts them. */
export function describeCheckout(items: readonly EnrollmentItem[]): string {
  if (items.length === 0) return t('cart.submitPay')
  const sum = sumEnrollmentPrices(items)
  const hasAmounts = items.some(({ price }) => price?.cents)
  const inWords = hasAmounts ? '' : items.map(enrollmentPriceText).find(Boolean)
  const price = sum ? `${sum.currency} ${sum.amount}` : inWords
  if (price) return t('cart.submitPayWithPrice', { price })
  return t('cart.submitPayCount', { n: items.length })
}

/** The lines of one section, or of one kind in it. */
export function filterEnrollmentItems(
  items: readonly EnrollmentItem[],
  category = 'all',
  sub = '',
): readonly EnrollmentItem[] {
  if (!category || category === 'all') return items
  const isSchool = (item: EnrollmentItem) => item.type === 'institution' || !item.sub || item.sub === 'institution'
  const isOfKind = (item: EnrollmentItem) =>
    ['english-inst', 'institution'].includes(sub) ? isSchool(item) : item.sub === sub
  return items.filter(item => item.category === category && (!sub || isOfKind(item)))
}
