/** What waits for an administrator: the counts of the whole workbench, and the list of reviews. */
import { hubItemPending } from '@/model/hub/hub-fields'
import {
  AUDIT_SEARCH_LENGTH,
  REVIEW_AUDIT_FILTERS,
  type AdminAuditPendingCounts,
  type AuditReviewListAnswer,
  type ReviewAuditFilter,
  type ReviewedSchool,
} from '@/model/reviews/audit-answers'
import { Users } from '../account/records'
import type { Stored } from '../core/documents'
import { oneOf, optional, readInput, text } from '../core/input'
import type { Routes } from '../core/services'
import { HubItems } from '../hub/records'
import { institutionNames } from '../institutions/institution-contents'
import { isWaiting } from '../institutions/institution-workflow'
import { Institutions } from '../institutions/records'
import { IdCardAppeals } from '../learners/records'
import { replyAuditStatus, waitingReply } from './moderation'
import { isStudentOf } from './own-reviews'
import { publicReview, countStars, reviewFigures } from './public-reviews'
import { ReviewFollowups, Reviews, type AuditStatus, type Review, type ReviewFollowup } from './records'
import { rejectReasonOf } from './reject-reasons'
import { translationNotes } from './translations'

/** Older ones are found by the search. */
const MOST_ROWS = 1000

const routes: Routes = (app, { db }) => {
  const reviews = db.collection(Reviews)
  const followups = db.collection(ReviewFollowups)
  const withFollowup = (auditStatus: AuditStatus) => followups.find({ auditStatus }).map(({ reviewId }) => reviewId)

  app.get('/admin/institution-user-reviews/pending-counts', async () => {
    const hubItems = db.collection(HubItems).find().filter(hubItemPending)
    const hubPendingByKey: Record<string, number> = {}
    for (const { module, sub_category } of hubItems) {
      const key = `${module}:${sub_category}`
      hubPendingByKey[key] = (hubPendingByKey[key] ?? 0) + 1
    }
    // Only an approved review has a follow-up, so none is counted twice.
    const followupPending = followups.count({ auditStatus: 'pending' })
    const counts = {
      institutionPending: db.collection(Institutions).find().filter(isWaiting).length,
      hubPending: hubItems.length,
      reviewPending: reviews.count({ hubItemId: null, auditStatus: 'pending' }) + followupPending,
      merchantReplyPending: reviews.count({ merchantReplyPendingAction: ['set', 'clear'] }),
    }
    const appeals = db.collection(IdCardAppeals).count({ status: 'pending' })
    const total = Object.values(counts).reduce((sum, count) => sum + count, appeals)
    return { ...counts, hubPendingByKey, followupPending, total } satisfies AdminAuditPendingCounts
  })

  function keeperOf(filter: ReviewAuditFilter): (review: Stored<Review>) => boolean {
    switch (filter) {
      case 'all':
        return () => true
      case 'approved':
        return ({ auditStatus }) => auditStatus === 'approved'
      case 'pending':
      case 'rejected': {
        const ids = new Set(withFollowup(filter))
        return ({ id, auditStatus }) => auditStatus === filter || ids.has(id)
      }
      case 'replyAll':
        return review => replyAuditStatus(review) !== ''
      case 'replyPending':
        return review => replyAuditStatus(review) === 'pending'
      case 'replyApproved':
        return ({ merchantReply }) => merchantReply !== ''
      case 'replyRejected':
        return review => replyAuditStatus(review) === 'rejected'
    }
  }

  function readSchool(institutionId: number): ReviewedSchool {
    const [institutionName, institutionNameEn] = institutionNames(db, institutionId)
    const { displayRating } = reviewFigures(countStars(db, { institutionId }))
    return { institutionId, institutionName, institutionNameEn, institutionDisplayRating: displayRating }
  }

  const authorOf = ({ uid, isAnonymous }: Review) => (isAnonymous ? undefined : db.collection(Users).get(uid))

  function auditFields(moderated: Review | ReviewFollowup) {
    const { auditStatus, translationStatus } = moderated
    const { provider, error } = translationNotes(translationStatus)
    const rejectReasonLabel = auditStatus === 'rejected' ? rejectReasonOf(moderated)[0] : ''
    return { auditStatus, rejectReasonLabel, translationProvider: provider, translationError: error }
  }

  function rowOf(review: Stored<Review>) {
    const shown = publicReview(db, review)
    const reply = translationNotes(shown.merchantReplyTranslationStatus)
    return {
      ...shown,
      ...auditFields(review),
      ...waitingReply(review),
      phone: authorOf(review)?.phone ?? '',
      status: review.auditStatus === 'approved' ? 'visible' : review.auditStatus,
      // The payment may have been confirmed after the review came.
      isStudentReview:
        review.isStudentReview ||
        (review.auditStatus === 'pending' && isStudentOf(db, review.uid, review.institutionId!)),
      adminWeight: review.adminWeight,
      userResubmitCount: review.userResubmitCount,
      merchantReplyTranslationProvider: reply.provider,
      merchantReplyTranslationError: reply.error,
      followups: followups.find({ reviewId: review.id }).map(followup => ({
        ...followup,
        ...auditFields(followup),
      })),
    }
  }

  app.get('/admin/institution-user-reviews', async ({ query }) => {
    const { filter, q } = readInput(query, {
      filter: optional(oneOf(REVIEW_AUDIT_FILTERS)),
      // A character may take two units.
      q: optional(text({ max: 2 * AUDIT_SEARCH_LENGTH })),
    })
    const schools = new Map<number, ReviewedSchool>()
    function schoolOf({ institutionId }: Review): ReviewedSchool {
      const id = institutionId!
      if (!schools.has(id)) schools.set(id, readSchool(id))
      return schools.get(id)!
    }
    function matches(review: Review): boolean {
      if (!q) return true
      const { institutionId, institutionName, institutionNameEn } = schoolOf(review)
      const texts = [
        String(institutionId),
        institutionName,
        institutionNameEn,
        authorOf(review)?.nickName,
        review.content,
      ]
      return texts.some(each => each?.toLowerCase().includes(q.toLowerCase()))
    }
    const found = reviews
      .find({ hubItemId: null }, { order: '-createdAt' })
      .filter(keeperOf(filter ?? 'all'))
      .filter(matches)
    const list = found.slice(0, MOST_ROWS).map(review => ({ ...rowOf(review), ...schoolOf(review) }))
    return { list, count: found.length } satisfies AuditReviewListAnswer
  })
}

export default routes
