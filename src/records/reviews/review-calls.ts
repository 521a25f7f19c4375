/** Reviews of schools and services: those that everybody reads, and a person's own. */
import { readPublicly } from '@/api/calls'
import { checkServiceReview, listServiceReviews } from '@/model/hub/calls'
import { checkReview, listOwnReviews, listReviews } from '@/model/reviews/calls'
import type { ReviewSort } from '@/model/reviews/review-sorts'
import { send } from '@/session/auth-request'

/** One page of them, and the figures of all. */
export function fetchInstitutionReviews(
  id: number | string,
  sort: ReviewSort = 'latest',
  { limit, offset }: { limit?: number; offset?: number } = {},
) {
  return readPublicly(listReviews, { id, sort, limit, offset })
}

export function fetchReviewEligibility(id: number | string) {
  return send(checkReview, { id })
}

export function fetchHubReviews(id: number | string, sort: ReviewSort = 'latest') {
  return readPublicly(listServiceReviews, { id, sort })
}

export function fetchHubReviewEligibility(id: number | string) {
  return send(checkServiceReview, { id })
}

export function fetchMyReviews(filter = 'all') {
  const chosen = filter.trim()
  return send(listOwnReviews, { filter: chosen === 'all' ? '' : chosen })
}
