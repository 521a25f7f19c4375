import { ref, watch } from 'vue'
import { useInstitutionDetail } from './detail-context'

const STAGE_MS = 20

/** 0 while the page slides in, then up to `last`: sections that join one by one don't hold up a finger. */
export function useStagesAfterSlide(last: number) {
  const { isSettled } = useInstitutionDetail()
  const stage = ref(0)
  watch(
    isSettled,
    (settled, _, onCleanup) => {
      stage.value = settled ? 1 : 0
      if (!settled) return
      const timer = setInterval(() => ++stage.value >= last && clearInterval(timer), STAGE_MS)
      onCleanup(() => clearInterval(timer))
    },
    { immediate: true },
  )
  return stage
}
