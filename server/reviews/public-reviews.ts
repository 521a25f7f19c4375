/** What everybody may read of the reviews, and the figures that they amount to. */
import { formatAuditTimestamp } from '@/model/institution/review/audit-texts'
import { computeWeightedDisplayRating } from '@/model/reviews/ratings'
import { reviewSortTabs, type ReviewSort } from '@/model/reviews/review-sorts'
import { Users } from '../account/records'
import type { Documents, Stored } from '../core/documents'
import { Reviews, ReviewFollowups, type Review, type ReviewTarget, type TranslatedText } from './records'

export const reviewSorts = reviewSortTabs().map(({ key }) => key)

const GOOD = 4
const LOW = 2

/** The published reviews of one target, or of all. The newest come first. */
export function publishedReviews(db: Documents, target?: ReviewTarget): Stored<Review>[] {
  return db.collection(Reviews).find({ ...target, auditStatus: 'approved', hiddenAt: null }, { order: '-createdAt' })
}

export function reviewFigures(reviews: readonly Review[]) {
  // Counted, a review of weight 0 would still pull the rating down as one of the low ones.
  const rated = reviews.filter(review => review.ratingInAvg && weightOf(review) > 0)
  const goodCount = rated.filter(({ rating }) => rating >= GOOD).length
  const lowCount = rated.filter(({ rating }) => rating <= LOW).length
  const weightTotal = sum(rated, weightOf)
  const sumRating = sum(rated, review => review.rating * weightOf(review))
  const displayRating = computeWeightedDisplayRating({ count: rated.length, lowCount, weightTotal, sumRating })
  return {
    count: reviews.length,
    ratedCount: rated.length,
    goodCount,
    lowCount,
    weightTotal,
    sumRating,
    recommendPct: rated.length ? Math.round((100 * goodCount) / rated.length) : null,
    avgRating: rated.length ? sumRating / weightTotal : 0,
    displayRating,
    rating: displayRating,
  }
}

const weightOf = ({ adminWeight }: Review) => adminWeight ?? 1

function sum(reviews: readonly Review[], value: (review: Review) => number): number {
  return reviews.reduce((total, review) => total + value(review), 0)
}

/** The same as the record of an institution carries them. */
export function recordFigures(reviews: readonly Review[]) {
  const { count, ratedCount, goodCount, recommendPct, displayRating } = reviewFigures(reviews)
  return { reviewCount: count, ratedCount, goodCount, recommendPct, displayRating, rating: displayRating }
}

/** Each "sort" of the app only chooses which reviews are shown; the newest always come first. */
export function chooseReviews(db: Documents, reviews: readonly Stored<Review>[], sort: ReviewSort): Stored<Review>[] {
  const keeps: Readonly<Record<ReviewSort, (review: Stored<Review>) => boolean>> = {
    latest: () => true,
    good: ({ rating }) => rating >= GOOD,
    bad: ({ rating }) => rating < GOOD,
    with_image: ({ images }) => images.length > 0,
    with_video: ({ videos }) => videos.length > 0,
    with_followup: ({ id }) => approvedFollowups(db, id).length > 0,
  }
  return reviews.filter(keeps[sort])
}

function approvedFollowups(db: Documents, reviewId: number) {
  return db.collection(ReviewFollowups).find({ reviewId, auditStatus: 'approved' })
}

/** Without a phone number, and of an anonymous author without anything that tells who it is. */
export function publicReview(db: Documents, review: Stored<Review>) {
  const { id, uid, isAnonymous, merchantReply, merchantReplyTranslated } = review
  const author = isAnonymous ? undefined : db.collection(Users).get(uid)
  return {
    id,
    isAnonymous,
    ...(author && { userUid: uid, nickname: author.nickName, avatar: author.avatarUrl }),
    ...reviewBody(review),
    ratingInAvg: review.ratingInAvg,
    isStudentReview: review.isStudentReview,
    merchantReply,
    merchantRepliedAt: formatAuditTimestamp(review.merchantRepliedAt, ''),
    merchantReplyLang: merchantReply && languageOf(merchantReply),
    merchantReplyTranslated,
    merchantReplyTranslationStatus: review.merchantReplyTranslationStatus ?? (merchantReplyTranslated ? 'ready' : ''),
    followups: approvedFollowups(db, id).map(followup => ({
      id: followup.id,
      ...translatedText(followup),
      createdAt: formatAuditTimestamp(followup.createdAt),
    })),
  }
}

/** What its author wrote and gave. Times are written as they are shown. */
export function reviewBody(review: Review) {
  const { rating, dimensionRatings, images, videos, audio, audioDurationSec, createdAt, updatedAt } = review
  return {
    rating,
    dimensionRatings,
    ...translatedText(review),
    images,
    videos,
    audioUrl: audio ?? '',
    audioDurationSec,
    createdAt: formatAuditTimestamp(createdAt),
    updatedAt: formatAuditTimestamp(updatedAt),
  }
}

function translatedText({ content, contentLang, contentTranslated, translationStatus }: TranslatedText) {
  return { content, contentLang, contentTranslated, translationStatus }
}

export function languageOf(text: string): 'zh' | 'en' {
  return /\p{Script=Han}/u.test(text) ? 'zh' : 'en'
}
