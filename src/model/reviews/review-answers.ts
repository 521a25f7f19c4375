/** What the server answers about reviews. The app's calls and the server's routes are both checked against these. */
import type { MediaValue } from '@/base/media-ref'
import type { ReviewStats } from './ratings'
import type { DimensionRatings } from './review-rating'
import type { ReviewRecord } from './reviews'

/** Between two reviews of one school by the same family. */
export const COOLDOWN_DAYS = 30
/** After the approval of a review, for an addition to it. */
export const FOLLOWUP_DAYS = 90
/** For so long a hidden review can be restored. */
export const RESTORE_DAYS = 30

/** What our server sends of every review. `normalizeReviewRecord` reads it, and also what others send under other names. */
export type SentReview = Record<
  keyof Pick<
    ReviewRecord,
    | 'id'
    | 'isAnonymous'
    | 'rating'
    | 'ratingInAvg'
    | 'content'
    | 'contentLang'
    | 'contentTranslated'
    | 'translationStatus'
    | 'images'
    | 'videos'
    | 'audioUrl'
    | 'audioDurationSec'
    | 'createdAt'
    | 'updatedAt'
    | 'isStudentReview'
    | 'merchantReply'
    | 'merchantRepliedAt'
    | 'merchantReplyLang'
    | 'merchantReplyTranslated'
    | 'merchantReplyTranslationStatus'
    | 'followups'
  >,
  unknown
>

export interface ReviewListAnswer {
  list: SentReview[]
  hasMore: boolean
  /** They count all reviews, not only those of this page and sort. */
  stats?: ReviewStats
}

/** Whether the person may write, follow up or edit a review, and why not. Empty for whoever is not signed in. */
export interface ReviewEligibility {
  ok?: boolean
  canFollowup?: boolean
  followupReviewId?: number | string
  canEditReview?: boolean
  editReviewId?: number | string
  editableReview?: EditableReview
  /** Shown before an edit is sent. */
  resubmitTip?: string
  reason?: string
  rejectReasonLabel?: string
  message?: string
  followupDaysLeft?: number
  cooldownDaysLeft?: number
}

/** A service's reviews come all at once. */
export type HubReviewListAnswer = Omit<ReviewListAnswer, 'hasMore'>

/** What an author has written and given. */
interface OwnReviewContent {
  id: number
  rating: number
  content: string
  images: readonly MediaValue[]
  videos: readonly MediaValue[]
  audioUrl: MediaValue
  audioDurationSec: number
}

export interface EditableReview extends OwnReviewContent {
  dimensionRatings: DimensionRatings
  isAnonymous: boolean
}

/** A new or edited review. Its files are named by the address or key that their upload gave. */
export interface ReviewBody {
  rating: number
  dimensionRatings: DimensionRatings
  content: string
  images: string[]
  videos: string[]
  audioUrl: string
  audioDurationSec: number
  isAnonymous: boolean
}

export interface ReviewPostedAnswer {
  needsAudit: boolean
  /** Its stars count once the author has verified a phone number and confirmed them. */
  needsConfirmRating?: boolean
}

/** The school's figures with these stars in them. */
export interface RatingConfirmedAnswer {
  stats?: ReviewStats
}

export interface MyReviewItem extends OwnReviewContent {
  institutionId: number
  institutionName: string
  auditStatus: 'pending' | 'approved' | 'rejected'
  /** "pending", "visible" or another state of the server. */
  status: string
  permanentRejected: boolean
  userResubmitCount: number
  /** Hidden by its author. */
  isUserDeleted: boolean
  canEdit: boolean
  canFollowup: boolean
  canDelete: boolean
  canRestore: boolean
  canConfirmRating: boolean
  restoreDaysLeft: number
  /** Rejected, and may be revised. */
  needsAction: boolean
  rejectReasonLabel: string
  followup?: { auditStatus: string; content: string }
  followupAuditStatus: string
  createdAt: number
  updatedAt: number
}

export interface MyReviewsAnswer {
  list: MyReviewItem[]
  totalCount: number
  pendingCount: number
  approvedCount: number
  rejectedCount: number
  actionRequiredCount: number
  deletedRejectedCount: number
  restoreDays: number
}

/** A school that a family has paid for and not reviewed yet. */
export interface PendingReviewItem {
  institutionId: number
  institutionName: string
  cover: MediaValue
  subtitle: string
  /** It is offered again once it is back: phones dismiss for good what leaves the list. */
  isOffline?: boolean
}

export interface PendingReviewsAnswer {
  /** For `toPendingReviewItem`. */
  items: unknown[]
  /** Schools that are not to be offered again: `{ institutionId, removedAt }` or bare ids. */
  dismissed: unknown[]
  /** When staff last cleared all reviews (ms), or 0. */
  pendingWipeAt?: number
}
