/**
 * Sums of money. Prices are typed, stored and sent as texts. Whoever takes in a school, a service or a line of the wish list
 * reads them here, once, and keeps the sum beside the text that people see.
 */
import { roundHalfUp } from '@/base/numbers'

export type Currency = 'RM' | 'USD'

export interface Money {
  readonly currency: Currency
  /** Whole ones. */
  readonly cents: number
}

/** Sums of two currencies are added and compared at this fixed rate, which no exchange moves. */
export const USD_TO_RM_RATE = 4.7

/** "1200", "1,200.50", "1 200". A blank after more digits may as well part two numbers: "65 100". */
const AMOUNT = String.raw`(?:\d{1,9}|\d{1,3}(?:,\d{3}){1,2}|\d \d{3})(?:\.\d{1,2})?`
const WHOLE_AMOUNT = new RegExp(`^${AMOUNT}$`)
const CURRENCY = String.raw`(?:RM|MYR|令吉|马币|USD|US ?\$|美[元金])`
/** "from", "每人", "1对1", "2 persons" */
const FOR_WHOM = String.raw`from |每\p{Script=Han} ?|[a-z ]*\d[\p{L} ]+(?:\d )?(?=${CURRENCY})`
/** "/月", "/3~4 个起", "/节（两人）" */
const UNITS = String.raw`(?: ?/ ?(?:\d[\d~-]*)? ?(?!元|${CURRENCY})\p{L}+)+(?: 起)?(?: ?[(（]\D*[)）])?`

/** The one form of a typed price that names a sum: "RM 3,950/月". "7/1日起" is a date. */
const PRICE = new RegExp(
  String.raw`^(?!\d+ ?/ ?\d)(?:${FOR_WHOM})?(?<before>${CURRENCY})?[ :]{0,2}(?<amount>${AMOUNT}) ?(?<after>${CURRENCY})? ?起?(?:${UNITS})?$`,
  'iu',
)

/** Words, currency, amount, words, ... when a text of the app is split by it: "支付 RM 1,280". */
export const SUM_IN_TEXT = new RegExp(String.raw`(RM|USD)[ :]*(${AMOUNT})(?=$|起| ?[/(（]| [\p{L}+·])`, 'giu')

/** Digits and signs of a Chinese keyboard as those of an English one, but for the brackets of a note. */
export const toHalfWidth = (text: string): string => text.replace(/[^（）]+/g, signs => signs.normalize('NFKC')).trim()

/** "1,200.50" as 1200.5; null for what is no amount of 0 or more with at most two decimals. */
export function readAmount(digits: string): number | null {
  return WHOLE_AMOUNT.test(digits) ? Number(digits.replace(/[ ,]/g, '')) : null
}

export function toMoney(amount: number, currency: Currency): Money {
  return { currency, cents: Number.isInteger(amount) ? amount * 100 : Math.round(roundHalfUp(amount, 2) * 100) }
}

/**
 * The sum that a typed price names, of which there is only one form. Null for every other text: "面议", "RM 6, 500",
 * "RM 1.2万", "原价RM 299 早鸟价 259". `unnamed` is the currency of a text that names none.
 */
export function readMoney(text: string, unnamed: Currency = 'RM'): Money | null {
  const { before, amount = '', after } = PRICE.exec(toHalfWidth(text))?.groups ?? {}
  const sum = before && after ? null : readAmount(amount)
  const name = before ?? after
  return sum === null ? null : toMoney(sum, name ? (/^[u美]/i.test(name) ? 'USD' : 'RM') : unnamed)
}

export const amountOf = (money: Money | null | undefined): number => (money ? money.cents / 100 : 0)

/** "RM 1200", "USD 879.1" */
export const writeMoney = (money: Money): string => `${money.currency} ${amountOf(money)}`

export function convertTo(currency: Currency, money: Money, rate = USD_TO_RM_RATE): Money {
  if (money.currency === currency) return money
  return { currency, cents: roundHalfUp(currency === 'RM' ? money.cents * rate : money.cents / rate) }
}

/** Of sums in one currency. */
export function sumOf(currency: Currency, sums: readonly (Money | null)[]): Money {
  return { currency, cents: sums.reduce((cents, money) => cents + (money?.cents ?? 0), 0) }
}
