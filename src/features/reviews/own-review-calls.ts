/** What a person sends about their own reviews. */
import {
  addFollowup,
  addReview,
  addServiceReview,
  confirmRating,
  hideOwnReview,
  restoreOwnReview,
  reviseReview,
} from '@/model/reviews/calls'
import type { MyReviewItem, ReviewBody } from '@/model/reviews/review-answers'
import type { ReviewScope } from '@/model/reviews/review-form'
import { send } from '@/session/auth-request'

type OwnReview = Pick<MyReviewItem, 'id' | 'institutionId'>

const idsOf = ({ id, institutionId }: OwnReview) => ({ id: institutionId, reviewId: id })

export const postReview = (scope: ReviewScope, id: number, body: ReviewBody) =>
  send(scope === 'hub' ? addServiceReview : addReview, { id, ...body })

export const resubmitReview = (review: OwnReview, body: ReviewBody) => send(reviseReview, { ...idsOf(review), ...body })

export const postFollowup = (review: OwnReview, content: string) => send(addFollowup, { ...idsOf(review), content })

export const hideReview = (review: OwnReview) => send(hideOwnReview, idsOf(review))

export const restoreReview = (review: OwnReview) => send(restoreOwnReview, idsOf(review))

export const confirmReviewRating = (review: MyReviewItem) =>
  send(confirmRating, { ...idsOf(review), rating: review.rating })
