/** What the server answers to moderators, and to a school about its replies. */
import type { ReviewStats } from './ratings'
import type { SentReview } from './review-answers'

/** How much waits for a decision of the staff. */
export interface AdminAuditPendingCounts {
  total?: number
  institutionPending?: number
  hubPending?: number
  /** By "module:sub". */
  hubPendingByKey?: Record<string, number>
  /** A review whose follow-up waits counts here too. */
  reviewPending?: number
  followupPending?: number
  merchantReplyPending?: number
}

export const REVIEW_AUDIT_FILTERS = [
  'all',
  'pending',
  'approved',
  'rejected',
  'replyAll',
  'replyPending',
  'replyApproved',
  'replyRejected',
] as const
export type ReviewAuditFilter = (typeof REVIEW_AUDIT_FILTERS)[number]

export const AUDIT_SEARCH_LENGTH = 64
export const AUDIT_PAGE_SIZE = 50
export const TYPED_REJECT_REASON = { code: 8, maxLength: 20 } as const
/** In characters. A moderator who corrects a reply may make it longer. */
export const REPLY_LENGTH = { min: 2, max: 300, maxCorrected: 500 } as const
export const AUDIT_TEXT_LENGTH = 2000

export interface ReviewedSchool {
  institutionId: number
  institutionName: string
  institutionNameEn: string
  institutionDisplayRating: number
}

export interface AuditReviewListAnswer {
  /** Also for `normalizeReviewRecord`. */
  list: ReviewedSchool[]
  /** On all pages. */
  count: number
  /** Where `list` begins. A server that doesn't say so gives the whole list. */
  offset?: number
}

/** The rating of a school, and the number of its reviews. */
export interface ReviewFiguresAnswer {
  reviewCount: number
  rating: number
  displayRating: number
}

export interface WeightPreviewAnswer {
  current?: ReviewFiguresAnswer
  projected?: ReviewFiguresAnswer
  ratingInAvg?: boolean
}

export interface MerchantReviewsAnswer {
  list: SentReview[]
  stats?: ReviewStats
}

export interface PendingReplyAnswer {
  merchantReplyPending?: string
  merchantReplyAuditStatus?: string
  merchantReplyPendingAt?: number | null
}
