import { ref, watchEffect } from 'vue'
import { usePageTimers } from '@/phone/pages'

const DELAYS_MS = [280, 800, 1600, 2800]

/** A list that should have rows and has none is asked for four more times. Rows start the count anew. */
export function useEmptyRefetch(list: { isShownEmpty: () => boolean; hasRows: () => boolean; load: () => unknown }) {
  const { later } = usePageTimers()
  const tries = ref(0)

  function tryAgain(): void {
    tries.value++
    list.load()
  }

  watchEffect(onCleanup => {
    const delay = DELAYS_MS[tries.value]
    if (list.hasRows()) tries.value = 0
    else if (delay && list.isShownEmpty()) onCleanup(later(tryAgain, delay))
  })
}
