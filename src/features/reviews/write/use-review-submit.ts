/*
 * Sends a new review, an edited one or a follow-up, and leaves the page once that has worked.
 * onSubmit lets one attempt run at a time, and send picks the route by task.mode: a follow-up goes
 * out as text alone, while the other two first settle the rating and upload their media. Form and
 * draft come from the draft keeper and are shared with the rest of the page. A failure saves the
 * draft and frees the button; a success clears the draft and keeps task.submitting true, so
 * nothing can be sent twice.
 */
import { errorCodeOf } from '@/api/api-error'
import { t } from '@/locale/lookup'
import { uploadReviewAudio, uploadReviewImage, uploadReviewVideo } from '@/media/upload/review-uploads'
import { reviewBodyOf } from '@/model/reviews/review-form'
import { reviewLimitText } from '@/model/reviews/review-limits'
import { canRateOverall, overallRatingFromDimensions } from '@/model/reviews/review-rating'
import { showDialog, showToast, type ToastOptions } from '@/phone/layers/feedback'
import { goBack, onPageShow, onPageUnload, usePageTimers } from '@/phone/pages'
import { isSignedInAs } from '@/session/owner/owner-sync'
import { getCurrentUser, getUserOwnerKey } from '@/session/session-store'
import { wordsOf } from '@/ui/use-action'
import { postFollowup, postReview, resubmitReview } from '../own-review-calls'
import type { ReviewDraftKeeper } from './use-review-draft'
import type { ReviewTask } from './use-review-opening'

/**
 * In the argument order of showToast, so that onSubmit can spread it into the call.
 */
type Toast = [text: string, options: ToastOptions]

const awaitingAudit = (text: string): Toast => [text, { duration: 2500 }]
const done = (text: string): Toast => [text, { icon: 'success' }]

export function useReviewSubmit(task: ReviewTask, { form, saveReviewDraftNow, clearReviewDraft }: ReviewDraftKeeper) {
  // Taken once at setup, so that a later change of account is noticed by isGivenUp.
  const owner = getUserOwnerKey()
  const { laterOnTop } = usePageTimers()
  let isPosted = false
  const leaving = new AbortController()
  onPageUnload(() => leaving.abort())

  /** Whoever leaves during the uploads keeps a draft, and has posted nothing. */
  const isGivenUp = () => leaving.signal.aborted || !isSignedInAs(owner)
  // Built at each call, since task.reviewId is filled in only after the server has said which
  // review it is.
  const ownReview = () => ({ institutionId: task.targetId, id: task.reviewId })

  /** It may take many minutes, and ends when the page is left. */
  async function sendVideo(path: string): Promise<{ url: string }> {
    try {
      return await uploadReviewVideo(path, percent => (task.sentPercent = percent), leaving.signal)
    } catch (error) {
      // Leaving is no failure. The empty address marks the video as not uploaded, and send then
      // stops at its isGivenUp check.
      if (leaving.signal.aborted) return { url: '' }
      throw error
    } finally {
      task.sentPercent = 0
    }
  }

  /** One by one. Each address goes into the draft at once, so that another try uploads only the rest. */
  async function ensureReviewMediaUploaded(): Promise<void> {
    async function upload(local: string, remote: string, send: (path: string) => Promise<{ url: string }>) {
      // A file that has its address is not sent again. After giving up, the remaining calls return
      // what they were given, so the loop runs out without further uploads.
      return remote || !local || isGivenUp() ? remote : (await send(local)).url
    }
    const { imageItems, videoItem, voiceDraftPath, audioUrl } = form.value
    for (const image of imageItems) {
      image.remote = await upload(image.local, image.remote, uploadReviewImage)
      saveReviewDraftNow()
    }
    // The items are changed in place, so the new address is in the form when the draft is saved on
    // the next line.
    if (videoItem) videoItem.remote = await upload(videoItem.local, videoItem.remote, sendVideo)
    saveReviewDraftNow()
    // Unlike the items above, audioUrl is a plain string copied out of the form, so the result has
    // to be written back to form.value.
    form.value.audioUrl = await upload(voiceDraftPath, audioUrl, uploadReviewAudio)
    saveReviewDraftNow()
  }

  async function sendFollowup(): Promise<Toast> {
    const { needsAudit } = await postFollowup(ownReview(), form.value.content.trim())
    return needsAudit ? awaitingAudit(t('reviewWrite.followupSubmitted')) : done(t('reviewWrite.followUpPublished'))
  }

  async function sendEdit(): Promise<Toast | null> {
    const onlyOnce = t('reviewWrite.onceYouSend')
    const title = t('reviewWrite.sendYourChanges')
    // The question comes after the uploads. Whoever declines sends nothing, but the addresses are
    // already in the draft, and another try goes straight to the question.
    if (!(await showDialog({ title, text: task.resubmitTip || onlyOnce }))) return null
    const { needsAudit } = await resubmitReview(ownReview(), reviewBodyOf(form.value))
    return needsAudit ? awaitingAudit(t('reviewWrite.publishedReview')) : done(t('common.saved'))
  }

  async function sendNewReview(): Promise<Toast> {
    const { needsAudit, needsConfirmRating } = await postReview(task.scope, task.targetId, reviewBodyOf(form.value))
    // This outranks the audit: when both flags are set, the toast asks about the rating, and stays
    // longer to be read.
    if (needsConfirmRating && task.scope === 'institution') {
      return [t('reviewWrite.publishedNeedConfirmRating'), { duration: 3200 }]
    }
    return (needsAudit ? awaitingAudit : done)(t('reviewWrite.publishedReview'))
  }

  /** Null when nothing was sent. */
  async function send(): Promise<Toast | null> {
    // Returns before the rating and the uploads, because only the text of a follow-up is sent.
    if (task.mode === 'followup') return sendFollowup()
    // Must run before reviewBodyOf reads the form. For these users it replaces any rating that the
    // form already held.
    if (!canRateOverall(getCurrentUser())) form.value.rating = overallRatingFromDimensions(form.value.dimensionRatings)
    await ensureReviewMediaUploaded()
    // The uploads can outlast the page or the session, so this is asked again right before
    // anything is posted.
    if (isGivenUp()) return null
    return task.mode === 'edit' ? sendEdit() : sendNewReview()
  }

  async function onSubmit(): Promise<void> {
    if (task.submitting) return
    if (task.mode === 'followup' && !form.value.content.trim()) return showToast(t('reviewWrite.followupRequired'))
    task.submitting = true
    // The handler returns undefined, so a failure joins the null of a declined or abandoned
    // attempt at the check below.
    const toast = await send().catch((error: unknown) => {
      saveReviewDraftNow()
      showToast(failureText(error))
    })
    if (!toast) return void (task.submitting = false)
    isPosted = true
    clearReviewDraft()
    showToast(...toast)
    leaveWhenPosted()
  }

  // Does nothing before a success, so it can be called each time the page is shown.
  function leaveWhenPosted(): void {
    if (isPosted) laterOnTop(goBack, 500)
  }
  // Another page may have covered this one when it was about to leave.
  onPageShow(leaveWhenPosted)

  return { onSubmit, isPosted: () => isPosted }
}

function failureText(error: unknown): string {
  const message = wordsOf(error)
  // A text for a known limit comes first, then the error's own words, then a general sentence.
  return reviewLimitText(errorCodeOf(error), message) || message || t('common.submitFailed')
}
