import { computed } from 'vue'
import type { ReviewEligibility } from '@/model/reviews/review-answers'
import { onPageShow } from '@/phone/pages'
import { isLoggedIn } from '@/session/session-store'
import { useLoader } from '../use-loader'

/** What the signed-in person may write. Asked again on the way back to the page, since they may just have written it. */
export function useReviewEligibility(fetchEligibility: () => Promise<ReviewEligibility>) {
  const { data, isLoading, hasLoaded, hasFailed, refresh } = useLoader(fetchEligibility)
  const eligibility = computed(() => (!hasFailed.value && data.value) || {})

  async function loadEligibility(): Promise<void> {
    if (isLoggedIn()) await refresh()
  }
  onPageShow(() => hasLoaded.value && loadEligibility())

  /** For a tap: one that comes before the answer, or after a failed one, is not refused for that. */
  async function currentEligibility(): Promise<ReviewEligibility> {
    if (!hasLoaded.value || hasFailed.value || isLoading.value) await loadEligibility()
    return eligibility.value
  }

  return { eligibility, loadEligibility, currentEligibility }
}
