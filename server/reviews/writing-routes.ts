/** What a family does with its reviews. A request that is repeated because its answer was lost succeeds, and adds nothing. */
import { isDeepStrictEqual } from 'node:util'
import type { FastifyRequest } from 'fastify'
import type { Sent } from '@/base/calls'
import {
  addFollowup,
  addReview,
  addServiceReview,
  confirmRating,
  hideOwnReview,
  restoreOwnReview,
  reviseReview,
  type OfReview,
} from '@/model/reviews/calls'
import type { ReviewBody, ReviewPostedAnswer } from '@/model/reviews/review-answers'
import { canRateOverall } from '@/model/reviews/review-rating'
import { requireUser } from '../core/access'
import { on } from '../core/calls'
import { readInput, wholeNumber } from '../core/input'
import { ApiProblem, notFound, type Texts } from '../core/problem'
import type { Routes } from '../core/services'
import { HubItems } from '../hub/records'
import { Institutions } from '../institutions/records'
import { allowedSteps, followupOf, followupRefusals, isStudentOf, lastReviewOf, reviewRefusal } from './own-reviews'
import { countStars, reviewFigures } from './public-reviews'
import {
  newReview,
  ReviewFollowups,
  Reviews,
  type AuditStatus,
  type Review,
  type ReviewTarget,
  type TranslatedText,
} from './records'
import { readSentFollowup, readSentReview } from './sent-review'
import { translate } from './translations'

/**
 * Serves the calls by which authors write, revise, follow up, hide and restore their reviews and
 * confirm their stars. New reviews of schools and services meet in keepReview; the later steps
 * start from ownReviewOf, which finds the review together with the steps it allows now. A step
 * that isn't allowed is still answered as a success if the stored state is already the one asked
 * for, and is refused otherwise.
 */
const notAllowed = (texts: Texts) => new ApiProblem(409, 'REVIEW_STEP_NOT_ALLOWED', texts)

type Written = TranslatedText & Pick<Review, 'auditStatus'>

/**
 * Lays the sent fields over a copy of the stored ones: if that changes nothing, the request is a
 * repeat. Stored fields that were not sent play no part. With nothing stored, the status is
 * undefined and the answer is false.
 */
function isStoredAsSent(stored: Written | undefined, sent: object, auditStatus: AuditStatus = 'pending'): boolean {
  if (stored?.auditStatus !== auditStatus) return false
  // The translation is not the author's.
  const { contentTranslated, translationStatus } = stored
  // Sent words come with an empty translation, while the stored ones may be translated by now. The
  // two stored values stand last, so they win and a repeat is still recognised.
  return isDeepStrictEqual({ ...stored, ...sent, contentTranslated, translationStatus }, stored)
}

const routes: Routes = (app, { db, media }) => {
  const reviews = db.collection(Reviews)

  /** Nobody moderates the reviews of services. */
  const published = ({ content }: Pick<Review, 'content'>) =>
    ({ ...translate(db, content), auditStatus: 'approved', approvedAt: Date.now() }) satisfies Partial<Review>

  // Earlier versions let some of them wait.
  for (const { id } of reviews.find({ institutionId: null, auditStatus: 'pending' }))
    reviews.update(id, review => Object.assign(review, published(review)))

  // Stores a new review, or accepts one that is there already. A repeat runs into the refusal that
  // the first request caused, such as PENDING, so the refusal is thrown only after the last review
  // has been compared with what was sent.
  function keepReview(
    request: FastifyRequest & { readonly body: Sent<ReviewBody> },
    target: ReviewTarget,
  ): ReviewPostedAnswer {
    const user = requireUser(request)
    const uid = user.id
    const sent = readSentReview(request.body, uid, media)
    const ratingInAvg = canRateOverall(user)
    const isOfSchool = 'institutionId' in target
    const refusal = reviewRefusal(db, uid, target)
    if (!refusal) {
      const isStudentReview = isOfSchool && isStudentOf(db, uid, target.institutionId)
      // For a service, `published` comes after `sent` and replaces its waiting translation. For a
      // school, spreading `false` adds nothing, and the review waits for a moderator.
      const review = newReview({ uid, ...sent, ratingInAvg, isStudentReview, ...(!isOfSchool && published(sent)) })
      // `target` must come last: it overwrites one of the two nulls, so the other one stays null.
      // The search for waiting service reviews relies on `institutionId: null`.
      reviews.insert({ ...review, institutionId: null, hubItemId: null, ...target })
    } else if (!isStoredAsSent(lastReviewOf(db, uid, target), sent, isOfSchool ? 'pending' : 'approved')) {
      throw refusal
    }
    return { needsAudit: isOfSchool, needsConfirmRating: !ratingInAvg }
  }

  on(app, addReview, async request => {
    const { id } = readInput(request.params, { id: wholeNumber() })
    // A school that isn't approved gives the same 404 as one that doesn't exist.
    if (!db.collection(Institutions).count({ id, status: 'approved' })) throw notFound()
    return keepReview(request, { institutionId: id })
  })

  on(app, addServiceReview, async request => {
    const { id } = readInput(request.params, { id: wholeNumber() })
    if (!db.collection(HubItems).count({ id, status: 'online' })) throw notFound()
    return keepReview(request, { hubItemId: id })
  })

  function ownReviewOf(request: FastifyRequest & { readonly params: Sent<OfReview> }) {
    const { id, reviewId } = readInput(request.params, { id: wholeNumber(), reviewId: wholeNumber() })
    // The author and the school are part of the search, so another account's review, or a wrong
    // school in the path, is a 404.
    const review = reviews.first({ id: reviewId, institutionId: id, uid: requireUser(request).id })
    if (!review) throw notFound()
    const followup = followupOf(db, review.id)
    return { institutionId: id, review, followup, ...allowedSteps(review, followup) }
  }

  on(app, reviseReview, async request => {
    const { review, canEdit } = ownReviewOf(request)
    const sent = readSentReview(request.body, review.uid, media, review)
    // This comes before `canEdit`, as a successful edit can use up the right to edit. Only a
    // pending review counts as stored, so a rejected one that is sent again unchanged is still
    // resubmitted.
    if (!isStoredAsSent(review, sent)) {
      if (!canEdit) throw notAllowed(['当前不可修改评价', 'This review cannot be edited now'])
      const resubmitted = reviews.update(review.id, edited => {
        Object.assign(edited, sent, {
          auditStatus: 'pending',
          rejectReasonCode: null,
          rejectReasonCustom: '',
          userResubmitCount: edited.userResubmitCount + 1,
          updatedAt: Date.now(),
        } satisfies Partial<Review>)
      })
      // Takes the review as read before and as updated, and runs after the update, when the stored
      // review no longer names the dropped files.
      media.deleteRemovedFiles(review, resubmitted)
    }
    return { needsAudit: true }
  })

  on(app, addFollowup, async request => {
    const { review, followup, canFollowup } = ownReviewOf(request)
    const sent = readSentFollowup(request.body)
    if (!isStoredAsSent(followup, sent)) {
      // A review has room for one follow-up: once there is one, different words are refused with
      // the message for its status.
      if (followup) throw notAllowed(followupRefusals[followup.auditStatus].message)
      if (!canFollowup) throw notAllowed(['当前不可追加评价', 'A follow-up cannot be added now'])
      const waiting = { auditStatus: 'pending', rejectReasonCode: null, rejectReasonCustom: '' } as const
      db.collection(ReviewFollowups).insert({ ...sent, ...waiting, reviewId: review.id, createdAt: Date.now() })
    }
    return { needsAudit: true }
  })

  on(app, hideOwnReview, async request => {
    const { review, canDelete } = ownReviewOf(request)
    // A review that is hidden already passes both conditions untouched, so hiding twice succeeds
    // and keeps the first moment.
    if (canDelete) reviews.update(review.id, each => (each.hiddenAt = Date.now()))
    else if (review.hiddenAt === null) throw notAllowed(['这条评价不能删除', 'This review cannot be deleted'])
    return {}
  })

  on(app, restoreOwnReview, async request => {
    const { review, canRestore } = ownReviewOf(request)
    // Likewise, restoring a review that isn't hidden changes nothing and succeeds.
    if (canRestore) reviews.update(review.id, each => (each.hiddenAt = null))
    else if (review.hiddenAt !== null) throw notAllowed(['已超过恢复期限', 'Restore period expired'])
    return {}
  })

  /** The stored stars count, not those that are sent along: a moderator may have seen or corrected them. */
  on(app, confirmRating, async request => {
    const { institutionId, review, canConfirmRating } = ownReviewOf(request)
    if (!canRateOverall(requireUser(request))) {
      throw notAllowed(['请先绑定并验证手机号', 'Please bind and verify your phone first'])
    }
    // Confirming again finds `ratingInAvg` set and goes on to the figures without an error.
    if (canConfirmRating) reviews.update(review.id, each => (each.ratingInAvg = true))
    else if (!review.ratingInAvg) throw notAllowed(['这条评价不能补评分', 'This rating cannot be confirmed'])
    // Counted after the update, so the answer includes the stars just confirmed.
    return { stats: reviewFigures(countStars(db, { institutionId })) }
  })
}

export default routes
