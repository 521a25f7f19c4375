/** The amount in the price text of a line. A family's sum and a promoter's commission both rest on it. */

/** "RM:2,950", "2 persons USD 120 / day"; "120 USD"; "每人 180" */
const PRICE_FORMS = [
  /\b(?<currency>RM|USD)\s*:?\s*(?<amount>[\d.]+)/i,
  /(?<amount>[\d.]+)\s*(?<currency>RM|USD)\b/i,
  /(?<amount>[\d.]+)/,
]

const NEGATIVE_PRICE = /(?:^|RM|USD)\s*:?\s*[-−–]\s*\d/i

/** Nothing that is sold here costs more. A price above it is a mistake or an attack. */
export const MAX_ORDER_AMOUNT = 1_000_000

export function readPrice(text: string): { currency: string; amount: number } {
  const plain = text.replaceAll(',', '')
  const { currency = 'RM', amount } = PRICE_FORMS.map(form => form.exec(plain)?.groups).find(Boolean) ?? {}
  return { currency: currency.toUpperCase(), amount: NEGATIVE_PRICE.test(plain) ? 0 : Number(amount) || 0 }
}

/** Only for a price that names a sum can something be ordered; one in words ("面议") has to be asked for. */
export function canBePaid(priceText: string): boolean {
  const { amount } = readPrice(priceText)
  return amount > 0 && amount <= MAX_ORDER_AMOUNT
}
