import type { MediaRef } from '@/base/media-ref'
import type { DimensionRatings } from '@/model/reviews/review-rating'
import type { TranslationStatus } from '@/model/reviews/reviews'
import { defineCollection, defineSetting } from '../core/documents'

export type AuditStatus = 'pending' | 'approved' | 'rejected'

/** A text that families write, and the same in the other language. */
export interface TranslatedText {
  content: string
  /** "" for a review without words. */
  contentLang: 'zh' | 'en' | ''
  contentTranslated: string
  translationStatus: TranslationStatus
}

/** Whom a family has reviewed. */
export type ReviewTarget = { readonly institutionId: number } | { readonly hubItemId: number }

export interface Review extends TranslatedText {
  /** One of the two. */
  institutionId: number | null
  hubItemId: number | null
  uid: number
  isAnonymous: boolean
  /** 1 to 5. */
  rating: number
  /** Stars for single things; 0 where none were given. */
  dimensionRatings: Readonly<DimensionRatings>
  /** False until the author has proven a phone number: the words are shown, the stars don't count yet. */
  ratingInAvg: boolean
  /** Set by a moderator; without it, the review has its `usualWeight`. */
  adminWeight: number | null
  /** The author's child is a student of the institution. */
  isStudentReview: boolean
  images: readonly MediaRef[]
  videos: readonly MediaRef[]
  audio: MediaRef | null
  audioDurationSec: number

  auditStatus: AuditStatus
  rejectReasonCode: number | null
  rejectReasonCustom: string
  /** It can't be handed in again. */
  permanentRejected: boolean
  userResubmitCount: number
  /** When its author has hidden it. */
  hiddenAt: number | null

  /** The institution's answer, and a change to it that waits for a moderator. */
  merchantReply: string
  merchantReplyTranslated: string
  merchantRepliedAt: number | null
  merchantReplyPending: string
  merchantReplyPendingAction: 'set' | 'clear' | ''
  merchantReplyPendingAt: number | null
  /** The last change was turned down. */
  merchantReplyRejected?: boolean
  /** Without it, "ready" when there is a translation. */
  merchantReplyTranslationStatus?: TranslationStatus

  createdAt: number
  updatedAt: number
  /** Opens the time for a follow-up. */
  approvedAt: number | null
}

export const Reviews = defineCollection<Review>('reviews', [
  ['uid', 'institutionId'],
  // The published ones of a school or service, the newest first.
  ['institutionId', 'auditStatus', 'hiddenAt', 'createdAt'],
  ['hubItemId', 'auditStatus', 'createdAt'],
  ['hubItemId', 'createdAt'],
  ['merchantReplyPendingAction', 'createdAt'],
  // All that moderators filter and search by.
  [
    'hubItemId',
    'auditStatus',
    'merchantReplyPendingAction',
    'merchantReplyRejected',
    'institutionId',
    'uid',
    'isAnonymous',
    'createdAt',
    'merchantReply',
    'content',
  ],
  // For `countStars`.
  ['auditStatus', 'hiddenAt', 'institutionId', 'hubItemId', 'ratingInAvg', 'adminWeight', 'isStudentReview', 'rating'],
])

/** What a family adds after some weeks; there is one at most. */
export interface ReviewFollowup extends TranslatedText {
  reviewId: number
  auditStatus: AuditStatus
  rejectReasonCode: number | null
  rejectReasonCustom: string
  createdAt: number
}

export const ReviewFollowups = defineCollection<ReviewFollowup>('review-followups', ['reviewId', 'auditStatus'])

/** A school that a family is not asked to review any more. */
export const PendingReviewDismissals = defineCollection<{ uid: number; institutionId: number; removedAt: number }>(
  'pending-review-dismissals',
  ['uid'],
)

/** When staff last cleared all reviews. */
export const ReviewsCleared = defineSetting('reviews-cleared', { at: 0 })

/** Waits for a moderator. */
export function newReview(fields: Pick<Review, 'uid'> & Partial<Review>): Omit<Review, 'institutionId' | 'hubItemId'> {
  const createdAt = fields.createdAt ?? Date.now()
  return {
    isAnonymous: false,
    rating: 5,
    dimensionRatings: { teachers: 0, materials: 0, students: 0, environment: 0 },
    ratingInAvg: true,
    adminWeight: null,
    isStudentReview: false,
    content: '',
    contentLang: '',
    contentTranslated: '',
    translationStatus: 'pending',
    images: [],
    videos: [],
    audio: null,
    audioDurationSec: 0,
    auditStatus: 'pending',
    rejectReasonCode: null,
    rejectReasonCustom: '',
    permanentRejected: false,
    userResubmitCount: 0,
    hiddenAt: null,
    merchantReply: '',
    merchantReplyTranslated: '',
    merchantRepliedAt: null,
    merchantReplyPending: '',
    merchantReplyPendingAction: '',
    merchantReplyPendingAt: null,
    createdAt,
    updatedAt: createdAt,
    approvedAt: null,
    ...fields,
  }
}
