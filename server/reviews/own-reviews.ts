/** What a family may still do with its reviews. Those of services can be neither changed nor added to. */
import type { FastifyRequest } from 'fastify'
import { COOLDOWN_DAYS, FOLLOWUP_DAYS, RESTORE_DAYS } from '@/model/reviews/review-answers'
import { requireUser } from '../core/access'
import type { Documents, Stored } from '../core/documents'
import { startOfToday } from '../core/days'
import { DAY_MS } from '../core/limits'
import { ApiProblem, textFor, type Texts } from '../core/problem'
import { Orders } from '../enrollment/records'
import { SystemSettings } from '../system-settings/records'
import { reviewBody } from './public-reviews'
import { ReviewFollowups, Reviews, type Review, type ReviewFollowup, type ReviewTarget } from './records'
import { rejectReasonOf } from './reject-reasons'

/** Whole days until so many have passed; 0 when they have. */
function daysLeft(since: number | null, days: number): number {
  return since === null ? 0 : Math.max(0, Math.ceil((since + days * DAY_MS - Date.now()) / DAY_MS))
}

export function followupOf(db: Documents, reviewId: number): Stored<ReviewFollowup> | undefined {
  return db.collection(ReviewFollowups).first({ reviewId }, '-id')
}

export function allowedSteps(review: Review, followup: ReviewFollowup | undefined) {
  const { institutionId, auditStatus, permanentRejected, userResubmitCount, hiddenAt, approvedAt, ratingInAvg } = review
  const isOpen = institutionId !== null && hiddenAt === null
  const isRejected = auditStatus === 'rejected'
  const canEdit = isOpen && isRejected && !permanentRejected && userResubmitCount === 0
  const followupDaysLeft = auditStatus === 'approved' ? daysLeft(approvedAt, FOLLOWUP_DAYS) : 0
  const restoreDaysLeft = daysLeft(hiddenAt, RESTORE_DAYS)
  return {
    canEdit,
    needsAction: canEdit,
    canFollowup: isOpen && !followup && followupDaysLeft > 0,
    followupDaysLeft,
    canDelete: isOpen && isRejected && !canEdit,
    canRestore: restoreDaysLeft > 0,
    restoreDaysLeft,
    canConfirmRating: !ratingInAvg && !isRejected,
  }
}

/** A review as its author's list shows it. */
export function ownReview(db: Documents, request: FastifyRequest, review: Stored<Review>) {
  const { id, auditStatus, hiddenAt, permanentRejected, userResubmitCount, rejectReasonCode } = review
  const followup = followupOf(db, id)
  return {
    id,
    ...reviewBody(review),
    isAnonymous: review.isAnonymous,
    ratingInAvg: review.ratingInAvg,
    auditStatus,
    status: hiddenAt !== null ? 'hidden' : auditStatus === 'approved' ? 'visible' : auditStatus,
    permanentRejected,
    userResubmitCount,
    isUserDeleted: hiddenAt !== null,
    rejectReasonCode,
    rejectReasonLabel: auditStatus === 'rejected' ? textFor(request, rejectReasonOf(review)) : '',
    ...allowedSteps(review, followup),
    followup: followup && { id: followup.id, content: followup.content, auditStatus: followup.auditStatus },
    followupAuditStatus: followup?.auditStatus ?? '',
  }
}

interface Refusal {
  readonly reason: string
  readonly message: Texts
  readonly rejectReason?: Texts
  readonly [detail: string]: unknown
}

/** Whether the caller may review this now. Each refusal says why, and what can be done instead. */
export function eligibilityAnswer(db: Documents, request: FastifyRequest, target: ReviewTarget) {
  const answer = reviewEligibility(db, requireUser(request).id, target)
  if (!('reason' in answer)) return answer
  const { message, rejectReason, ...details } = answer
  const rejectReasonLabel = rejectReason && textFor(request, rejectReason)
  return { ok: false, ...details, message: textFor(request, message), rejectReasonLabel }
}

/** In the words that the eligibility has for it; null for whoever may write. */
export function reviewRefusal(db: Documents, uid: number, target: ReviewTarget): ApiProblem | null {
  const answer = reviewEligibility(db, uid, target)
  return 'reason' in answer ? new ApiProblem(409, answer.reason || 'ALREADY_REVIEWED', answer.message) : null
}

export function lastReviewOf(db: Documents, uid: number, target: ReviewTarget): Stored<Review> | undefined {
  return db.collection(Reviews).first({ uid, ...target }, '-createdAt')
}

/** Somebody whose payment staff have confirmed. */
export function isStudentOf(db: Documents, uid: number, institutionId: number): boolean {
  const order = { uid, status: 'paid', type: 'institution', productId: String(institutionId) } as const
  return db.collection(Orders).count({ ...order, isPaymentConfirmed: true }) > 0
}

function reviewEligibility(db: Documents, uid: number, target: ReviewTarget): { ok: true } | Refusal {
  const last = lastReviewOf(db, uid, target)
  return (last && refusalAfter(db, last)) ?? dailyRefusal(db, uid, 'institutionId' in target)
}

function refusalAfter(db: Documents, last: Stored<Review>): Refusal | null {
  const followup = followupOf(db, last.id)
  const { canEdit, canFollowup, followupDaysLeft } = allowedSteps(last, followup)
  if (last.auditStatus === 'pending') {
    return { reason: 'PENDING', message: ['评价审核中，请耐心等待', 'Your review is being checked. Please wait'] }
  }
  if (canEdit) {
    const { id, isAnonymous } = last
    return {
      reason: '',
      message: ['评价未通过审核，请修改后重新提交', 'Your review was not approved. Please change it and send it again'],
      canEditReview: true,
      editReviewId: id,
      editableReview: { id, isAnonymous, ...reviewBody(last) },
      rejectReason: rejectReasonOf(last),
    }
  }
  if (canFollowup) {
    const message: Texts = ['您已评价过，可以追加评价', 'You have reviewed this. You can add a follow-up']
    return { reason: '', message, canFollowup, followupReviewId: last.id, followupDaysLeft }
  }
  if (followup && followupDaysLeft > 0) return { ...followupRefusals[followup.auditStatus], followupDaysLeft }
  const mustWait = last.auditStatus === 'rejected' || last.institutionId === null
  const cooldownDaysLeft = mustWait ? daysLeft(last.createdAt, COOLDOWN_DAYS) : 0
  if (!cooldownDaysLeft) return null
  return {
    reason: 'COOLDOWN',
    message: [
      `${COOLDOWN_DAYS} 天内仅可评价一次，请 ${cooldownDaysLeft} 天后再试`,
      `You can review this once in ${COOLDOWN_DAYS} days. Try again in ${cooldownDaysLeft} days`,
    ],
    cooldownDaysLeft,
  }
}

export const followupRefusals: Readonly<Record<ReviewFollowup['auditStatus'], Refusal>> = {
  pending: { reason: 'FOLLOWUP_PENDING', message: ['追评审核中', 'Your follow-up is being checked'] },
  rejected: { reason: 'FOLLOWUP_REJECTED', message: ['追评未通过审核', 'Your follow-up was not approved'] },
  approved: {
    reason: 'FOLLOWUP_DONE',
    message: [`已追加追评（${FOLLOWUP_DAYS} 天内不可再次发布）`, 'You have already added a follow-up'],
  },
}

/** Schools and services have the same limit, each for itself. */
function dailyRefusal(db: Documents, uid: number, isOfSchool: boolean): { ok: true } | Refusal {
  const settings = db.read(SystemSettings)
  const isReached = (count: number, max: number) => settings.reviewRateLimitEnabled && max > 0 && count >= max
  const today = db.collection(Reviews).find({
    uid,
    ...(isOfSchool ? { hubItemId: null } : { institutionId: null }),
    createdAt: { gte: startOfToday() },
  })
  if (isReached(today.length, settings.reviewMaxPerUserPerDay)) {
    const message: Texts = ['今天评价次数已达上限', 'Daily review limit reached']
    return { reason: 'DAILY_REVIEW_LIMIT', message }
  }
  const institutions = new Set(today.map(({ institutionId }) => institutionId))
  if (isOfSchool && isReached(institutions.size, settings.reviewMaxInstitutionsPerUserPerDay)) {
    const message: Texts = ['今天评价机构数已达上限', 'Daily reviewed schools limit reached']
    return { reason: 'DAILY_INSTITUTION_LIMIT', message }
  }
  return { ok: true }
}
