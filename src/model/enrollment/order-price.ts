/** The amount in the price text of a line. A family's sum and a promoter's commission both rest on it. */
import { readTypedAmount, type TuitionCurrency } from '../tuition/price'

/** Nothing that is sold here costs more. A price above it is a mistake or an attack. */
export const MAX_ORDER_AMOUNT = 1_000_000

const DOLLARS = /US\s?\$|美元|美金|(^|[^a-z])USD(?![a-z])/gi
const RINGGIT = /令吉|马币|(^|[^a-z])(?:RM|MYR)(?![a-z])/gi
/** Nobody is charged in these. */
const OTHER_CURRENCY = /[¥$€£₩฿元]|人民币|新币|(^|[^a-z])(?:CNY|RMB|SGD|HKD|TWD|EUR|GBP|AUD|THB|IDR|JPY)(?![a-z])/i

/** Each number with the currency beside it, and with a sign that it is negative or the end of a range. */
const NUMBERS =
  /(?<before>RM|USD)?[\s:]*(?<sign>[-−–~至到])?\s*(?<digits>\d+(?:[ ,.]\d+)*)(?=\s*(?<after>RM|USD)?)(?=(?<rest>.*))/g
/** What makes another sum of the number before it: 1.2万, 3k, 1280-1500. */
const GOES_ON = /^\s*(?:[万千百亿]|[kw](?![a-z])|[-−–~至到]\s*\d)/i
/** After "3 800". In "120 365天" the blank parts two numbers. */
const UNIT_OR_END = /^\s*(?:$|\/|起|RM|USD)/

/**
 * What a person reads in a typed price: "RM 3，950/月" is 3,950 ringgit. The amount is 0 where that is not one sum in one
 * of the two currencies: "RM 1.2万", "¥300", "2人 180".
 */
export function readPrice(text: string): { currency: TuitionCurrency; amount: number } {
  const plain = text.normalize('NFKC').replaceAll('单元', '').replace(DOLLARS, '$1USD').replace(RINGGIT, '$1RM')
  const numbers = Array.from(plain.matchAll(NUMBERS), ({ groups }) => groups!)
  const withCurrency = numbers.filter(({ before, after }) => before || after)
  const [sum, another] = withCurrency.length > 0 ? withCurrency : numbers
  const currency = (sum?.before ?? sum?.after ?? /USD/.exec(plain)?.[0]) === 'USD' ? 'USD' : 'RM'
  if (!sum || another || OTHER_CURRENCY.test(plain)) return { currency, amount: 0 }
  const { sign, digits = '', rest = '' } = sum
  const isWhole = !sign && !GOES_ON.test(rest) && (!digits.includes(' ') || UNIT_OR_END.test(rest))
  return { currency, amount: isWhole ? Number(readTypedAmount(digits)) : 0 }
}

/** Only for a price that names a sum can something be ordered; one in words ("面议") has to be asked for. */
export function canBePaid(priceText: string): boolean {
  const { amount } = readPrice(priceText)
  return amount > 0 && amount <= MAX_ORDER_AMOUNT
}
