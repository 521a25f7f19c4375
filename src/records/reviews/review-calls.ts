/** Reviews of schools: those that everybody reads, and a person's own. */
import { appendQueryParams } from '@/api/query'
import { publicApiGet } from '@/api/request'
import type { LooseRecord } from '@/base/fields'
import { authApiRequest } from '@/session/auth-request'

/** One page of them, and the figures of all. */
export function fetchInstitutionReviews(
  institutionId: number | string,
  sort = 'latest',
  { limit, offset }: { limit?: number; offset?: number } = {},
) {
  return publicApiGet<LooseRecord>(
    appendQueryParams(`/institutions/public/${institutionId}/reviews`, { sort, limit, offset }),
  )
}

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
  return authApiRequest<LooseRecord>({
    path: appendQueryParams('/institutions/public/my-reviews', { filter: chosen === 'all' ? '' : chosen }),
  })
}
