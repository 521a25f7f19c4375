import { computed, ref, watchEffect } from 'vue'
import { usePageTimers } from '@/phone/pages'

const ROWS_AT_ONCE = 7
const PAUSE_MS = 120

interface GrowingOptions {
  /** False while another page of a pager is shown. */
  isCurrent?: () => boolean
  /** How many rows fill a screen. */
  screenful?: number
}

/** The rows of a list, a few more at a time, so that the beginning of a long one stands at once. */
export function useGrowingRows<Row>(
  rows: () => readonly Row[],
  { isCurrent = () => true, screenful = ROWS_AT_ONCE }: GrowingOptions = {},
) {
  const { later } = usePageTimers()
  const limit = ref(isCurrent() ? screenful : 0)
  watchEffect(onCleanup => {
    const wanted = isCurrent() ? rows().length : ROWS_AT_ONCE
    if (limit.value < wanted) onCleanup(later(() => (limit.value += ROWS_AT_ONCE), PAUSE_MS))
  })
  return computed(() => rows().slice(0, limit.value))
}
