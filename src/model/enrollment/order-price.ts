/** The amount in the price text of a line. A family's sum and a promoter's commission both rest on it. */

/** "RM:2,950", "2 persons USD 120 / day"; "120 USD"; "每人 180" */
const PRICE_FORMS = [
  /\b(?<currency>RM|USD)\s*:?\s*(?<amount>[\d.]+)/i,
  /(?<amount>[\d.]+)\s*(?<currency>RM|USD)\b/i,
  /(?<amount>[\d.]+)/,
]

export function readPrice(text: string): { currency: string; amount: number } {
  const plain = text.replaceAll(',', '')
  const { currency = 'RM', amount } = PRICE_FORMS.map(form => form.exec(plain)?.groups).find(Boolean) ?? {}
  return { currency: currency.toUpperCase(), amount: Number(amount) || 0 }
}
