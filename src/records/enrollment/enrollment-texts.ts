/** What is said of lines of the wish list: their choice, their price, the question before paying. */
import { toText } from '@/base/fields'
import { getAppLocale, translateMessage, type AppLocale } from '@/locale/lookup'
import { formatClassSizeText } from '@/model/classes/class-size'
import { formatAmountText } from '@/model/tuition/price'
import type { EnrollmentItem } from './enrollment-item'

type Line = EnrollmentItem | null | undefined

const choiceOf = (item: Line, name: 'classLabel' | 'tuitionPeriod' | 'priceText') =>
  item?.type === 'institution' ? toText(item[name]) : ''

export const enrollmentSelectionClassName = (item: Line): string => choiceOf(item, 'classLabel')
export const enrollmentSelectionTuitionPeriod = (item: Line): string => choiceOf(item, 'tuitionPeriod')
export const enrollmentSelectionTuitionPrice = (item: Line): string => choiceOf(item, 'priceText')

/** Only a school needs a choice. */
export function enrollmentSelectionComplete(item: Line): boolean {
  return item?.type !== 'institution' || (choiceOf(item, 'classLabel') !== '' && choiceOf(item, 'tuitionPeriod') !== '')
}

/** "4–8人" */
export function enrollmentClassSizeText(item: Line, locale: AppLocale = 'zh-Hans'): string {
  return item?.type === 'institution' ? formatClassSizeText(item.classMinCount, item.classMaxCount, locale) : ''
}

/** "班级：听说班 4–8人 · 学费：二周 RM:1600", or what a service says of itself. */
export function enrollmentSelectionSummary(item: Line): string {
  if (item?.type !== 'institution') return toText(item?.subtitle)
  const { classLabel, tuitionPeriod, priceText } = item
  const parts = [
    classLabel && [
      translateMessage('cart.selectionClass', { value: classLabel }),
      enrollmentClassSizeText(item, getAppLocale()),
    ],
    tuitionPeriod && [translateMessage('cart.selectionTuition', { value: tuitionPeriod }), priceText],
  ]
  return parts
    .filter(part => part !== '')
    .map(part => part.filter(Boolean).join(' '))
    .join(' · ')
}

/** The numbered lines of the question before submitting or paying. */
export function buildPayConfirmText(items: readonly EnrollmentItem[]): string {
  const choice = (value: string) => ({ value: value || translateMessage('cart.notSelected') })
  return items
    .map((item, index) => {
      const { type, title, subtitle, classLabel, tuitionPeriod, priceText } = item
      const details =
        type === 'institution'
          ? [
              translateMessage('cart.payConfirmClass', choice(classLabel)),
              translateMessage('cart.payConfirmTuition', choice(tuitionPeriod)),
            ]
          : [subtitle && `   ${subtitle}`]
      const price = priceText && translateMessage('cart.payConfirmAmount', { price: priceText })
      return [`${index + 1}. ${title}`, ...details, price].filter(Boolean).join('\n')
    })
    .join('\n\n')
}

/** Null when there is nothing to pay, or when the prices are in different currencies. */
export function sumEnrollmentPrices(items: readonly EnrollmentItem[]): { currency: string; amount: string } | null {
  const prices = items.map(({ priceText }) => readPrice(priceText)).filter(({ amount }) => amount > 0)
  const [first] = prices
  if (!first || prices.some(({ currency }) => currency !== first.currency)) return null
  const sum = prices.reduce((total, { amount }) => total + amount, 0)
  return { currency: first.currency, amount: formatAmountText(sum) }
}

/** "RM:2,950", "2 persons USD 120 / day"; "120 USD"; "每人 180" */
const PRICE_FORMS = [
  /\b(?<currency>RM|USD)\s*:?\s*(?<amount>[\d.]+)/i,
  /(?<amount>[\d.]+)\s*(?<currency>RM|USD)\b/i,
  /(?<amount>[\d.]+)/,
]

function readPrice(text: string): { currency: string; amount: number } {
  const plain = text.replaceAll(',', '')
  const { currency = 'RM', amount } = PRICE_FORMS.map(form => form.exec(plain)?.groups).find(Boolean) ?? {}
  return { currency: currency.toUpperCase(), amount: Number(amount) || 0 }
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
