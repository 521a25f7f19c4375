/** What a moderator does with reviews and follow-ups. Their authors hear of each approval and rejection. */
import type { FastifyRequest } from 'fastify'
import type { Sent } from '@/base/calls'
import { AUDIT_TEXT_LENGTH, TYPED_REJECT_REASON, type ReviewFiguresAnswer } from '@/model/reviews/audit-answers'
import {
  approveFollowup,
  approveReview,
  correctFollowup,
  correctReview,
  deleteFollowup,
  deleteReview,
  previewWeight,
  rejectFollowup,
  rejectReview,
  retryFollowupTranslation,
  retryReviewTranslation,
  translateFollowup,
  translateReview,
  weighReview,
  type EditedFiles,
  type OfFollowup,
  type OfReview,
  type Rejection,
  type SeenReview,
  type SeenText,
} from '@/model/reviews/calls'
import { requireUser } from '../core/access'
import { on } from '../core/calls'
import type { Documents, Stored } from '../core/documents'
import { flag, number, optional, readInput, record, text, wholeNumber } from '../core/input'
import { ApiProblem, type Texts } from '../core/problem'
import type { Routes } from '../core/services'
import { institutionNames } from '../institutions/institution-contents'
import {
  alreadyDecided,
  changedMeanwhile,
  changeReview,
  readCorrectedTranslation,
  requireSeenText,
  reviewIsGone,
  schoolReviewOf,
} from './moderation'
import { countStars, recordFigures, reviewBody } from './public-reviews'
import { ReviewFollowups, Reviews, type Review, type ReviewFollowup, type TranslatedText } from './records'
import { rejectReasonOf } from './reject-reasons'
import { readSentFiles, starsInput, untranslated } from './sent-review'
import { translate } from './translations'

/** What a moderator decides on, and what a colleague may have set. */
const SEEN_FIELDS = [
  'content',
  'rating',
  'adminWeight',
  'userResubmitCount',
] as const satisfies readonly (keyof Review)[]

const weightInputs = { adminWeight: number({ min: 0, max: 5 }), rating: starsInput }

function readRejection(body: Sent<Rejection>) {
  const { code, maxLength } = TYPED_REJECT_REASON
  const { reasonCode } = readInput(body, { reasonCode: wholeNumber({ min: 1, max: code }) })
  // A character may take two units.
  const typed = reasonCode === code && readInput(body, { reasonCustom: text({ min: 1, max: 2 * maxLength }) })
  return {
    auditStatus: 'rejected',
    rejectReasonCode: reasonCode,
    rejectReasonCustom: typed ? typed.reasonCustom : '',
  } as const
}

function waiting<Moderated extends Review | ReviewFollowup>(moderated: Moderated): Moderated {
  if (moderated.auditStatus !== 'pending') throw alreadyDecided
  return moderated
}

function translatedIfNeeded(
  db: Documents,
  { content, contentTranslated }: TranslatedText,
  { isAskedFor = false } = {},
) {
  return contentTranslated ? {} : translate(db, content, { isAskedFor })
}

/** Only what is public is translated, and what a person has translated is never replaced. */
function rewritten(db: Documents, before: Review | ReviewFollowup, content: string): Partial<TranslatedText> {
  if (content === before.content) return {}
  const text = untranslated(content)
  if (content && before.translationStatus === 'manual') return { content, contentLang: text.contentLang }
  return { ...text, ...(before.auditStatus === 'approved' && translate(db, content)) }
}

const routes: Routes = (app, { db, media, notices }) => {
  const reviews = db.collection(Reviews)
  const followups = db.collection(ReviewFollowups)
  const reviewOf = (request: { readonly params: Sent<OfReview> }) => schoolReviewOf(db, request)
  const figuresOf = (institutionId: number): ReviewFiguresAnswer => recordFigures(countStars(db, { institutionId }))

  /** Its author or another moderator may have changed it since this one loaded the list. */
  function requireSeen(request: { readonly body: Sent<SeenReview> }, review: Review): void {
    const { seenReview } = readInput(request.body, { seenReview: optional(record()) })
    const seen = { ...review, ...seenReview }
    if (SEEN_FIELDS.every(name => seen[name] === review[name])) return
    const { adminWeight, userResubmitCount } = review
    throw changedMeanwhile({ ...reviewBody(review), adminWeight, userResubmitCount })
  }

  function waitingAsSeen(request: { readonly params: Sent<OfReview>; readonly body: Sent<SeenReview> }) {
    const review = waiting(reviewOf(request))
    requireSeen(request, review)
    return review
  }

  function editedFiles(request: FastifyRequest & { readonly body: Sent<EditedFiles> }, review: Review) {
    const { mediaEdited } = readInput(request.body, { mediaEdited: optional(flag()) })
    return mediaEdited ? readSentFiles(request.body, requireUser(request).id, media, review) : {}
  }

  function tellAuthor({ id, uid, institutionId }: Stored<Review>, [zh, en]: Texts, decided: Review | ReviewFollowup) {
    const school = institutionNames(db, institutionId!)
    const payload = { type: 'user_review_audit', institutionId, reviewId: id }
    if (decided.auditStatus === 'approved') {
      const body: Texts = [`您对「${school[0]}」的${zh}已公开展示。`, `Your ${en} of ${school[1]} is public now.`]
      notices.tell(uid, [`${zh}已通过审核`, `Your ${en} is approved`], body, payload)
    } else {
      const reason = rejectReasonOf(decided)
      const body: Texts = [`「${school[0]}」驳回原因：${reason[0]}`, `${school[1]}: ${reason[1]}`]
      notices.tell(uid, [`${zh}未通过审核`, `Your ${en} was not approved`], body, payload)
    }
  }

  // --- reviews -------------------------------------------------------------------------------------------------------

  on(app, previewWeight, async request => {
    const review = reviewOf(request)
    const stars = countStars(db, { institutionId: review.institutionId })
    const isCounted = review.auditStatus === 'approved' && review.hiddenAt === null
    const projected = [
      ...stars,
      { ...review, count: isCounted ? -1 : 0 },
      { ...review, ...readInput(request.body, weightInputs), count: 1 },
    ]
    return {
      current: recordFigures(stars),
      projected: recordFigures(projected),
      ratingInAvg: review.ratingInAvg,
    }
  })

  on(app, approveReview, async request => {
    const review = waitingAsSeen(request)
    const approved = changeReview(db, review, {
      ...readInput(request.body, { ...weightInputs, isStudentReview: flag() }),
      ...editedFiles(request, review),
      ...translatedIfNeeded(db, review),
      auditStatus: 'approved',
      approvedAt: Date.now(),
    })
    media.deleteRemovedFiles(review, approved)
    tellAuthor(review, ['评价', 'review'], approved)
    return figuresOf(review.institutionId)
  })

  on(app, weighReview, async request => {
    const review = reviewOf(request)
    if (review.auditStatus !== 'approved') throw notApproved
    requireSeen(request, review)
    changeReview(db, review, readInput(request.body, { ...weightInputs, isStudentReview: flag() }))
    return figuresOf(review.institutionId)
  })

  on(app, rejectReview, async request => {
    const review = waitingAsSeen(request)
    const { permanent } = readInput(request.body, { permanent: optional(flag()) })
    const rejected = changeReview(db, review, {
      ...readRejection(request.body),
      permanentRejected: Boolean(permanent) || review.userResubmitCount > 0,
    })
    tellAuthor(review, ['评价', 'review'], rejected)
    return {}
  })

  on(app, correctReview, async request => {
    const review = reviewOf(request)
    requireSeen(request, review)
    const { rating, content } = readInput(request.body, {
      rating: starsInput,
      content: text({ max: AUDIT_TEXT_LENGTH }),
    })
    const changes = { rating, ...rewritten(db, review, content), ...editedFiles(request, review) }
    media.deleteRemovedFiles(review, changeReview(db, review, changes))
    return figuresOf(review.institutionId)
  })

  on(app, deleteReview, async request => {
    const review = reviewOf(request)
    const { id, institutionId } = review
    db.transaction(() => {
      followups.delete({ reviewId: id })
      reviews.delete({ id })
    })
    media.deleteRemovedFiles(review)
    return { institutionId, ...figuresOf(institutionId) }
  })

  on(app, translateReview, async request => {
    const review = reviewOf(request)
    changeReview(db, review, readCorrectedTranslation(request.body, review.contentTranslated))
    return {}
  })

  on(app, retryReviewTranslation, async request => {
    const review = reviewOf(request)
    changeReview(db, review, translatedIfNeeded(db, review, { isAskedFor: true }))
    return {}
  })

  // --- follow-ups ----------------------------------------------------------------------------------------------------

  function changeFollowup(
    { params }: { readonly params: Sent<OfFollowup> },
    changesOf: (followup: ReviewFollowup) => Partial<ReviewFollowup>,
  ) {
    const { id } = readInput(params, { id: wholeNumber() })
    const changed = followups.update(id, followup => Object.assign(followup, changesOf(followup)))
    if (!changed) throw reviewIsGone
    return changed
  }

  function decided(followup: ReviewFollowup) {
    tellAuthor(reviews.get(followup.reviewId)!, ['追评', 'follow-up'], followup)
    return {}
  }

  function waitingFollowupAsSeen({ body }: { readonly body: Sent<SeenText> }, followup: ReviewFollowup) {
    requireSeenText(body, waiting(followup).content)
    return followup
  }

  on(app, approveFollowup, async request =>
    decided(
      changeFollowup(request, followup => ({
        ...translatedIfNeeded(db, waitingFollowupAsSeen(request, followup)),
        auditStatus: 'approved',
      })),
    ),
  )

  on(app, rejectFollowup, async request =>
    decided(
      changeFollowup(request, followup => ({
        ...waitingFollowupAsSeen(request, followup),
        ...readRejection(request.body),
      })),
    ),
  )

  on(app, correctFollowup, async request => {
    const { content } = readInput(request.body, { content: text({ min: 1, max: AUDIT_TEXT_LENGTH }) })
    changeFollowup(request, followup => {
      requireSeenText(request.body, followup.content)
      return rewritten(db, followup, content)
    })
    return {}
  })

  on(app, translateFollowup, async request => {
    changeFollowup(request, ({ contentTranslated }) => readCorrectedTranslation(request.body, contentTranslated))
    return {}
  })

  on(app, retryFollowupTranslation, async request => {
    changeFollowup(request, followup => translatedIfNeeded(db, followup, { isAskedFor: true }))
    return {}
  })

  /** Gone already is fine: the deletion of its review may be tried again. */
  on(app, deleteFollowup, async ({ params }) => {
    followups.delete(readInput(params, { id: wholeNumber() }))
    return {}
  })
}

const notApproved = new ApiProblem(409, 'NOT_APPROVED', ['该评价尚未通过审核', 'This review is not approved'])

export default routes
