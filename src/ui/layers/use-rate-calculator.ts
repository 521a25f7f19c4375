import { reactive, ref } from 'vue'
import { toNumber } from '@/base/fields'

export type RateCurrency = 'cny' | 'myr'

/** Null for what is no amount. Thousands may be marked: "1,000". */
export function parseAmountInput(text: string | null | undefined): number | null {
  const amount = toNumber((text ?? '').replaceAll(',', ''))
  return amount !== null && amount >= 0 ? amount : null
}

/** "12.5", "3" */
export function formatAmountTrimmed(amount: number | null, decimals = 2): string {
  return amount === null || !Number.isFinite(amount) ? '' : String(Number(amount.toFixed(decimals)))
}

/** Two amounts of which each follows the other while it is typed. `rate` gives the yuan for a ringgit. */
export function useRateCalculator(rate: () => unknown) {
  const amounts = reactive<Record<RateCurrency, string>>({ cny: '', myr: '' })
  /** The one that was typed last. */
  const active = ref<RateCurrency>('cny')

  function enter(currency: RateCurrency, text: string): void {
    active.value = currency
    amounts[currency] = text
    const other = currency === 'cny' ? 'myr' : 'cny'
    const amount = parseAmountInput(text)
    const yuan = toNumber(rate()) ?? 0
    if (amount === null) amounts[other] = ''
    else if (yuan > 0) amounts[other] = formatAmountTrimmed(currency === 'cny' ? amount / yuan : amount * yuan)
  }

  /** For a new rate. */
  function recalculate(): void {
    if (amounts[active.value]) enter(active.value, amounts[active.value])
  }

  return { amounts, active, enter, recalculate }
}
