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

const DOLLARS = /US\s?\$|美元|美金|(^|[^a-z])USD(?![a-z])/gi
const RINGGIT = /令吉|马币|(^|[^a-z])(?:RM|MYR)(?![a-z])/gi
/** Nobody is charged in these. */
const OTHER_CURRENCY = /[¥$€£₩฿元]|人民币|新币|(^|[^a-z])(?:CNY|RMB|SGD|HKD|TWD|EUR|GBP|AUD|THB|IDR|JPY)(?![a-z])/i

/**
 * Each number with the currency beside it, and with a sign that it is negative or the end of a range. The blanks between are
 * limited: without that, a price of a few thousand blanks would take minutes to read.
 */
const NUMBERS =
  /(?<before>RM|USD)?[\s:]{0,4}(?<sign>[-−–~至到])?\s{0,4}(?<digits>\d+(?:[ ,.]\d+)*)(?=\s{0,4}(?<after>RM|USD)?)/g
/** What makes another sum of the number before it: 1.2万, 3k, 1280-1500. */
const GOES_ON = /^\s*(?:[万千百亿]|[kw](?![a-z])|[-−–~至到]\s*\d)/i
/** After "3 800". In "120 365天" the blank parts two numbers. */
const UNIT_OR_END = /^\s*(?:$|\/|起|RM|USD)/

const AMOUNT = /^(?:\d{1,9}|\d{1,3}(?:[ ,]\d{3}){1,2})(?:\.\d{1,2})?$/

/** "1,200.50" as 1200.5; null for what is no amount of 0 or more with at most two decimals. */
export function readAmount(digits: string): number | null {
  return AMOUNT.test(digits) ? Number(digits.replace(/[ ,]/g, '')) : null
}

export function toMoney(amount: number, currency: Currency): Money {
  return { currency, cents: Number.isInteger(amount) ? amount * 100 : Math.round(roundHalfUp(amount, 2) * 100) }
}

/**
 * What a person reads in a typed price: "RM 3，950/月" is 3,950 ringgit. Null where that is not one sum in one of the two
 * currencies: "面议", "RM 1.2万", "¥300", "2人 180". `unnamed` is the currency of a text that names none.
 */
export function readMoney(text: string, unnamed: Currency = 'RM'): Money | null {
  const plain = text.normalize('NFKC').replaceAll('单元', '').replace(DOLLARS, '$1USD').replace(RINGGIT, '$1RM')
  const numbers = [...plain.matchAll(NUMBERS)]
  const withCurrency = numbers.filter(({ groups }) => groups!.before || groups!.after)
  const [sum, another] = withCurrency.length > 0 ? withCurrency : numbers
  if (!sum || another || OTHER_CURRENCY.test(plain)) return null
  const { before, sign, digits = '', after } = sum.groups!
  const [rest = ''] = /.*/.exec(plain.slice(sum.index + sum[0].length)) ?? []
  const isWhole = !sign && !GOES_ON.test(rest) && (!digits.includes(' ') || UNIT_OR_END.test(rest))
  const amount = isWhole ? readAmount(digits) : null
  const named = [before, after, /USD/.exec(plain)?.[0], /RM/.exec(plain)?.[0]].find(Boolean)
  return amount === null ? null : toMoney(amount, (named as Currency | undefined) ?? unnamed)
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
