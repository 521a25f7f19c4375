import { toText } from '@/base/fields'
import { roundHalfUp } from '@/base/numbers'
import { amountOf, readAmount, readMoney, SUM_IN_TEXT, toHalfWidth, toMoney, type Currency, type Money } from '../money'

/** The currency that a record names; anything unknown is ringgit. */
export function normalizeTuitionCurrency(value: unknown): Currency {
  return toText(value).toUpperCase() === 'USD' ? 'USD' : 'RM'
}

/** "RM 1,200" to "1,200": amounts stay as they were typed. */
export function stripCurrencyPrefix(price: string): string {
  return price
    .trim()
    .replace(/^(RM|USD|¥|￥)/i, '')
    .trim()
}

/** "RM 1,200", or "" without an amount. */
export function formatPriceWithCurrency(amount: string, currency: Currency): string {
  const text = stripCurrencyPrefix(amount)
  return text && `${currency} ${text}`
}

/** A price or a fee of a school, whose record names the currency once, whatever sign the text begins with. */
export function readTuitionPrice(price: string, currency: Currency): Money | null {
  const text = stripCurrencyPrefix(price)
  // Lists hold thousands, nearly all of them plain.
  const plain = readAmount(text)
  if (plain !== null) return toMoney(plain, currency)
  const money = readMoney(text)
  return money && { currency, cents: money.cents }
}

/** "USD 1,250.50" as 1250.5; 0 for what is no sum. */
export const parsePriceAmount = (price: string): number => amountOf(readTuitionPrice(price, 'RM'))

/** The priced entries of a map of any keys, each price with its currency. */
export function formatPriceMapWithCurrency(
  prices: Readonly<Record<string, string>>,
  currency: Currency,
): Record<string, string> {
  return Object.fromEntries(
    Object.entries(prices)
      .map(([key, amount]) => [key.trim(), formatPriceWithCurrency(amount, currency)])
      .filter(([key, price]) => key && price),
  )
}

export function roundToCents(amount: number): number {
  if (Number.isInteger(amount)) return amount
  return Number.isFinite(amount) ? roundHalfUp(amount, 2) : 0
}

/** 1200 as "1200", 879.1 as "879.1". */
export function formatAmountText(amount: number): string {
  return String(roundToCents(amount))
}

/** "12480.5" as "12,480.5" */
export function groupThousands(amount: string): string {
  return amount.replace(/\B(?=(\d{3}){1,4}(?!\d))/g, ',')
}

/** For plain texts, which have no `HomeCardPriceText`: "RM:2950" as "RM 2,950". */
export function tidyPrices(text: string): string {
  return text.replace(SUM_IN_TEXT, (_, currency: string, amount: string) => {
    return `${currency.toUpperCase()} ${groupThousands(amount)}`
  })
}

/**
 * What somebody has typed as an amount, a fee or a rate, in plain digits: "１,２００.５０" as "1200.5". "" is nothing; null,
 * which a form refuses, is no number of 0 or more with at most two decimals.
 */
export function readTypedAmount(typed: string): string | null {
  const amount = toHalfWidth(typed)
  return amount && (readAmount(amount)?.toString() ?? null)
}

/** For a field that has a currency: "RM 150" as "150". The sign of another currency stays, and the form refuses it. */
export function withoutSign(typed: string, currency: Currency): string {
  const text = toHalfWidth(typed)
  return text.toUpperCase().startsWith(currency) ? text.slice(currency.length).trim() : typed
}

/** Whether a stored price or fee can be charged as it stands: "RM 1,200". Older versions stored whatever was typed. */
export function isPlainAmount(price: string): boolean {
  const amount = stripCurrencyPrefix(price)
  return readAmount(amount) !== null && !amount.includes(' ')
}
