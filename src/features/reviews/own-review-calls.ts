/** What a person sends about their own reviews. */
import type {
  MyReviewItem,
  RatingConfirmedAnswer,
  ReviewBody,
  ReviewPostedAnswer,
} from '@/model/reviews/review-answers'
import type { ReviewScope } from '@/model/reviews/review-form'
import { authApiRequest } from '@/session/auth-request'

type OwnReview = Pick<MyReviewItem, 'id' | 'institutionId'>

const pathOf = ({ id, institutionId }: OwnReview) => `/institutions/public/${institutionId}/reviews/${id}`

export function postReview(scope: ReviewScope, targetId: number, body: ReviewBody) {
  const path = `/${scope === 'hub' ? 'hub' : 'institutions'}/public/${targetId}/reviews`
  return authApiRequest<ReviewPostedAnswer>({ path, method: 'POST', data: { ...body } })
}

export function resubmitReview(review: OwnReview, body: ReviewBody) {
  return authApiRequest<ReviewPostedAnswer>({ path: pathOf(review), method: 'PATCH', data: { ...body } })
}

export function postFollowup(review: OwnReview, content: string) {
  return authApiRequest<ReviewPostedAnswer>({ path: `${pathOf(review)}/followup`, method: 'POST', data: { content } })
}

export function hideReview(review: OwnReview) {
  return authApiRequest<unknown>({ path: `${pathOf(review)}/user-hide`, method: 'POST' })
}

export function restoreReview(review: OwnReview) {
  return authApiRequest<unknown>({ path: `${pathOf(review)}/user-restore`, method: 'POST' })
}

export function confirmReviewRating(review: MyReviewItem) {
  const path = `${pathOf(review)}/confirm-rating`
  return authApiRequest<RatingConfirmedAnswer>({ path, method: 'POST', data: { rating: review.rating } })
}
