/*
 * Holds the review state of a school and derives from it whether the form is under review and how
 * long a submission can be withdrawn. Each answer replaces the whole state, so a field that it
 * lacks falls back to its default instead of keeping its former value.
 */
import { computed, shallowRef } from 'vue'
import { toText } from '@/base/fields'
import { WITHDRAW_MINUTES, type AuditState } from '@/model/institution/audit/editor-answers'

function readReviewState(item: Partial<AuditState> = {}, fallbackStatus = 'draft'): AuditState {
  return {
    status: toText(item.status) || fallbackStatus,
    hasPendingUpdate: Boolean(item.hasPendingUpdate),
    rejectReason: toText(item.rejectReason),
    submittedAt: item.submittedAt || null,
    reviewOpenedAt: item.reviewOpenedAt || null,
    withdrawDeadlineAt: item.withdrawDeadlineAt || null,
    isOwnSubmission: item.isOwnSubmission !== false,
  }
}

function isUnderReview({ status, hasPendingUpdate }: AuditState): boolean {
  return status === 'pending' || (status === 'approved' && hasPendingUpdate)
}

/** Rounded up; 0 when the submission can't be withdrawn. */
export function minutesLeftToWithdraw(state: AuditState, now: number): number {
  const { reviewOpenedAt, withdrawDeadlineAt, submittedAt, isOwnSubmission } = state
  if (!isUnderReview(state) || reviewOpenedAt || !isOwnSubmission) return 0
  // A missing time becomes NaN, like an unreadable one. No comparison with NaN is true, so the
  // result is 0.
  const timeOf = (time: string | null) => new Date(time ?? NaN).getTime()
  const deadline = withdrawDeadlineAt ? timeOf(withdrawDeadlineAt) : timeOf(submittedAt) + WITHDRAW_MINUTES * 60_000
  // A deadline 61 seconds away gives 2, and one that is reached exactly gives 0.
  return now < deadline ? Math.ceil((deadline - now) / 60_000) : 0
}

/** The page copies what the server answers, and never decides a status itself. */
export function createReview() {
  const review = shallowRef(readReviewState())
  return {
    review,
    isReviewLocked: computed(() => isUnderReview(review.value)),
    applyAuditState(item: Partial<AuditState> | undefined, fallbackStatus?: string): void {
      review.value = readReviewState(item, fallbackStatus)
    },
  }
}
