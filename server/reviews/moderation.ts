/** What the routes of moderators and of replying schools share. */
import type { Sent } from '@/base/calls'
import { AUDIT_TEXT_LENGTH } from '@/model/reviews/audit-answers'
import type { OfReview, SeenText, Translation } from '@/model/reviews/calls'
import type { Documents, Stored } from '../core/documents'
import { optional, readInput, text, wholeNumber } from '../core/input'
import { ApiProblem } from '../core/problem'
import { Reviews, type Review } from './records'

type SchoolReview = Stored<Review> & { institutionId: number }

export const alreadyDecided = new ApiProblem(409, 'ALREADY_DECIDED', [
  '该内容已被处理',
  'This has been decided already',
])
export const reviewIsGone = new ApiProblem(404, 'NOT_FOUND', ['该内容已被删除', 'This has been deleted'])

/** The review that the address names. */
export function schoolReviewOf(db: Documents, { params }: { readonly params: Sent<OfReview> }): SchoolReview {
  const { id, reviewId } = readInput(params, { id: wholeNumber(), reviewId: wholeNumber() })
  const review = db.collection(Reviews).first({ id: reviewId, institutionId: id })
  if (!review) throw reviewIsGone
  return { ...review, institutionId: id }
}

export function changeReview(db: Documents, { id }: Stored<Review>, changes: Partial<Review>): Stored<Review> {
  return db.collection(Reviews).update(id, review => Object.assign(review, changes))!
}

/** Of a correction: the text that the moderator's sheet began with. Another moderator may have written a newer one. */
export function requireSeenText(body: Sent<SeenText>, present: string): void {
  const { seenText } = readInput(body, { seenText: optional(text({ max: 2 * AUDIT_TEXT_LENGTH })) })
  if (seenText !== null && seenText !== present.trim()) throw changedMeanwhile({ text: present })
}

/** `newest` is how it is by now, so that a form that is open can go on from there. */
export function changedMeanwhile(newest: object): ApiProblem {
  const texts = ['内容刚刚被修改，请核对后再提交', 'This has just been changed. Please check it again'] as const
  return new ApiProblem(409, 'TEXT_CHANGED', texts, { newest })
}

export function readCorrectedTranslation(body: Sent<Translation>, present: string) {
  requireSeenText(body, present)
  const sent = readInput(body, { contentTranslated: text({ min: 1, max: AUDIT_TEXT_LENGTH }) })
  return { ...sent, translationStatus: 'manual' }
}

export function replyAuditStatus(review: Review): 'pending' | 'rejected' | 'approved' | '' {
  if (review.merchantReplyPendingAction) return 'pending'
  if (review.merchantReplyRejected) return 'rejected'
  return review.merchantReply ? 'approved' : ''
}

/** Only the school and moderators see it. */
export function waitingReply(review: Review) {
  return {
    merchantReplyPending: review.merchantReplyPending,
    merchantReplyPendingAction: review.merchantReplyPendingAction,
    merchantReplyPendingAt: review.merchantReplyPendingAt,
    merchantReplyAuditStatus: replyAuditStatus(review),
  }
}
