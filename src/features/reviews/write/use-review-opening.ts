import { reactive } from 'vue'
import { t } from '@/locale/lookup'
import type { ReviewEligibility } from '@/model/reviews/review-answers'
import { appendTranscript, formOfReview, type ReviewMode, type ReviewScope } from '@/model/reviews/review-form'
import { showToast } from '@/phone/layers/feedback'
import { goBack, usePage, usePageTimers } from '@/phone/pages'
import { markReviewRejectRead } from '@/records/reviews/reject-marks'
import { fetchHubReviewEligibility, fetchReviewEligibility } from '@/records/reviews/review-calls'
import type { ReviewDraftKeeper } from './use-review-draft'

/** What the writing page is writing. */
export interface ReviewTask {
  readonly scope: ReviewScope
  readonly targetId: number
  mode: ReviewMode
  /** The review that is edited or followed up. */
  reviewId: number
  /** The form is filled and takes input. */
  isOpen: boolean
  /** From the tap on the button until its failure, or after a success for good. */
  submitting: boolean
  /** Of the video, while it is on its way. */
  sentPercent: number
  /** Why the page is about to leave. */
  refusal: string
  rejectHint: string
  resubmitTip: string
}

/** Asks the server what this person may write, and fills the form. A first review may turn into a follow-up. */
export function useReviewOpening(
  scope: ReviewScope,
  targetId: number,
  { form, restoreReviewDraft }: ReviewDraftKeeper,
) {
  const { query, look } = usePage()
  const { laterOnTop } = usePageTimers()
  const task = reactive<ReviewTask>({
    scope,
    targetId,
    mode: scope === 'institution' && (query.mode === 'edit' || query.mode === 'followup') ? query.mode : 'write',
    reviewId: Number(query.reviewId) || 0,
    isOpen: false,
    submitting: false,
    sentPercent: 0,
    refusal: '',
    rejectHint: '',
    resubmitTip: '',
  })

  const askEligibility = (): Promise<ReviewEligibility | null> =>
    (scope === 'hub' ? fetchHubReviewEligibility : fetchReviewEligibility)(targetId).catch(() => null)

  function refuse(text: string): void {
    task.refusal = text
    if (look.front) showToast(text)
    laterOnTop(goBack, 800)
  }

  async function openForm(...draft: Parameters<typeof restoreReviewDraft>): Promise<void> {
    task.isOpen = false
    task.mode = draft[0]
    await restoreReviewDraft(...draft)
    task.isOpen = true
  }

  // For a first review a failed question stops nobody: the server decides when it is sent.
  async function openServiceReview(): Promise<void> {
    const answer = await askEligibility()
    if (answer && !answer.ok) return refuse(answer.message || t('instDetail.cannotReview'))
    await openForm('write')
  }

  async function openSchoolReview(): Promise<void> {
    await openForm('write')
    const answer = await askEligibility()
    // After a quick submission the answer may already be about that review.
    if (!answer || task.submitting) return
    if (answer.canFollowup && answer.followupReviewId) await turnIntoFollowup(answer)
    else if (!answer.ok && !answer.canEditReview) refuse(answer.message || t('instDetail.cannotReview'))
  }

  /** On a slow line the answer comes when somebody is already writing. Their words go along. */
  async function turnIntoFollowup(answer: ReviewEligibility): Promise<void> {
    const words = form.value.content
    form.value.content = ''
    await openFollowup(answer)
    form.value.content = appendTranscript(form.value.content, words)
  }

  async function openFollowup(answer: ReviewEligibility | null): Promise<void> {
    if (!answer) return refuse(t('common.loadFailed'))
    if (answer.reason === 'FOLLOWUP_PENDING') return refuse(answer.message || t('reviewsPage.followupPending'))
    task.reviewId = Number(answer.followupReviewId) || task.reviewId
    const cannotFollowUp = t('reviewWrite.followUpCannotBeAdded')
    if (!answer.canFollowup) return refuse(answer.message || cannotFollowUp)
    if (!task.reviewId) return refuse(cannotFollowUp)
    await openForm('followup')
  }

  async function openEdit(answer: ReviewEligibility | null): Promise<void> {
    if (!answer) return refuse(t('reviewWrite.reviewCouldNotBeLoaded'))
    const { canEditReview, editableReview, message, rejectReasonLabel = '', resubmitTip = '' } = answer
    if (!canEditReview || !editableReview) {
      return refuse(message || t('reviewWrite.editClosed'))
    }
    task.reviewId = editableReview.id
    task.rejectHint = rejectReasonLabel
    task.resubmitTip = resubmitTip
    markReviewRejectRead(editableReview.id, rejectReasonLabel)
    await openForm('edit', formOfReview(editableReview), editableReview.id)
  }

  async function open(): Promise<void> {
    if (task.mode === 'followup') return openFollowup(await askEligibility())
    if (task.mode === 'edit') return openEdit(await askEligibility())
    return scope === 'hub' ? openServiceReview() : openSchoolReview()
  }

  return { task, open }
}
