/** What families, schools and moderators ask about reviews. */
import { call, type NoFields } from '@/base/calls'
import type {
  AdminAuditPendingCounts,
  AuditReviewListAnswer,
  MerchantReviewsAnswer,
  PendingReplyAnswer,
  ReviewAuditFilter,
  ReviewFiguresAnswer,
  WeightPreviewAnswer,
} from './audit-answers'
import type {
  MyReviewsAnswer,
  PendingReviewItem,
  PendingReviewsAnswer,
  RatingConfirmedAnswer,
  ReviewBody,
  ReviewEligibility,
  ReviewListAnswer,
  ReviewPostedAnswer,
} from './review-answers'
import type { ReviewSort } from './review-sorts'

/** Of a school, or of a service. */
interface Target {
  id: number | string
}
/** `id` is that of the school. */
export interface OfReview extends Target {
  reviewId: number | string
}

// --- by families -----------------------------------------------------------------------------------------------------

export const listReviews = call<Target & { sort?: ReviewSort; limit?: number; offset?: number }, ReviewListAnswer>(
  'GET',
  '/institutions/public/:id/reviews',
)
/** Whether the caller may review it. */
export const checkReview = call<Target, ReviewEligibility>('GET', '/institutions/public/:id/reviews/eligibility')
export const addReview = call<Target & ReviewBody, ReviewPostedAnswer>('POST', '/institutions/public/:id/reviews')
export const addServiceReview = call<Target & ReviewBody, ReviewPostedAnswer>('POST', '/hub/public/:id/reviews')

export const listOwnReviews = call<{ filter?: string }, MyReviewsAnswer>('GET', '/institutions/public/my-reviews')
const OWN = '/institutions/public/:id/reviews/:reviewId'
/** Sends a rejected one again. */
export const reviseReview = call<OfReview & ReviewBody, ReviewPostedAnswer>('PATCH', OWN)
export const addFollowup = call<OfReview & { content: string }, ReviewPostedAnswer>('POST', `${OWN}/followup`)
export const hideOwnReview = call<OfReview>('POST', `${OWN}/user-hide`)
export const restoreOwnReview = call<OfReview>('POST', `${OWN}/user-restore`)
/** By an author whose phone number is proven by now: the stars then count. */
export const confirmRating = call<OfReview & { rating: number }, RatingConfirmedAnswer>('POST', `${OWN}/confirm-rating`)

/** The schools that the caller has paid for and not reviewed. */
export const listPendingReviews = call<NoFields, PendingReviewsAnswer>('GET', '/user/pending-reviews')
/** `items` is what the phone would list, `removed` what it isn't to list any more. */
export const mergePendingReviews = call<
  { items: readonly PendingReviewItem[]; removed: readonly { institutionId: number; removedAt: number }[] },
  PendingReviewsAnswer
>('POST', '/user/pending-reviews/sync')

// --- by a school -----------------------------------------------------------------------------------------------------

export const listReviewsToAnswer = call<Target & { sort: 'latest' }, MerchantReviewsAnswer>(
  'GET',
  '/merchant/institutions/:id/reviews',
)
/** The reply that the sender had on screen. When another one has come since, this one is refused. */
export interface SeenReply {
  seenReply: string
}
const OWN_REPLY = '/merchant/institutions/:id/reviews/:reviewId/reply'
/** Both wait for a moderator. */
export const sendReply = call<OfReview & SeenReply & { content: string }, PendingReplyAnswer>('POST', OWN_REPLY)
export const withdrawReply = call<OfReview & SeenReply, PendingReplyAnswer>('DELETE', OWN_REPLY)

// --- by moderators ---------------------------------------------------------------------------------------------------

/** Of everything that waits for an administrator. */
export const countWaiting = call<NoFields, AdminAuditPendingCounts>(
  'GET',
  '/admin/institution-user-reviews/pending-counts',
)
export const listReviewsToAudit = call<
  { scope: 'review'; filter: ReviewAuditFilter; q: string; offset: number },
  AuditReviewListAnswer
>('GET', '/admin/institution-user-reviews')

/** What the moderator had on screen. What somebody has changed since, nobody has looked at. */
export interface SeenReview {
  seenReview: { content: string; rating: number; adminWeight: number | null; userResubmitCount: number }
}
export interface SeenText {
  seenText: string
}
interface Weight {
  adminWeight: number
  rating: number
}
/** The files that are left, when the moderator has changed them. */
export type EditedFiles = Partial<Pick<ReviewBody, 'images' | 'videos' | 'audioUrl' | 'audioDurationSec'>> & {
  mediaEdited?: boolean
}
/** `reasonCustom` is for the code that stands for words of one's own. */
export interface Rejection {
  reasonCode: number
  reasonCustom: string
}
export interface Translation extends SeenText {
  contentTranslated: string
}

const REVIEW = '/admin/institutions/:id/reviews/:reviewId'
export const previewWeight = call<OfReview & Weight, WeightPreviewAnswer>('POST', `${REVIEW}/preview-weight`)
export const approveReview = call<
  OfReview & Weight & { isStudentReview: boolean } & EditedFiles & SeenReview,
  ReviewFiguresAnswer
>('POST', `${REVIEW}/approve`)
/** Of an approved one. */
export const weighReview = call<OfReview & Weight & { isStudentReview: boolean } & SeenReview, ReviewFiguresAnswer>(
  'POST',
  `${REVIEW}/weight`,
)
/** `permanent`: it can't be sent again. */
export const rejectReview = call<OfReview & Rejection & { permanent: boolean } & SeenReview>('POST', `${REVIEW}/reject`)
export const correctReview = call<
  OfReview & { rating: number; content: string } & EditedFiles & SeenReview,
  ReviewFiguresAnswer
>('PATCH', REVIEW)
export const deleteReview = call<OfReview, ReviewFiguresAnswer>('DELETE', REVIEW)
export const translateReview = call<OfReview & Translation>('PUT', `${REVIEW}/translation`)
/** Asks the translator once more. */
export const retryReviewTranslation = call<OfReview>('POST', `${REVIEW}/translation/retry`)

const REPLY = `${REVIEW}/merchant-reply`
export const approveReply = call<OfReview & SeenReply>('POST', `${REPLY}/approve`)
export const rejectReply = call<OfReview & SeenReply>('POST', `${REPLY}/reject`)
export const correctReply = call<OfReview & SeenText & { content: string }>('PUT', REPLY)
export const deleteReply = call<OfReview & SeenText>('DELETE', REPLY)
export const translateReply = call<OfReview & Translation>('PUT', `${REPLY}/translation`)
export const retryReplyTranslation = call<OfReview>('POST', `${REPLY}/translation/retry`)

export interface OfFollowup {
  id: number | string
}
const FOLLOWUP = '/admin/review-followups/:id'
export const approveFollowup = call<OfFollowup & SeenText>('POST', `${FOLLOWUP}/approve`)
export const rejectFollowup = call<OfFollowup & Rejection & SeenText>('POST', `${FOLLOWUP}/reject`)
export const correctFollowup = call<OfFollowup & SeenText & { content: string }>('PATCH', FOLLOWUP)
export const deleteFollowup = call<OfFollowup>('DELETE', FOLLOWUP)
export const translateFollowup = call<OfFollowup & Translation>('PUT', `${FOLLOWUP}/translation`)
export const retryFollowupTranslation = call<OfFollowup>('POST', `${FOLLOWUP}/translation/retry`)
