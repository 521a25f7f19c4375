import type { Sent } from '@/base/calls'
import { checkReview, listOwnReviews, listReviews } from '@/model/reviews/calls'
import { RESTORE_DAYS, type ReviewListAnswer } from '@/model/reviews/review-answers'
import type { ReviewSort } from '@/model/reviews/review-sorts'
import { Users } from '../account/records'
import { openToAnyone, requireUser } from '../core/access'
import { on } from '../core/calls'
import type { Documents } from '../core/documents'
import { oneOf, optional, readInput, wholeNumber } from '../core/input'
import { DAY_MS } from '../core/limits'
import { notFound, textFor } from '../core/problem'
import type { Routes } from '../core/services'
import { sendJson, toJson } from '../core/web/compression'
import { institutionNames, readContent } from '../institutions/institution-contents'
import { Institutions, publicInstitutions } from '../institutions/records'
import { ownReview, eligibilityAnswer } from './own-reviews'
import {
  chooseReviews,
  countStars,
  publicReview,
  publicReviewParts,
  reviewFigures,
  reviewSorts,
} from './public-reviews'
import { ReviewFollowups, Reviews } from './records'

function reviewPage(db: Documents, institutionId: number, sort: ReviewSort | null, limit: number, offset: number) {
  const chosen = chooseReviews(db, { institutionId }, { sort, offset, limit: limit + 1 })
  const figures = reviewFigures(countStars(db, { institutionId }))
  // As in the record: where no review is rated, the rating is the one that staff have set.
  const { rating } = (!figures.ratedCount && readContent(db, institutionId, 'published')) || figures
  return toJson({
    list: chosen.slice(0, limit).map(review => publicReview(db, review)),
    hasMore: chosen.length > limit,
    stats: { ...figures, rating, displayRating: rating },
  } satisfies ReviewListAnswer)
}

const routes: Routes = (app, { db, deletion, expiry, media }) => {
  const reviews = db.collection(Reviews)

  deletion.cleanUpBy(uid => {
    const auditStatus = ['pending', 'rejected'] as const
    db.collection(ReviewFollowups).delete({ reviewId: reviews.find({ uid }).map(({ id }) => id), auditStatus })
    reviews.delete({ uid, auditStatus })
    removeFaces(uid)
  })
  // Earlier versions left them.
  const authors = reviews.countBy(['uid'], {})
  for (const { uid } of authors) if (!db.collection(Users).count({ id: uid })) removeFaces(uid)

  /** Of a deleted account the words stay, without a name. A face or a voice would tell whose they are. */
  function removeFaces(uid: number): void {
    const before = reviews.find({ uid }).filter(({ images, videos, audio }) => images.length || videos.length || audio)
    const nothing = { images: [], videos: [], audio: null, audioDurationSec: 0 }
    for (const { id } of before) reviews.update(id, review => Object.assign(review, nothing))
    media.deleteRemovedFiles(before)
  }

  // Its author has deleted it, and could restore it until now.
  expiry.endBy(() => {
    const hiddenAt = { lte: Date.now() - RESTORE_DAYS * DAY_MS }
    const overdue = reviews.find({ auditStatus: 'rejected', hiddenAt })
    const ids = overdue.map(({ id }) => id)
    db.collection(ReviewFollowups).delete({ reviewId: ids })
    reviews.delete({ id: ids })
    media.deleteRemovedFiles(overdue)
  })

  function institutionIdOf(params: Sent<{ id: number | string }>): number {
    const { id } = readInput(params, { id: wholeNumber() })
    if (db.collection(Institutions).get(id)?.status !== 'approved') throw notFound()
    return id
  }

  on(app, listReviews, openToAnyone, async ({ params, query }, reply) => {
    const { sort, limit, offset } = readInput(query, {
      sort: optional(oneOf(reviewSorts)),
      limit: optional(wholeNumber({ min: 1, max: 50 })),
      offset: optional(wholeNumber()),
    })
    const id = institutionIdOf(params)
    return sendJson(
      reply,
      db.keepUntilChange([...publicReviewParts, publicInstitutions], reviewPage, id, sort, limit ?? 10, offset ?? 0),
    )
  })

  on(app, checkReview, async request =>
    eligibilityAnswer(db, request, { institutionId: institutionIdOf(request.params) }),
  )

  on(app, listOwnReviews, async request => {
    const { filter } = readInput(request.query, { filter: optional(oneOf(['pending', 'approved', 'rejected'])) })
    const own = reviews
      .find({ uid: requireUser(request).id, hubItemId: null }, { order: '-createdAt' })
      .map(review => ({
        ...ownReview(db, request, review),
        institutionId: review.institutionId!,
        institutionName: textFor(request, institutionNames(db, review.institutionId!)),
      }))
    const shown = own.filter(review => !review.isUserDeleted)
    const count = (status: string) => shown.filter(({ auditStatus }) => auditStatus === status).length
    return {
      list: own.filter(({ auditStatus }) => !filter || auditStatus === filter),
      totalCount: shown.length,
      pendingCount: count('pending'),
      approvedCount: count('approved'),
      rejectedCount: count('rejected'),
      actionRequiredCount: shown.filter(({ needsAction }) => needsAction).length,
      deletedRejectedCount: own.length - shown.length,
      restoreDays: RESTORE_DAYS,
    }
  })
}

export default routes
