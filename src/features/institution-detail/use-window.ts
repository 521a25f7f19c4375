import { ref, watch } from 'vue'
import { useInstitutionDetail } from './detail-context'

/**
 * Whether a sheet or dialog over the page is open. It closes when the school leaves. Another page may come over both:
 * whoever comes back goes on where they were.
 */
export function useWindow() {
  const { isSettled } = useInstitutionDetail()
  const isOpen = ref(false)
  watch(isSettled, settled => settled || (isOpen.value = false))
  return isOpen
}
