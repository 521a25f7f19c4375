/** A school's reply to a review. Each change waits beside the public reply until a moderator has decided. */
import type { FastifyRequest } from 'fastify'
import type { Sent } from '@/base/calls'
import { countCodePoints } from '@/base/text'
import { REPLY_LENGTH, type MerchantReviewsAnswer } from '@/model/reviews/audit-answers'
import {
  approveReply,
  correctReply,
  deleteReply,
  listReviewsToAnswer,
  rejectReply,
  retryReplyTranslation,
  sendReply,
  translateReply,
  withdrawReply,
  type OfReview,
  type SeenReply,
} from '@/model/reviews/calls'
import { requireUser } from '../core/access'
import { on } from '../core/calls'
import type { Documents } from '../core/documents'
import { optional, readInput, text, wholeNumber } from '../core/input'
import { ApiProblem, forbidden, type Texts } from '../core/problem'
import type { Routes } from '../core/services'
import { sendJson, toJson } from '../core/web/compression'
import { institutionNames } from '../institutions/institution-contents'
import { Institutions } from '../institutions/records'
import {
  alreadyDecided,
  changedMeanwhile,
  changeReview,
  readCorrectedTranslation,
  requireSeenText,
  reviewIsGone,
  schoolReviewOf,
  waitingReply,
} from './moderation'
import { countStars, publicReview, publicReviewParts, publishedReviews, reviewFigures } from './public-reviews'
import type { Review } from './records'
import { replyTranslation, translate } from './translations'

type ReviewRequest = FastifyRequest & { readonly params: Sent<OfReview> }

const NOTHING_WAITS = {
  merchantReplyPending: '',
  merchantReplyPendingAction: '',
  merchantReplyPendingAt: null,
} as const

/** "" removes the reply. */
function publicReply(db: Documents, merchantReply: string): Partial<Review> {
  return {
    merchantReply,
    merchantRepliedAt: merchantReply ? Date.now() : null,
    ...replyTranslation(translate(db, merchantReply)),
  }
}

function readReply(body: Sent<{ content: string }>, max: number): string {
  const { content } = readInput(body, { content: text({ min: 1, max: 4 * max }) })
  if (countCodePoints(content) <= max) return content
  throw new ApiProblem(400, 'REPLY_TOO_LONG', [`回复最多 ${max} 个字`, `At most ${max} characters`])
}

function reviewsToAnswer(db: Documents, institutionId: number): Buffer {
  const published = publishedReviews(db, { institutionId })
  const list = published.map(review => ({ ...publicReview(db, review), ...waitingReply(review) }))
  return toJson({ list, stats: reviewFigures(countStars(db, { institutionId })) } satisfies MerchantReviewsAnswer)
}

const routes: Routes = (app, { db, notices }) => {
  const institutions = db.collection(Institutions)

  // --- the school ----------------------------------------------------------------------------------------------------

  function requireOwnSchool(request: FastifyRequest & { readonly params: Sent<{ id: number | string }> }): number {
    const { id } = readInput(request.params, { id: wholeNumber() })
    if (institutions.get(id)?.merchantUid !== requireUser(request).id) throw forbidden()
    return id
  }

  function reviewToAnswer(request: ReviewRequest) {
    requireOwnSchool(request)
    const review = schoolReviewOf(db, request)
    if (review.auditStatus !== 'approved' || review.hiddenAt !== null) throw reviewIsGone
    return review
  }

  /** Several people may answer for a school. `reply` is what this one sends: the same once more replaces nothing. */
  function requireSeenReply(request: { readonly body: Sent<SeenReply> }, review: Review, reply = ''): void {
    const { seenReply } = readInput(request.body, { seenReply: optional(text({ max: 4 * REPLY_LENGTH.maxCorrected })) })
    const newest = review.merchantReplyPending || review.merchantReply
    if (seenReply === null || ['', reply, seenReply].includes(newest)) return
    throw changedMeanwhile({ merchantReply: review.merchantReply, ...waitingReply(review) })
  }

  const asksFor = (action: 'set' | 'clear', reply = ''): Partial<Review> => ({
    merchantReplyPending: reply,
    merchantReplyPendingAction: action,
    merchantReplyPendingAt: Date.now(),
  })

  on(app, listReviewsToAnswer, async (request, reply) =>
    sendJson(reply, db.keepUntilChange(publicReviewParts, reviewsToAnswer, requireOwnSchool(request))),
  )

  on(app, sendReply, async request => {
    const review = reviewToAnswer(request)
    const reply = readReply(request.body, REPLY_LENGTH.max)
    if (countCodePoints(reply) < REPLY_LENGTH.min) throw tooShort
    requireSeenReply(request, review, reply)
    return waitingReply(changeReview(db, review, asksFor('set', reply)))
  })

  on(app, withdrawReply, async request => {
    const review = reviewToAnswer(request)
    if (!review.merchantReply) throw noReply
    requireSeenReply(request, review)
    return waitingReply(changeReview(db, review, asksFor('clear')))
  })

  // --- moderators ----------------------------------------------------------------------------------------------------

  function decide(request: ReviewRequest & { readonly body: Sent<SeenReply> }, isApproved: boolean) {
    const review = schoolReviewOf(db, request)
    const { id: reviewId, institutionId, merchantReplyPending, merchantReplyPendingAction } = review
    if (!merchantReplyPendingAction) throw alreadyDecided
    // The text that the moderator had on screen; "" for a request to delete the reply.
    const { seenReply } = readInput(request.body, { seenReply: optional(text({ max: 4 * REPLY_LENGTH.max })) })
    if (seenReply !== null && seenReply !== merchantReplyPending) throw sentAnew
    const published = isApproved && publicReply(db, merchantReplyPending)
    changeReview(db, review, { ...published, ...NOTHING_WAITS, merchantReplyRejected: !isApproved })

    const owner = institutions.get(institutionId)?.merchantUid
    if (!owner) return {}
    const [zh, en] =
      merchantReplyPendingAction === 'clear' ? ['删除回复的申请', 'request to delete a reply'] : ['机构回复', 'reply']
    const title: Texts = isApproved
      ? [`${zh}已通过审核`, `Your ${en} is approved`]
      : [`${zh}未通过审核`, `Your ${en} was not approved`]
    const [schoolZh, schoolEn] = institutionNames(db, institutionId)
    const reply = merchantReplyPending || review.merchantReply
    const body: Texts = [`「${schoolZh}」${reply}`, `${schoolEn}: ${reply}`]
    notices.tell(owner, title, body, { type: 'merchant_reply_audit', institutionId, reviewId })
    return {}
  }

  on(app, approveReply, async request => decide(request, true))
  on(app, rejectReply, async request => decide(request, false))

  function changeReply(request: ReviewRequest, changesOf: (review: Review) => Partial<Review>) {
    const review = schoolReviewOf(db, request)
    if (!review.merchantReply) throw noReply
    changeReview(db, review, changesOf(review))
    return {}
  }

  on(app, correctReply, async request =>
    changeReply(request, review => {
      requireSeenText(request.body, review.merchantReply)
      const merchantReply = readReply(request.body, REPLY_LENGTH.maxCorrected)
      const keepsTranslation =
        merchantReply === review.merchantReply || review.merchantReplyTranslationStatus === 'manual'
      return { merchantReply, ...(!keepsTranslation && replyTranslation(translate(db, merchantReply))) }
    }),
  )

  on(app, deleteReply, async request =>
    changeReply(request, ({ merchantReply, merchantReplyPendingAction }) => {
      requireSeenText(request.body, merchantReply)
      return { ...publicReply(db, ''), ...(merchantReplyPendingAction === 'clear' && NOTHING_WAITS) }
    }),
  )

  on(app, translateReply, async request =>
    changeReply(request, ({ merchantReplyTranslated }) =>
      replyTranslation(readCorrectedTranslation(request.body, merchantReplyTranslated)),
    ),
  )

  on(app, retryReplyTranslation, async request =>
    changeReply(request, ({ merchantReply, merchantReplyTranslated }) =>
      merchantReplyTranslated ? {} : replyTranslation(translate(db, merchantReply, { isAskedFor: true })),
    ),
  )
}

const tooShort = new ApiProblem(400, 'REPLY_TOO_SHORT', ['回复至少 2 个字', 'At least 2 characters'])
const sentAnew = new ApiProblem(409, 'REPLY_CHANGED', [
  '机构已修改回复，请重新审核',
  'The school has changed its reply. Please check it again',
])
const noReply = new ApiProblem(409, 'NO_REPLY', ['这条评价没有公开回复', 'This review has no public reply'])

export default routes
