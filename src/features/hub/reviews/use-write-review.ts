import { computed } from 'vue'
import { t } from '@/locale/lookup'
import { showToast } from '@/phone/layers/feedback'
import { onPageShow, pushPage, usePage } from '@/phone/pages'
import { fetchHubReviewEligibility } from '@/records/reviews/review-calls'
import { buildReviewWriteReturnUrl, requireLogin } from '@/session/login-redirect'
import { isLoggedIn } from '@/session/session-store'
import { useAction, wordsOf } from '@/ui/use-action'
import { useLoader } from '@/ui/use-loader'

/** Whether the person may review a service, and the way to the writing page. */
export function useWriteReview(hubItemId: number) {
  const { look } = usePage()
  const { act } = useAction()
  const { data, error, hasFailed, refresh } = useLoader(() => fetchHubReviewEligibility(hubItemId))
  const loadEligibility = () => void (isLoggedIn() && refresh())
  onPageShow(loadEligibility)

  const isPending = computed(() => !hasFailed.value && data.value?.reason === 'PENDING')

  /** What the button says. Of all reasons, only a review that is being checked changes its title. */
  const button = computed(() => {
    if (isPending.value) return { eligibility: { reason: 'PENDING' } }
    const message = hasFailed.value ? wordsOf(error.value) : data.value?.message
    const hint = message || t(isLoggedIn() ? 'hubDetail.reviewHint' : 'hubDetail.reviewAfterLogin')
    return { eligibility: {}, hint }
  })

  async function goHubWriteReview(): Promise<void> {
    if (!requireLogin(goHubWriteReview, t('instDetail.loginReview'))) return
    // Without an answer the writing page decides.
    const answer = (await refresh()) ? data.value : undefined
    if (!look.front) return
    if (answer?.reason === 'PENDING') showToast(t('instDetail.reviewSyncWaitToast'))
    else if (answer && !answer.ok) showToast(answer.message || t('instDetail.cannotReview'))
    else void pushPage(buildReviewWriteReturnUrl(hubItemId, 'hub'))
  }

  return { button, loadEligibility, write: () => void act(goHubWriteReview) }
}
