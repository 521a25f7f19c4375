import { computed, ref, watchEffect } from 'vue'
import { usePageTimers } from '@/phone/pages'

const ROWS_AT_ONCE = 7
const PAUSE_MS = 120

/**
 * The rows of a pager's page, a few more at a time, so that the beginning of a long list stands at once.
 * `screenful` is how many of them fill a screen.
 */
export function useGrowingRows<Row>(rows: () => readonly Row[], isCurrent: () => boolean, screenful = ROWS_AT_ONCE) {
  const { later } = usePageTimers()
  const limit = ref(isCurrent() ? screenful : 0)
  watchEffect(onCleanup => {
    const wanted = isCurrent() ? rows().length : ROWS_AT_ONCE
    if (limit.value < wanted) onCleanup(later(() => (limit.value += ROWS_AT_ONCE), PAUSE_MS))
  })
  return computed(() => rows().slice(0, limit.value))
}
