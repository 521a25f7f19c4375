/** Reviews as moderators see them, and the calls that decide on them. */
import { errorCodeOf, type ApiError } from '@/api/api-error'
import { requestOf } from '@/api/calls'
import { toList, toRecord, toText, type LooseRecord } from '@/base/fields'
import { parseMediaRefOrKey, type MediaValue } from '@/base/media-ref'
import { formatAuditSubmitter } from '@/model/institution/audit/audit-texts'
import {
  AUDIT_PAGE_SIZE,
  type ReviewAuditFilter,
  type ReviewedSchool,
  type ReviewFiguresAnswer,
} from '@/model/reviews/audit-answers'
import { deleteFollowup, deleteReview, listReviewsToAudit, type SeenReview } from '@/model/reviews/calls'
import { normalizeReviewRecord, type ReviewFollowup, type ReviewRecord } from '@/model/reviews/reviews'
import { notifyInstitutionChanged } from '@/records/institutions/detail-cache'
import { recordInstitutionReviewStats } from '@/records/reviews/review-stats'
import { send } from '@/session/auth-request'
import type { ReviewFiles } from '../shell/use-audit-media'

export interface AuditFollowup extends ReviewFollowup {
  id: number | string
  content: string
  rejectReasonLabel?: string
}

export interface AuditReviewItem extends Omit<ReviewRecord, keyof ReviewFiles>, ReviewFiles, ReviewedSchool {
  followups: AuditFollowup[]
  /** Files were taken away on this phone; the server learns of it with the approval. */
  mediaEdited?: boolean
}

/** One page of them, and the number of all. Without that number they are all. */
export async function fetchAuditReviews(filter: ReviewAuditFilter, q: string, page: number) {
  const offset = (page - 1) * AUDIT_PAGE_SIZE
  const answer = await send(listReviewsToAudit, { scope: 'review', filter, q, offset })
  const reviews = toList(answer.list).map((row): AuditReviewItem => {
    const { institutionId, institutionName, institutionNameEn, institutionDisplayRating } = row
    const review = normalizeReviewRecord(row)!
    return {
      ...review,
      followups: review.followups as AuditFollowup[],
      institutionId,
      institutionName,
      institutionNameEn,
      institutionDisplayRating,
    }
  })
  return { reviews, count: answer.offset === undefined ? undefined : answer.count }
}

export const needsContentAudit = ({ status, auditStatus }: AuditReviewItem) =>
  status === 'pending' || auditStatus === 'pending'
export const isResubmitAuditReview = (review: AuditReviewItem) =>
  needsContentAudit(review) && review.userResubmitCount >= 1
export const hasMedia = ({ images, videos, audioUrl }: ReviewFiles) =>
  images.length + videos.length > 0 || Boolean(audioUrl)

export const schoolOf = ({ institutionName, institutionId }: AuditReviewItem) =>
  institutionName || `机构 #${institutionId}`
/** For a question about it: "双棕语言中心 · UID#12 · Aisha". */
export const nameOfReview = (review: AuditReviewItem) => `${schoolOf(review)} · ${formatAuditSubmitter(review)}`

/** By which calls name a review. */
export const idsOf = ({ institutionId, id }: AuditReviewItem) => ({ id: institutionId, reviewId: id })

/** The paths mark what is busy, and what was typed about it. */
export const reviewPath = (review: AuditReviewItem) => requestOf(deleteReview, idsOf(review)).path
export const followupPath = ({ id }: AuditFollowup) => requestOf(deleteFollowup, { id }).path

/** What a decision on a review is made on. */
export const seenOf = ({ content, rating, adminWeight, userResubmitCount }: AuditReviewItem): SeenReview => ({
  seenReview: { content, rating, adminWeight, userResubmitCount },
})

/** How it is by now, when a decision or a correction was refused because somebody has changed it meanwhile. */
export function newestIn(refusal: unknown): LooseRecord | null {
  return errorCodeOf(refusal) === 'TEXT_CHANGED' ? toRecord((refusal as ApiError).body?.newest) : null
}

/** A refusal tells either the text of the follow-up or what the author's review is made of. */
export function withNewest(review: AuditReviewItem, newest: LooseRecord): AuditReviewItem {
  const [followup, ...others] = review.followups
  if (followup && newest.text !== undefined) {
    return { ...review, followups: [{ ...followup, content: toText(newest.text) }, ...others] }
  }
  const { rating, content, contentTranslated, adminWeight, userResubmitCount, ...record } =
    normalizeReviewRecord(newest)!
  const { images, videos, audioUrl, audioDurationSec } = record
  const files = { images, videos, audioUrl, audioDurationSec }
  return { ...review, rating, content, contentTranslated, adminWeight, userResubmitCount, ...files }
}

/** For requests that change the school's rating: its page and the lists follow. Not every answer tells the new one. */
export async function withNewRating(
  { institutionId }: AuditReviewItem,
  request: Promise<Partial<ReviewFiguresAnswer>>,
) {
  const figures = await request
  if (figures.reviewCount !== undefined) recordInstitutionReviewStats(institutionId, figures)
  notifyInstitutionChanged(institutionId)
}

/** The server knows files by their keys. */
export const fileKey = (file: MediaValue) => parseMediaRefOrKey(file)?.key ?? ''

export function filesToSend({ images, videos, audioUrl, audioDurationSec }: ReviewFiles) {
  return {
    images: images.map(fileKey).filter(Boolean),
    videos: videos.map(fileKey).filter(Boolean),
    audioUrl: fileKey(audioUrl),
    audioDurationSec: audioUrl ? audioDurationSec : 0,
  }
}
