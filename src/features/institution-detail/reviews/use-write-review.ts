/** Whether the person may review the open school, and the way to the writing page. */
import { computed, watch, type Ref } from 'vue'
import { translateMessage } from '@/locale/lookup'
import { stashInstitutionPageSeed } from '@/media/cache/page-seeds'
import { reviewWriteStep } from '@/model/reviews/write-button'
import { showToast } from '@/phone/layers/feedback'
import { pushPage } from '@/phone/pages'
import { fetchReviewEligibility } from '@/records/reviews/review-calls'
import { buildReviewWriteReturnUrl, requireLogin } from '@/session/login-redirect'
import { isLoggedIn } from '@/session/session-store'
import { setPendingReopenInstDetail } from '@/shell/links/hand-off'
import { useLoader } from '@/ui/use-loader'
import { useInstitutionDetail } from '../detail-context'

export function useWriteReview(isWanted: Readonly<Ref<boolean>>) {
  const { id, inst, isActive, isDrawer } = useInstitutionDetail()
  const { data, hasLoaded, hasFailed, refresh } = useLoader(() => fetchReviewEligibility(id))
  const eligibility = computed(() => (!hasFailed.value && data.value) || {})
  watch(isWanted, wanted => wanted && isLoggedIn() && refresh(), { immediate: true })

  async function goWriteReview(): Promise<void> {
    if (!requireLogin(buildReviewWriteReturnUrl(id), translateMessage('instDetail.loginReview'))) return
    // A tap that comes before the answer, or after a failed one, is not refused for that.
    if (!hasLoaded.value || hasFailed.value) await refresh()
    if (!isActive.value) return
    const step = reviewWriteStep(eligibility.value)
    if ('refusal' in step) return showToast(step.refusal)
    if (isDrawer) setPendingReopenInstDetail(id)
    stashInstitutionPageSeed(inst.value)
    await pushPage(buildReviewWriteReturnUrl(id, '', step.mode, String(step.reviewId ?? '')))
  }

  return { eligibility, goWriteReview }
}
