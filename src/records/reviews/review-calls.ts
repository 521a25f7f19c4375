/** Reviews of schools and services: those that everybody reads, and a person's own. */
import { appendQueryParams } from '@/api/query'
import { publicApiGet } from '@/api/request'
import type {
  HubReviewListAnswer,
  MyReviewsAnswer,
  ReviewEligibility,
  ReviewListAnswer,
} from '@/model/reviews/review-answers'
import { authApiRequest } from '@/session/auth-request'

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

export function fetchHubReviews(hubItemId: number | string, sort = 'latest') {
  return publicApiGet<HubReviewListAnswer>(appendQueryParams(`/hub/public/${hubItemId}/reviews`, { sort }))
}

export function fetchHubReviewEligibility(hubItemId: number | string) {
  return authApiRequest<ReviewEligibility>({ path: `/hub/public/${hubItemId}/reviews/eligibility` })
}

export function fetchMyReviews(filter = 'all') {
  const chosen = filter.trim()
  return authApiRequest<MyReviewsAnswer>({
    path: appendQueryParams('/institutions/public/my-reviews', { filter: chosen === 'all' ? '' : chosen }),
  })
}
