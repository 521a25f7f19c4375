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

/**
 * What people pay for, in both languages. In a typed price, a number beside the sum has to count one of these: "/3周", "2人起".
 * Any other number may be a second price.
 */
export const PRICE_UNITS: Readonly<Record<string, string>> = {
  床位: 'bed',
  小时: 'hour',
  分钟: 'min',
  周: 'week',
  个月: 'month',
  月: 'month',
  年: 'year',
  天: 'day',
  晚: 'night',
  期: 'term',
  节: 'lesson',
  课时: 'lesson',
  堂: 'lesson',
  人: 'person',
  位: 'person',
  次: 'visit',
  趟: 'trip',
  台: 'unit',
  箱: 'box',
  公斤: 'kg',
  克: 'g',
  个: 'pcs',
  块: 'pcs',
}

/** "1200", "1,200.50", "1 200". After more digits a blank may as well part two numbers: "299 259". */
const AMOUNT = String.raw`(?:\d{1,3}(?:,\d{3}){1,2}|\d \d{3}|\d{1,9})(?:\.\d{1,2})?`
const WHOLE_AMOUNT = new RegExp(`^${AMOUNT}$`)
const CURRENCY = String.raw`(?:RM|MYR|令吉|马币|USD|US ?\$|美[元金])`
/** "3", "3~4 ", "1.5" */
const COUNT = String.raw`\d{1,3}(?:[.~-]\d{1,2})? ?`
/** With more that goods and cars are counted in. */
const UNITS_IN_CHINESE = [...Object.keys(PRICE_UNITS), '个小时|个星期|节课|[瓶包盒袋罐份件粒只条斤座夜岁]'].join('|')
/** Each word once: two ways to read one text would take exponential time. */
const UNITS_IN_ENGLISH = [
  ...new Set([...Object.values(PRICE_UNITS), 'pax', 'hr', 'minute', 'class', 'session', 'ml']),
].join('|')
/** "90 weekdays" counts no weeks. */
const UNIT = String.raw`(?:${UNITS_IN_CHINESE}|(?:${UNITS_IN_ENGLISH})(?:e?s)?(?![a-z]))`
const COUNTED = COUNT + UNIT
/** As ranges: a browser takes far longer to prepare the properties \p{L} and \p{Script=Han} for both cases. */
const [HAN, LETTER] = ['[㐀-鿿]', '(?!每)[a-z㐀-鿿]']
const ONE_UNIT = String.raw`(?:${UNITS_IN_CHINESE}|${HAN})`
/** "from", "每人", "每小时", "1对1", "3周" */
const FOR_WHAT = String.raw`(?:from )?(?:每${ONE_UNIT} ?|(?:[1一]对[\d一二两三四]|[一二两三四]${ONE_UNIT}|KLIA ?\d|${COUNTED}) ?(?=${CURRENCY}))?`
/** "每月" and " per month" say "/月" and "/month". */
const PER = /(?: ?\/)? ?每 ?| per {1,2}/gi
/** "/月", "每人每节", "/3~4 个起", "/3天2晚" */
const UNITS = String.raw`(?:(?:${PER.source}| ?/ ?)(?:(?:${COUNTED})+|(?:${LETTER})+))+(?: ?起)?`
/** "3房2卫", "12节，含教材": one digit, or a number that counts something. Any other may change the price: "小孩2千", "现5折". */
const NOTE = String.raw`(?:\D|\d(?!\d|\.\d|,\d{3}| ?(?:[/折%百佰千仟万块]|巴仙|percent|[kw]\b))|(?:\d{2,3}(?:[.~-]\d{1,2})?|\d\.\d{1,2}) ?(?!块)(?=${UNIT}))*`

/** The one form of a typed price that names a sum: "RM 3,950/月", "RM 3,950/月，包水电", "RM 1,280（12节）". */
const PRICE = new RegExp(
  String.raw`^(?<lead>${FOR_WHAT})(?<before>${CURRENCY})?[ :]{0,2}(?<amount>${AMOUNT}) ?(?<after>${CURRENCY})?(?<rest> ?起?(?:${UNITS}(?:[,， ](?![x×*])${NOTE}$)?)?(?: ?[包含]${HAN}+)?(?: ?[(（]${NOTE}[)）])?)$`,
  'i',
)

/** "45/hour USD", "300/人（人民币）": what stands behind the unit may be the currency of the sum. */
const CURRENCY_IN_NOTE = /[币¥$€£]|[^单]元|令吉|美金|[^a-z](?:RMB?|MYR|USD|CNY|SGD)(?![a-z])/i

/** Words, currency, amount, words, ... when a text of the app is split by it: "支付 RM 1,280". */
export const SUM_IN_TEXT = new RegExp(String.raw`\b(RM|USD)[ :]*(${AMOUNT})(?![\d~-])`, 'gi')

/** Blanks, digits and signs of a Chinese keyboard as those of an English one, but for the brackets and commas of a note. */
export const toHalfWidth = (text: string): string =>
  text.replace(/[\p{Zs}！-＇＊＋－-￮]|，(?=[\d０-９]{3})/gu, sign => sign.normalize('NFKC')).trim()

/** "1,200.50" as 1200.5; null for what is no amount of 0 or more with at most two decimals. */
export function readAmount(digits: string): number | null {
  return WHOLE_AMOUNT.test(digits) ? Number(digits.replace(/[ ,]/g, '')) : null
}

export function toMoney(amount: number, currency: Currency): Money {
  return { currency, cents: Number.isInteger(amount) ? amount * 100 : Math.round(roundHalfUp(amount, 2) * 100) }
}

/** A typed price in parts: what is said before its sum, the sum, and what it is for. */
export interface TypedPrice {
  lead: string
  sum: Money
  /** "RM 3,950", in digits as they were typed. */
  sumText: string
  /** As it was typed: "每月（每周2节）". */
  rest: string
  /** The same in one form, to be compared and translated: "/月（/周2节）". */
  perUnit: string
}

/**
 * Null for every text that does not plainly name one sum: "面议", "RM 6, 500", "RM 1.2万", "原价RM 299 早鸟价 259". `unnamed` is
 * the currency of a text that names none.
 */
export function readPrice(text: string, unnamed: Currency = 'RM'): TypedPrice | null {
  const plain = toHalfWidth(text).replace(/[.。]$/, '')
  const { lead = '', before, amount = '', after, rest = '' } = PRICE.exec(plain)?.groups ?? {}
  const value = before && after ? null : readAmount(amount)
  if (value === null || CURRENCY_IN_NOTE.test(rest)) return null
  const name = before ?? after
  const currency = name ? (/^[u美]/i.test(name) ? 'USD' : 'RM') : unnamed
  return {
    // "KLIA2RM150"
    lead: lead.replace(/\d$/, '$& '),
    sum: toMoney(value, currency),
    sumText: `${currency} ${amount}`,
    rest: text.trim().slice(plain.length - rest.length, plain.length),
    perUnit: rest.replace(PER, '/'),
  }
}

export const readMoney = (text: string, unnamed?: Currency): Money | null => readPrice(text, unnamed)?.sum ?? null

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
