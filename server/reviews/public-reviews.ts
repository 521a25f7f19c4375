/** What everybody may read of the reviews, and the figures that they amount to. */
import { computeWeightedDisplayRating } from '@/model/reviews/ratings'
import { usualWeight } from '@/model/reviews/review-rating'
import { reviewSortTabs, type ReviewSort } from '@/model/reviews/review-sorts'
import { Users } from '../account/records'
import type { Documents, Stored } from '../core/documents'
import { Reviews, ReviewFollowups, type Review, type ReviewTarget, type TranslatedText } from './records'

export const reviewSorts = reviewSortTabs().map(({ key }) => key)

const GOOD = 4
const LOW = 2

const published = (target: ReviewTarget) => ({ ...target, auditStatus: 'approved', hiddenAt: null }) as const

/** The newest come first. */
export function publishedReviews(db: Documents, target: ReviewTarget): Stored<Review>[] {
  return db.collection(Reviews).find(published(target), { order: '-createdAt' })
}

/** So many published reviews that count alike. */
export interface StarCount {
  readonly count: number
  readonly rating: number
  readonly adminWeight: number | null
  readonly ratingInAvg: boolean | 0 | 1
  readonly isStudentReview: boolean | 0 | 1
}

const STAR_FIELDS = ['ratingInAvg', 'adminWeight', 'isStudentReview', 'rating'] as const

/** What the figures of a target are made of. No review is read for them, however many there are. */
export function countStars(db: Documents, target: ReviewTarget): StarCount[] {
  return db.collection(Reviews).countBy(STAR_FIELDS, { institutionId: null, hubItemId: null, ...published(target) })
}

/** The same for all targets at once, by their ids. */
export function starsOfAll(db: Documents, kind: TargetKind): ReadonlyMap<number, readonly StarCount[]> {
  return db.keepUntilChange([Reviews], countAllStars, kind)
}

type TargetKind = 'institutionId' | 'hubItemId'

function countAllStars(db: Documents, kind: TargetKind) {
  const found = new Map<number, StarCount[]>()
  const ofKind = kind === 'hubItemId' ? { institutionId: null } : { hubItemId: null }
  const where = { ...ofKind, auditStatus: 'approved', hiddenAt: null } as const
  for (const stars of db.collection(Reviews).countBy([kind, ...STAR_FIELDS], where)) {
    const id = stars[kind]
    if (id === null) continue
    const ofTarget = found.get(id)
    if (ofTarget) ofTarget.push(stars)
    else found.set(id, [stars])
  }
  return found
}

export function reviewFigures(stars: readonly StarCount[]) {
  // Counted, a review of weight 0 would still pull the rating down as one of the low ones.
  const rated = stars.filter(each => each.ratingInAvg && weightOf(each) > 0)
  const ratedCount = sum(rated)
  const goodCount = sum(rated.filter(({ rating }) => rating >= GOOD))
  const lowCount = sum(rated.filter(({ rating }) => rating <= LOW))
  const weightTotal = sum(rated, weightOf)
  const sumRating = sum(rated, each => each.rating * weightOf(each))
  const displayRating = computeWeightedDisplayRating({ count: ratedCount, lowCount, weightTotal, sumRating })
  return {
    count: sum(stars),
    ratedCount,
    goodCount,
    lowCount,
    weightTotal,
    sumRating,
    recommendPct: ratedCount ? Math.round((100 * goodCount) / ratedCount) : null,
    avgRating: ratedCount ? sumRating / weightTotal : 0,
    displayRating,
    rating: displayRating,
  }
}

const weightOf = ({ adminWeight, isStudentReview }: StarCount) => adminWeight ?? usualWeight(Boolean(isStudentReview))

function sum(stars: readonly StarCount[], value: (one: StarCount) => number = () => 1): number {
  return stars.reduce((total, each) => total + each.count * value(each), 0)
}

/** The same as the record of an institution carries them. */
export function recordFigures(stars: readonly StarCount[]) {
  const { count, ratedCount, goodCount, recommendPct, displayRating } = reviewFigures(stars)
  return { reviewCount: count, ratedCount, goodCount, recommendPct, displayRating, rating: displayRating }
}

/** For families. Where no review is rated, the record of a school has the rating that staff have set. */
export function publicFigures(stars: readonly StarCount[]) {
  const { rating, displayRating, ...counts } = recordFigures(stars)
  return { ...counts, ...(counts.ratedCount > 0 && { rating, displayRating }) }
}

/** Each "sort" of the app only chooses which reviews are shown; the newest always come first. */
export function chooseReviews(
  db: Documents,
  target: ReviewTarget,
  { sort, limit, offset = 0 }: { sort: ReviewSort | null; limit: number; offset?: number },
): Stored<Review>[] {
  const keeps: Readonly<Record<ReviewSort, (review: Stored<Review>) => boolean>> = {
    latest: () => true,
    good: ({ rating }) => rating >= GOOD,
    bad: ({ rating }) => rating < GOOD,
    with_image: ({ images }) => images.length > 0,
    with_video: ({ videos }) => videos.length > 0,
    with_followup: ({ id }) => approvedFollowups(db, id).length > 0,
  }
  const chosen: Stored<Review>[] = []
  for (const review of db.collection(Reviews).each(published(target), { order: '-createdAt' })) {
    if (keeps[sort ?? 'latest'](review)) chosen.push(review)
    if (chosen.length === offset + limit) break
  }
  return chosen.slice(offset)
}

function approvedFollowups(db: Documents, reviewId: number) {
  return db.collection(ReviewFollowups).find({ reviewId, auditStatus: 'approved' })
}

/** What `publicReview` reads, for `keepUntilChange`. */
export const publicReviewParts = [Reviews, ReviewFollowups, Users]

/** Without a phone number, and of an anonymous author without anything that tells who it is. */
export function publicReview(db: Documents, review: Stored<Review>) {
  const { id, uid, isAnonymous, merchantReply, merchantReplyTranslated } = review
  const author = isAnonymous ? undefined : db.collection(Users).get(uid)
  return {
    id,
    // Also when its author's account is gone.
    isAnonymous: !author,
    ...(author && { userUid: uid, nickname: author.nickName, avatar: author.avatarUrl }),
    ...reviewBody(review),
    ratingInAvg: review.ratingInAvg,
    isStudentReview: review.isStudentReview,
    merchantReply,
    merchantRepliedAt: review.merchantRepliedAt,
    merchantReplyLang: merchantReply && languageOf(merchantReply),
    merchantReplyTranslated,
    merchantReplyTranslationStatus: review.merchantReplyTranslationStatus ?? (merchantReplyTranslated ? 'ready' : ''),
    followups: approvedFollowups(db, id).map(followup => ({
      id: followup.id,
      ...translatedText(followup),
      createdAt: followup.createdAt,
    })),
  }
}

/** What its author wrote and gave. */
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
    createdAt,
    updatedAt,
  }
}

function translatedText({ content, contentLang, contentTranslated, translationStatus }: TranslatedText) {
  return { content, contentLang, contentTranslated, translationStatus }
}

export function languageOf(text: string): 'zh' | 'en' {
  return /\p{Script=Han}/u.test(text) ? 'zh' : 'en'
}
