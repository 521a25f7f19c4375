/** A person's own reviews of schools. */
import { appendQueryParams } from '../api/query'
import { authApiRequest } from '../session/auth-request'

/** Whether the person may write, follow up or edit a review of this school, and why not. */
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

export function fetchReviewEligibility(institutionId: number | string) {
  return authApiRequest<ReviewEligibility>({ path: `/institutions/public/${institutionId}/reviews/eligibility` })
}

export function fetchMyReviews(filter = 'all') {
  const chosen = filter.trim()
  return authApiRequest({
    path: appendQueryParams('/institutions/public/my-reviews', { filter: chosen === 'all' ? '' : chosen }),
  })
}
