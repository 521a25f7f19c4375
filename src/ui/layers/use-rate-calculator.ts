import { reactive, ref } from 'vue'
import { toNumber } from '@/base/fields'

export type RateCurrency = 'cny' | 'myr'

/** Null for what is no amount. Thousands may be marked: "1,000". */
function parseAmountInput(text: string | null | undefined): number | null {
  const amount = toNumber((text ?? '').replaceAll(',', ''))
  return amount !== null && amount >= 0 ? amount : null
}

/** "12.5", "3" */
function formatAmountTrimmed(amount: number | null, decimals = 2): string {
  return amount === null || !Number.isFinite(amount) ? '' : String(Number(amount.toFixed(decimals)))
}

/** Two amounts of which each follows the other while it is typed. `rate` gives the yuan for a ringgit. */
export function useRateCalculator(rate: () => unknown) {
  const amounts = reactive<Record<RateCurrency, string>>({ cny: '', myr: '' })
  /** The one that was typed last. */
  const active = ref<RateCurrency>('cny')

  /** What this field's amount is in the other currency; "" without an amount or a rate. */
  function converted(currency: RateCurrency): string {
    const amount = parseAmountInput(amounts[currency])
    const yuan = toNumber(rate()) ?? 0
    if (amount === null || yuan <= 0) return ''
    return formatAmountTrimmed(currency === 'cny' ? amount / yuan : amount * yuan)
  }

  function enter(currency: RateCurrency, text: string): void {
    active.value = currency
    amounts[currency] = text
    const result = converted(currency)
    if (result || parseAmountInput(text) === null) amounts[currency === 'cny' ? 'myr' : 'cny'] = result
  }

  /** For a new rate. */
  function recalculate(): void {
    const typed = active.value === 'myr' && amounts.myr ? 'myr' : 'cny'
    if (amounts[typed]) enter(typed, amounts[typed])
  }

  return { amounts, active, enter, recalculate, converted }
}
