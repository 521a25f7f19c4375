/** What a ringgit is worth in yuan: the last known rate at once, then a fresh one. */
import { computed, ref, shallowRef } from 'vue'
import { getAppLocale, t } from '@/locale/lookup'
import { whenDrawn } from '@/phone/device/idle'
import { onPageShow } from '@/phone/pages'
import { isTabShowRefreshDue } from '@/records/list-refresh'
import {
  cacheMyrCnyRate,
  fetchMyrCnyRate,
  formatMonthDayLabel,
  isDateBeforeToday,
  readCachedMyrCnyRate,
  type MyrCnyRate,
} from '@/records/travel/exchange-rate'

const HOUR = 3_600_000

export function useExchangeRate() {
  const known = shallowRef<MyrCnyRate | null>(readCachedMyrCnyRate())
  const lastFailed = ref(false)
  let askedAt = 0

  /** Never rejects: without an answer the old rate stays. */
  async function refresh(): Promise<void> {
    askedAt = Date.now()
    lastFailed.value = false
    try {
      known.value = await fetchMyrCnyRate()
      cacheMyrCnyRate(known.value)
    } catch {
      lastFailed.value = true
      askedAt = 0
    }
  }

  onPageShow(() => {
    if (isTabShowRefreshDue(askedAt, { staleMs: HOUR })) whenDrawn(refresh)
  })

  return {
    rate: computed(() => known.value?.rate ?? ''),
    /** "9月12日", or that a newer rate is on its way; "" when unknown. */
    day: computed(() => {
      const date = known.value?.date
      return isDateBeforeToday(date) ? t('home.pendingUpdate') : formatMonthDayLabel(date, getAppLocale())
    }),
    isLoading: computed(() => !known.value && !lastFailed.value),
    hasFailed: computed(() => !known.value && lastFailed.value),
    refresh,
  }
}

export type ExchangeRateState = ReturnType<typeof useExchangeRate>
