/** Reviews of schools and services: those that everybody reads, and a person's own. */
import { readPublicly } from '@/api/calls'
import { appendQueryParams } from '@/api/query'
import { publicApiGet } from '@/api/request'
import { checkServiceReview, listServiceReviews } from '@/model/hub/calls'
import type { MyReviewsAnswer, ReviewEligibility, ReviewListAnswer } from '@/model/reviews/review-answers'
import type { ReviewSort } from '@/model/reviews/review-sorts'
import { authApiRequest, send } from '@/session/auth-request'

/** One page of them, and the figures of all. */
export function fetchInstitutionReviews(
  institutionId: number | string,
  sort = 'latest',
  { limit, offset }: { limit?: number; offset?: number } = {},
) {
  return publicApiGet<ReviewListAnswer>(
    appendQueryParams(`/institutions/public/${institutionId}/reviews`, { sort, limit, offset }),
  )
}

export function fetchReviewEligibility(institutionId: number | string) {
  return authApiRequest<ReviewEligibility>({ path: `/institutions/public/${institutionId}/reviews/eligibility` })
}

export function fetchHubReviews(id: number | string, sort: ReviewSort = 'latest') {
  return readPublicly(listServiceReviews, { id, sort })
}

export function fetchHubReviewEligibility(id: number | string) {
  return send(checkServiceReview, { id })
}

export function fetchMyReviews(filter = 'all') {
  const chosen = filter.trim()
  return authApiRequest<MyReviewsAnswer>({
    path: appendQueryParams('/institutions/public/my-reviews', { filter: chosen === 'all' ? '' : chosen }),
  })
}
