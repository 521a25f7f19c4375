/** What waits for an administrator: the counts of the whole workbench, and the list of reviews. */
import { hubItemPending } from '@/model/hub/hub-fields'
import {
  AUDIT_PAGE_SIZE,
  AUDIT_SEARCH_LENGTH,
  REVIEW_AUDIT_FILTERS,
  type ReviewAuditFilter,
  type ReviewedSchool,
} from '@/model/reviews/audit-answers'
import { countWaiting, listReviewsToAudit } from '@/model/reviews/calls'
import { Users } from '../account/records'
import { on } from '../core/calls'
import type { Documents, Stored, Where } from '../core/documents'
import { oneOf, optional, readInput, text, wholeNumber } from '../core/input'
import type { Routes } from '../core/services'
import { HubItems } from '../hub/records'
import { institutionNames } from '../institutions/institution-contents'
import { InstitutionContents, Institutions, isWaiting } from '../institutions/records'
import { IdCardAppeals } from '../learners/records'
import { waitingReply } from './moderation'
import { isStudentOf } from './own-reviews'
import { publicReview, countStars, reviewFigures } from './public-reviews'
import { ReviewFollowups, Reviews, type AuditStatus, type Review, type ReviewFollowup } from './records'
import { rejectReasonOf } from './reject-reasons'
import { translationNotes } from './translations'

const routes: Routes = (app, { db }) => {
  const reviews = db.collection(Reviews)
  const followups = db.collection(ReviewFollowups)
  // The ids of reviews with a follow-up in this status, for use as a filter on the reviews, whose
  // own status says nothing about their follow-ups.
  const withFollowup = (auditStatus: AuditStatus) => followups.find({ auditStatus }).map(({ reviewId }) => reviewId)

  on(app, countWaiting, async () => {
    const hubPendingByKey: Record<string, number> = {}
    const kinds = db.collection(HubItems).countBy(['module', 'sub_category', 'status', 'has_pending'])
    for (const { module, sub_category, status, has_pending, count } of kinds) {
      if (!hubItemPending({ status, has_pending: Boolean(has_pending) })) continue
      const key = `${module}:${sub_category}`
      // Several groups can fall on one key, as status and has_pending are not part of it: 3 items
      // waiting in one status and 2 in another of the same sub-category make 5.
      hubPendingByKey[key] = (hubPendingByKey[key] ?? 0) + count
    }
    const waiting = db.collection(Institutions).countBy(['status', 'hasPendingUpdate']).filter(isWaiting)
    // Only an approved review has a follow-up, so none is counted twice.
    const followupPending = followups.count({ auditStatus: 'pending' })
    const counts = {
      institutionPending: sumOf(waiting.map(({ count }) => count)),
      hubPending: sumOf(Object.values(hubPendingByKey)),
      reviewPending: reviews.count({ hubItemId: null, auditStatus: 'pending' }) + followupPending,
      merchantReplyPending: reviews.count({ merchantReplyPendingAction: ['set', 'clear'] }),
    }
    const appeals = db.collection(IdCardAppeals).count({ status: 'pending' })
    // hubPendingByKey and followupPending are left out of the sum, since hubPending and
    // reviewPending already contain them. Appeals appear in the total only: 2 institutions, 5 hub
    // items, 4 reviews, 1 reply and 3 appeals make 15.
    const total = sumOf([...Object.values(counts), appeals])
    return { ...counts, hubPendingByKey, followupPending, total }
  })

  /** What a filter shows: the matches of all of these. None is in two of them. */
  function searchesOf(filter: ReviewAuditFilter): readonly Where<Review>[] {
    const withStatus = (auditStatus: AuditStatus) => ({ hubItemId: null, auditStatus })
    const replyWaits = { merchantReplyPendingAction: ['set', 'clear'] } as const
    const replyRefused = { merchantReplyPendingAction: '', merchantReplyRejected: true } as const
    const replyShown = { ...withStatus('approved'), merchantReply: { gt: '' } }
    switch (filter) {
      case 'all':
        return [{ hubItemId: null }]
      case 'approved':
        return [withStatus('approved')]
      case 'pending':
      case 'rejected': {
        // For 'pending', the first search finds reviews that are pending themselves, the second
        // those with a pending follow-up whose own status is approved or rejected. Leaving the
        // filter's own status out of the second keeps a review that fits both ways from being
        // listed and counted twice.
        const others = AUDIT_STATUSES.filter(status => status !== filter)
        return [withStatus(filter), { id: withFollowup(filter), auditStatus: others }]
      }
      case 'replyAll':
        // The pending action parts the first search from the other three, and
        // merchantReplyRejected parts those from each other. False and null each have a search, so
        // a reply that wasn't refused is found whichever of the two its review holds.
        return [
          replyWaits,
          replyRefused,
          { ...replyShown, merchantReplyPendingAction: '', merchantReplyRejected: false },
          { ...replyShown, merchantReplyPendingAction: '', merchantReplyRejected: null },
        ]
      case 'replyPending':
        return [replyWaits]
      case 'replyApproved':
        // Leaves the pending action open, so a reply already on show is found here even while a
        // change to it waits under 'replyPending'.
        return [replyShown]
      case 'replyRejected':
        return [replyRefused]
    }
  }

  function readSchool(_: Documents, institutionId: number): ReviewedSchool {
    const [institutionName, institutionNameEn] = institutionNames(db, institutionId)
    const { displayRating } = reviewFigures(countStars(db, { institutionId }))
    return { institutionId, institutionName, institutionNameEn, institutionDisplayRating: displayRating }
  }

  // The collections listed are those that the names and the rating are drawn from. If readSchool
  // comes to read another one, add it here, or a change there would not renew the kept answer.
  const schoolOf = ({ institutionId }: Review) =>
    db.keepUntilChange([Institutions, InstitutionContents, Reviews], readSchool, institutionId!)

  // An anonymous author isn't even looked up, so the row carries an empty phone for them, the same
  // as for a user who no longer exists.
  const authorOf = ({ uid, isAnonymous }: Review) => (isAnonymous ? undefined : db.collection(Users).get(uid))

  function auditFields(moderated: Review | ReviewFollowup) {
    const { auditStatus, translationStatus } = moderated
    const { provider, error } = translationNotes(translationStatus)
    const rejectReasonLabel = auditStatus === 'rejected' ? rejectReasonOf(moderated)[0] : ''
    return { auditStatus, rejectReasonLabel, translationProvider: provider, translationError: error }
  }

  // Starts from the review as the public sees it and lays the fields for the audit over it; where
  // names coincide, the later one wins, so the order of the spreads matters. Follow-ups come in
  // whatever status, each with its own audit fields.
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

  /** Of schools, authors and words; none of an anonymous author. */
  async function searchFor(text: string) {
    const words = text.toLowerCase()
    const schools = db.keepUntilChange([Institutions, InstitutionContents], namedSchools)
    const institutionId = schools.filter(({ name }) => name.includes(words)).map(({ id }) => id)
    const uid = await db.collection(Users).findIdsInBackground({}, { containing: { nickName: text } })
    // The author's part demands a review that isn't anonymous. Without that, searching for a
    // nickname would bring up the anonymous reviews of that user and so give away who wrote them.
    return { containing: { content: text }, or: [{ institutionId }, { uid, isAnonymous: false }] }
  }

  on(app, listReviewsToAudit, async ({ query }) => {
    const { filter, q, ...paging } = readInput(query, {
      filter: optional(oneOf(REVIEW_AUDIT_FILTERS)),
      // A character may take two units.
      q: optional(text({ max: 2 * AUDIT_SEARCH_LENGTH })),
      offset: optional(wholeNumber()),
    })
    const offset = paging.offset ?? 0
    // How a page divides among the searches isn't known beforehand, so each one fetches from the
    // top to the end of the page. With a page size of 20 and an offset of 40, each brings up to
    // 60, and rows 40 to 59 are cut from the merged list. An offset within each search would skip
    // rows.
    const end = offset + AUDIT_PAGE_SIZE
    const typed = q ? await searchFor(q) : {}
    const searches = searchesOf(filter ?? 'all').map(where =>
      reviews.findPageInBackground(where, { order: '-createdAt', limit: end, ...typed }),
    )
    const pages = await Promise.all(searches)
    // Each search is sorted only within itself, so the merged list is sorted again; of two reviews
    // from the same moment the higher id comes first.
    const newest = pages.flatMap(({ found }) => found).sort((a, b) => b.createdAt - a.createdAt || b.id - a.id)
    // The rows are cut out before rowOf runs, as it makes further lookups for each review. The
    // counts can simply be added because no review matches two searches of one filter.
    return {
      list: newest.slice(offset, end).map(review => ({ ...rowOf(review), ...schoolOf(review) })),
      count: sumOf(pages.map(({ count }) => count)),
      offset,
    }
  })
}

/**
 * Puts the id and the names of a school into one lower-case string, so that a single includes()
 * covers them all: '12' finds the schools 12 and 112. The line breaks keep a match from running
 * from the end of one name into the next.
 */
const namedSchools = (db: Documents) =>
  db
    .collection(Institutions)
    .findIds()
    .map(id => ({ id, name: [id, ...institutionNames(db, id)].join('\n').toLowerCase() }))

const sumOf = (counts: readonly number[]) => counts.reduce((sum, count) => sum + count, 0)
const AUDIT_STATUSES: readonly AuditStatus[] = ['pending', 'approved', 'rejected']

export default routes
