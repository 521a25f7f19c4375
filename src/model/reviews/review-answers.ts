/** What the server answers about reviews. The app's calls and the server's routes are both checked against these. */
import type { ReviewStats } from './ratings'

export interface ReviewListAnswer {
  /** For `normalizeReviewRecord`. */
  list: unknown[]
  hasMore: boolean
  /** Of all reviews, not only of this page and sort. */
  stats?: ReviewStats
}

/** Whether the person may write, follow up or edit a review, and why not. Empty for whoever is not signed in. */
export interface ReviewEligibility {
  ok?: boolean
  canFollowup?: boolean
  followupReviewId?: number | string
  canEditReview?: boolean
  editReviewId?: number | string
  reason?: string
  rejectReasonLabel?: string
  message?: string
  followupDaysLeft?: number
  cooldownDaysLeft?: number
}

/** A service's reviews come all at once. */
export type HubReviewListAnswer = Omit<ReviewListAnswer, 'hasMore'>
