/** What the button under a list of reviews says and does. Title, subtitle and tap each have an order of their own. */
import { t } from '@/locale/lookup'
import { COOLDOWN_DAYS, FOLLOWUP_DAYS, type ReviewEligibility } from './review-answers'

/**
 * These three reasons outrank the flags: PENDING with `canEditReview` set still reads as pending.
 * FOLLOWUP_REJECTED has no title of its own, so the flags choose it.
 */
export function reviewGoBtnTitle({ reason, canEditReview, canFollowup }: ReviewEligibility): string {
  if (reason === 'PENDING') return t('instDetail.reviewPending')
  if (reason === 'FOLLOWUP_PENDING') return t('instDetail.followupPending')
  if (reason === 'FOLLOWUP_DONE') return t('instDetail.followupDoneTitle')
  if (canEditReview) return t('instDetail.editReview')
  return t(canFollowup ? 'instDetail.addFollowup' : 'instDetail.writeReview')
}

/**
 * Unlike the title, this looks at editing before the follow-up reasons, so a rejected review shows
 * why it was rejected even while `reason` is FOLLOWUP_PENDING.
 */
export function reviewGoBtnSub(eligibility: ReviewEligibility): string {
  const { reason, canEditReview, canFollowup, rejectReasonLabel, message } = eligibility
  if (reason === 'PENDING') return t('instDetail.reviewPendingSub')
  if (canEditReview && rejectReasonLabel) return t('instDetail.rejectPrefix', { reason: rejectReasonLabel })
  if (canEditReview) return message || t('instDetail.resubmitReview')
  if (reason === 'FOLLOWUP_PENDING') return t('instDetail.followupPendingSub')
  // `canFollowup` goes first: FOLLOWUP_REJECTED shows its own line only when no follow-up is open.
  if (canFollowup || reason === 'COOLDOWN') return reviewEligibilityHint(eligibility)
  if (reason === 'FOLLOWUP_DONE') return t('instDetail.followupDoneMsg')
  if (reason === 'FOLLOWUP_REJECTED') return t('instDetail.followupRejected')
  return t(reason === 'APPROVED' ? 'instDetail.cannotEdit' : 'instDetail.writeReviewHint')
}

export function reviewGoBtnArrow({ reason }: ReviewEligibility): string {
  return t(reason === 'PENDING' ? 'instDetail.reviewGoDone' : 'instDetail.reviewGo')
}

function reviewEligibilityHint(eligibility: ReviewEligibility): string {
  const { reason, canFollowup, followupDaysLeft, cooldownDaysLeft, message } = eligibility
  if (reason === 'DAILY_REVIEW_LIMIT') return t('instDetail.dailyReviewLimit')
  if (reason === 'DAILY_INSTITUTION_LIMIT') return t('instDetail.dailyInstitutionLimit')
  if (reason === 'COOLDOWN') return t('instDetail.reviewCooldown', { days: COOLDOWN_DAYS, left: cooldownDaysLeft ?? 0 })
  // An empty text is falsy, which lets `reviewWriteStep` fall back to its general refusal.
  if (!canFollowup) return message ?? ''
  // Zero days left and an absent count both give the text without numbers.
  if (!followupDaysLeft) return t('instDetail.followupWindow')
  return t('instDetail.followupWindowDays', { days: FOLLOWUP_DAYS, left: followupDaysLeft })
}

/** For somebody who is signed in: how the writing page opens, or the toast that says why it doesn't. */
export function reviewWriteStep(
  eligibility: ReviewEligibility,
): { refusal: string } | { mode?: 'followup' | 'edit'; reviewId?: number | string } {
  // The blocking reasons come before the modes, so no flag opens the page while one of them holds.
  const { ok, reason, message, canFollowup, followupReviewId, canEditReview, editReviewId } = eligibility
  if (reason === 'PENDING') return { refusal: t('instDetail.reviewSyncWaitToast') }
  if (reason === 'FOLLOWUP_PENDING') return { refusal: message || t('instDetail.followupPending') }
  if (reason === 'FOLLOWUP_DONE') return { refusal: t('instDetail.followupDoneMsg') }
  // A mode needs its id as well as its flag; lacking either, the next line is tried. With both
  // modes possible, the follow-up wins.
  if (canFollowup && followupReviewId) return { mode: 'followup', reviewId: followupReviewId }
  if (canEditReview && editReviewId) return { mode: 'edit', reviewId: editReviewId }
  // An empty object opens the page without mode or id.
  return ok ? {} : { refusal: reviewEligibilityHint(eligibility) || t('instDetail.cannotReview') }
}
