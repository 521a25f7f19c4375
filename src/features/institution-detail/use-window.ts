import { ref, watch } from 'vue'
import { useInstitutionDetail } from './detail-context'

/** Whether a sheet or dialog over the page is open. It closes when the school leaves. */
export function useWindow() {
  const { isActive } = useInstitutionDetail()
  const isOpen = ref(false)
  watch(isActive, () => (isOpen.value = false))
  return isOpen
}
