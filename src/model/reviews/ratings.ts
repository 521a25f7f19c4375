import { atLeastZero, firstPresent, isRecord, toNumber } from '@/base/fields'
import { clamp, roundHalfUp } from '@/base/numbers'
import { localText, t } from '@/locale/lookup'
import { isEnglishLocale } from '../text/bilingual'

/** Review sums as the server and records supply them; numbers may be written as texts. */
export interface ReviewStats {
  count?: unknown
  /** Another name of `count`. */
  reviewCount?: unknown
  /** Reviews that carry stars; all of them when missing. */
  ratedCount?: unknown
  /** Reviews that recommend the institution. */
  goodCount?: unknown
  recommendPct?: unknown
  sumRating?: unknown
  /** Total weight of the reviews; each weighs 1 when missing. */
  weightTotal?: unknown
  lowCount?: unknown
  /** A rating already worked out; the first one present counts. */
  displayRating?: unknown
  rating?: unknown
  avgRating?: unknown
}

/** What a card says about an institution's reviews. A new listing shows no figure yet. */
export interface RatingSummary {
  showRating: boolean
  ratingIsNewListing: boolean
  rating: number
  /** "4.6" */
  ratingNum: string
  /** "★★★★⯨" */
  ratingDisplay: string
  recommendPct: number | null
  /** "96%家长推荐" */
  recommendLabel: string
  socialProofPrimary: string
  socialProofSecondary: string
}

/** Words for one to five stars. */
export const RATING_LEVEL_WORDS = ['很差', '较差', '一般', '满意', '超赞'] as const

const REVIEWS_FOR_RATING = 5
/** Few bad reviews shouldn't sink an institution: its rating starts from this one, as if so many had given it. */
const PRIOR = { rating: 4.65, weight: 28 }
/** Where many reviews are low, the prior gives way to their mean, the more of them the further. */
const PULL_BACKS = [
  { count: 12, fullCount: 45, lowShare: 0.28, strength: 0.85 },
  { count: 25, fullCount: 60, lowShare: 0.42, strength: 0.75 },
]

const countOf = (stats: ReviewStats) => atLeastZero(firstPresent(stats, 'count', 'reviewCount'))
const toRating = (value: number) => roundHalfUp(clamp(value, 1, 5), 1)

/** The rating that review sums amount to, 1.0 to 5.0. */
export function computeWeightedDisplayRating(stats: ReviewStats): number {
  // Some reviews are shown and carry no stars.
  const count = atLeastZero(firstPresent(stats, 'ratedCount') ?? countOf(stats))
  if (!count) return 5
  const sum = atLeastZero(stats.sumRating)
  const weight = atLeastZero(stats.weightTotal) || count
  const mean = sum / weight
  if (count <= REVIEWS_FOR_RATING || mean >= PRIOR.rating) return toRating(mean)

  const lowShare = atLeastZero(stats.lowCount) / count
  const rating = PULL_BACKS.reduce(
    (current, step) => {
      if (count < step.count || lowShare < step.lowShare) return current
      const many = Math.min(1, (count - step.count) / step.fullCount)
      const low = Math.min(1, (lowShare - step.lowShare) / 0.35)
      return current + (mean - current) * many * low * step.strength
    },
    (PRIOR.weight * PRIOR.rating + sum) / (PRIOR.weight + weight),
  )
  return toRating(rating)
}

/** The rating to show: worked out from the sums where they are known, else the given one. */
export function resolveDisplayRating(stats: ReviewStats): number {
  if (!countOf(stats)) return 5
  const given = toNumber(firstPresent(stats, 'displayRating', 'rating', 'avgRating')) ?? 0
  const weighted = atLeastZero(stats.sumRating) > 0 ? computeWeightedDisplayRating(stats) : null
  if (given < 1) return weighted ?? 5
  // Sums that amount to the lowest rating are broken rather than true when the server says otherwise.
  return weighted === null || (weighted <= 1.05 && given > 1.05) ? toRating(given) : weighted
}

export function hasEnoughReviewsForRating(count: unknown): boolean {
  return atLeastZero(count) >= REVIEWS_FOR_RATING
}

function resolveRecommendPct(stats: ReviewStats, rated: number): number | null {
  const given = toNumber(stats.recommendPct)
  const known = firstPresent(stats, 'goodCount') !== undefined
  const share = known ? atLeastZero(stats.goodCount) / rated : (resolveDisplayRating(stats) - 1) / 4
  if (given === null && !rated) return null
  return clamp(roundHalfUp(given ?? share * 100), 0, 100)
}

export function buildRatingSummary(
  stats: ReviewStats | null | undefined,
  { locale = 'zh-Hans' }: { locale?: string } = {},
): RatingSummary {
  const english = isEnglishLocale(locale)
  const known = stats ?? {}
  const count = countOf(known)
  const rated = atLeastZero(firstPresent(known, 'ratedCount') ?? count)
  if (!hasEnoughReviewsForRating(rated || count)) {
    return {
      showRating: false,
      ratingIsNewListing: true,
      rating: 0,
      ratingNum: '',
      ratingDisplay: '',
      recommendPct: null,
      recommendLabel: '',
      socialProofPrimary: english ? 'New' : '新入驻',
      socialProofSecondary: '',
    }
  }
  const rating = resolveDisplayRating(known)
  const ratingNum = formatRatingNumber(rating)
  const recommendPct = resolveRecommendPct(known, rated) ?? 0
  const recommendLabel = recommendPct + (english ? '% recommend' : '%家长推荐')
  return {
    showRating: true,
    ratingIsNewListing: false,
    rating,
    ratingNum,
    ratingDisplay: buildRatingStarString(rating),
    recommendPct,
    recommendLabel,
    socialProofPrimary: ratingNum,
    socialProofSecondary: recommendLabel,
  }
}

/** The nearest half star from 0.5 to 5; 5 for what is no number. */
export function roundRatingToHalf(rating: unknown): number {
  return clamp(roundHalfUp((toNumber(rating) ?? 5) * 2) / 2, 0.5, 5)
}

export function ratingLevelWord(rating: unknown): string {
  return RATING_LEVEL_WORDS[Math.ceil(roundRatingToHalf(rating)) - 1] ?? RATING_LEVEL_WORDS[4]
}

/** "4.5星", "4星" */
export function formatRatingStarsText(rating: unknown): string {
  return `${roundRatingToHalf(rating)}星`
}

/** The same in the current language. */
export function starsText(rating: number): string {
  const stars = roundRatingToHalf(rating)
  return localText([formatRatingStarsText(rating), `${stars} ${stars === 1 ? 'star' : 'stars'}`])
}

/** "4.5", "4.0" */
export function formatRatingDecimal(rating: unknown): string {
  return roundRatingToHalf(rating).toFixed(1)
}

/** How much of star 1 to 5 is filled: 100, 50 or 0 percent. */
export function ratingStarFillPercent(rating: unknown, star: number): 0 | 50 | 100 {
  const missing = star - roundRatingToHalf(rating)
  if (![1, 2, 3, 4, 5].includes(star) || missing > 0.5) return 0
  return missing > 0 ? 50 : 100
}

/** "★★★⯨☆" */
export function buildRatingStarString(rating: unknown): string {
  const symbols = { 100: '★', 50: '⯨', 0: '☆' }
  return [1, 2, 3, 4, 5].map(star => symbols[ratingStarFillPercent(rating, star)]).join('')
}

/** "4.6"; "--" without a rating. */
export function formatRatingNumber(rating: unknown): string {
  const value = toNumber(rating) ?? 0
  return value > 0 ? roundHalfUp(value, 1).toFixed(1) : '--'
}

/** "12条评论" in the current language. */
export function formatReviewCountText(count: unknown): string {
  const n = Math.floor(atLeastZero(count))
  return t(n === 1 ? 'home.oneReview' : 'home.reviewCount', { n })
}

/** The review figures that a record holds, which a request hands on so that the server needn't count again. */
export function pickInstitutionReviewStats(record: unknown): { count: number; displayRating?: number } | null {
  const count = toNumber(firstPresent(record, 'reviewCount', 'reviewsCount'))
  if (!isRecord(record) || count === null || count < 0) return null
  const displayRating = toNumber(firstPresent(record, 'displayRating', 'rating'))
  return { count: Math.floor(count), ...(displayRating === null ? {} : { displayRating }) }
}
