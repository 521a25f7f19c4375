/** Whether the person may review the open school, and the way to the writing page. */
import { watch, type Ref } from 'vue'
import { stashInstitutionPageSeed } from '@/media/cache/page-seeds'
import { reviewWriteStep } from '@/model/reviews/write-button'
import { showToast } from '@/phone/layers/feedback'
import { pushPage } from '@/phone/pages'
import { fetchReviewEligibility } from '@/records/reviews/review-calls'
import { buildReviewWriteReturnUrl } from '@/session/login-redirect'
import { setPendingReopenInstDetail } from '@/shell/links/hand-off'
import { useReviewEligibility } from '@/ui/reviews/use-review-eligibility'
import { useInstitutionDetail } from '../detail-context'

export function useWriteReview(isWanted: Readonly<Ref<boolean>>) {
  const { id, inst, isActive, isDrawer, requireAccount } = useInstitutionDetail()
  const { eligibility, loadEligibility, currentEligibility } = useReviewEligibility(() => fetchReviewEligibility(id))
  watch(isWanted, wanted => wanted && loadEligibility(), { immediate: true })

  async function goWriteReview(): Promise<void> {
    if (!requireAccount('instDetail.loginReview', goWriteReview)) return
    const step = reviewWriteStep(await currentEligibility())
    if (!isActive.value) return
    if ('refusal' in step) return showToast(step.refusal)
    if (isDrawer) setPendingReopenInstDetail(id)
    stashInstitutionPageSeed(inst.value)
    await pushPage(buildReviewWriteReturnUrl(id, '', step.mode, String(step.reviewId ?? '')))
  }

  return { eligibility, goWriteReview }
}
