/** The first reviews of a school, with the figures of all. */
import { atLeastZero, toList } from '@/base/fields'
import type { InstitutionRecord } from '@/model/institution/institution'
import { computeWeightedDisplayRating, type ReviewStats } from '@/model/reviews/ratings'
import type { ReviewSort } from '@/model/reviews/review-sorts'
import { normalizeReviewRecord, type ReviewRecord } from '@/model/reviews/reviews'
import { fetchInstitutionReviews } from '@/records/reviews/review-calls'

interface ReviewPage {
  sort: ReviewSort
  items: ReviewRecord[]
  stats: ReviewStats
}

const PAGE_SIZE = 10

/** A sort that finds nothing gives way to "latest". */
export async function fetchReviewPage(id: number, sort: ReviewSort, school: InstitutionRecord): Promise<ReviewPage> {
  const answer = await fetchInstitutionReviews(id, sort, { limit: PAGE_SIZE, offset: 0 })
  const items = toList(answer.list).flatMap(raw => normalizeReviewRecord(raw) ?? [])
  const knownRating = school.displayRating ?? school.rating
  const stats = answer.stats ?? { count: items.length, displayRating: knownRating }
  const count = atLeastZero(stats.count)
  if (items.length === 0 && count > 0 && sort !== 'latest') return fetchReviewPage(id, 'latest', school)

  // A part of the reviews says nothing about the rating of all.
  const derived = items.length >= count ? ratingOf(items) : knownRating
  return { sort, items, stats: { ...stats, count, displayRating: (count > 0 && stats.displayRating) || derived } }
}

function ratingOf(reviews: readonly ReviewRecord[]): number {
  return computeWeightedDisplayRating({
    count: reviews.length,
    sumRating: reviews.reduce((sum, { rating }) => sum + rating, 0),
    lowCount: reviews.filter(({ rating }) => rating <= 2).length,
  })
}
