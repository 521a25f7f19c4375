import { computed, ref, watchEffect } from 'vue'
import { usePageTimers } from '@/phone/pages'

/** A screenful. */
const ROWS_AT_ONCE = 7
const PAUSE_MS = 120

/** The rows of a pager's page, a few more at a time, so that the beginning of a long list stands at once. */
export function useGrowingRows<Row>(rows: () => readonly Row[], isCurrent: () => boolean) {
  const { later } = usePageTimers()
  const limit = ref(isCurrent() ? ROWS_AT_ONCE : 0)
  watchEffect(onCleanup => {
    const wanted = isCurrent() ? rows().length : ROWS_AT_ONCE
    if (limit.value < wanted) onCleanup(later(() => (limit.value += ROWS_AT_ONCE), PAUSE_MS))
  })
  return computed(() => rows().slice(0, limit.value))
}
