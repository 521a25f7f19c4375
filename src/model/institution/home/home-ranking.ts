/**
 * The order of the home list: how well known, liked and complete an institution is, and what it costs. Its rows come as
 * they are stored, so what is needed of them is read here.
 */
import { isRecord, toList, toNumber, toRecord, toText } from '@/base/fields'
import { clamp } from '@/base/numbers'
import { amountOf, convertTo, readMoney, sumOf, USD_TO_RM_RATE } from '../../money'
import { normalizeTuitionCurrency, readTuitionPrice } from '../../tuition/price'
import { readFeesCurrency, splitTuitionTableByKind } from '../../tuition/read-tuition'
import { tuitionPeriodUnits, type TuitionPeriodKind } from '../../tuition/tuition-periods'
import { parseTuitionLabelText } from '../../tuition/tuition-table'
import type { InstitutionRecord } from '../institution'

export interface HomeRankingScore {
  /** -0.08 to 1 */
  total: number
  reviewCount: number
  /** These four from 0 to 1. */
  completenessScore: number
  reputationScore: number
  goodReviewScore: number
  tagScore: number
  /** Added as it is. */
  recommendBoost: number
  /** 0 to 1, taken off. */
  pricePenalty: number
}

const HOME_RANK_WEIGHTS = {
  reputation: 0.35,
  goodReviews: 0.2,
  completeness: 0.25,
  tags: 0.12,
  pricePenalty: 0.08,
} as const

const RECOMMEND_BOOST = 0.08
/** What an institution gets that has no reviews, and one that has no price. */
const UNKNOWN_REPUTATION = 0.35
const UNKNOWN_PRICE_PENALTY = 0.35

function clampToUnitRange(value: number): number {
  return clamp(value, 0, 1)
}

/** A sorted copy; what compares equal keeps its order. */
export function stableSortBy<T>(list: readonly T[], compare: (a: T, b: T) => number): T[] {
  return [...list].sort(compare)
}

/** Whether a field is filled in: with text, or with a record such as a picture. */
function hasNonEmptyText(value: unknown): boolean {
  return isRecord(value) || (value !== 0 && toText(value) !== '')
}

export function reviewCountOf(record: InstitutionRecord): number {
  return Math.max(0, Math.floor(toNumber(toRecord(record).reviewCount) ?? 0))
}

/** The rating, which counts only once there are reviews. */
export function reviewedRatingOrNull(record: InstitutionRecord, reviewCount: number): number | null {
  const { rating, ratingNum } = toRecord(record)
  return reviewCount > 0 ? (toNumber(rating ?? ratingNum) ?? 5) : null
}

/** Prices of a table, the shortest stay first, in the currency that the table is written in. */
function tablePrices(table: unknown, ...kinds: readonly TuitionPeriodKind[]): string[] {
  const [currency = ''] = /\b(USD|RM)/i.exec(Object.values(toRecord(table)).map(toText).join(' ')) ?? []
  const { weeks, months, mixed } = splitTuitionTableByKind(table)
  const amounts = { week: weeks, month: months, mixed }
  return kinds
    .flatMap(kind =>
      Object.entries(amounts[kind]).map(([key, price]) => ({ length: tuitionPeriodUnits(kind, key) ?? 0, price })),
    )
    .sort((a, b) => a.length - b.length)
    .map(({ price }) => `${currency} ${price}`)
}

/** What the shortest stay costs with all fees, in ringgit; Infinity without a price. */
export function entryPriceRm(record: InstitutionRecord, rate = USD_TO_RM_RATE): number {
  const stored = toRecord(record)
  const { tuitionTable, tuitionWeekPrices, tuitionPerWeek, tuition, tuitionCurrency } = stored
  const { registrationFee, bookFee, internationalFee } = stored
  const lines = [tuitionPerWeek, tuition].map(line => parseTuitionLabelText(toText(line)).tuitionAmount)
  const weeks = [tuitionTable, tuitionWeekPrices].flatMap(table => tablePrices(table, 'week'))
  const prices = [...weeks, ...lines, ...tablePrices(tuitionTable, 'month', 'mixed')]
  const read = (text: string) => readMoney(text, normalizeTuitionCurrency(tuitionCurrency))
  const entryPrice = prices.find(text => read(text)?.cents)
  if (!entryPrice) return Infinity
  const fees = [registrationFee, bookFee, internationalFee].map(fee =>
    readTuitionPrice(toText(fee), readFeesCurrency(stored)),
  )
  return amountOf(
    sumOf(
      'RM',
      [read(entryPrice), ...fees].map(sum => sum && convertTo('RM', sum, rate)),
    ),
  )
}

const hasAny = (...values: readonly unknown[]) => values.some(hasNonEmptyText)
const countFilled = (list: unknown) => toList(list).filter(hasNonEmptyText).length

/** How much an institution tells about itself, 0 to 1. */
export function scoreInstitutionCompleteness(record: InstitutionRecord): number {
  const stored = toRecord(record)
  const { name, nameZh, region, address, homeImages, homeSlogan, homeSloganEn, homeSloganTags, certTags } = stored
  const { courses, intro, introEn, introImages, businessHours, businessHoursSchedule } = stored
  const { tuition, tuitionPerWeek, tuitionTable, classMinCount, classMaxCount, classSize } = stored
  const tablePrices = Object.values(toRecord(tuitionTable)).filter(price => price !== '-')
  const parts: [percent: number, isFilledIn: boolean][] = [
    [15, hasAny(name, nameZh) && hasAny(region) && hasAny(address)],
    [15, countFilled(homeImages) > 0 && hasAny(homeSlogan, homeSloganEn)],
    [20, hasAny(courses, intro, introEn) && hasAny(tuition, tuitionPerWeek, ...tablePrices)],
    [15, hasAny(intro, introEn) && countFilled(introImages) > 0 && hasAny(businessHours, businessHoursSchedule)],
    [15, [stored.teachers, stored.teachingMaterials].some(list => toList(list).length > 0)],
    [10, countFilled(homeSloganTags) + countFilled(certTags) > 0],
    [10, (classMinCount ?? classMaxCount ?? null) !== null || (toNumber(classSize) ?? 0) > 0],
  ]
  return parts.reduce((sum, [percent, isFilledIn]) => sum + (isFilledIn ? percent : 0), 0) / 100
}

export function computeHomeRankingScore(record: InstitutionRecord): HomeRankingScore {
  const { homeSloganTags, certTags, homeRecommended, homeCompleteness } = toRecord(record)
  const reviewCount = reviewCountOf(record)
  const rating = reviewedRatingOrNull(record, reviewCount)
  const fame = Math.log10(reviewCount + 1)
  const price = entryPriceRm(record)
  const scores = {
    completenessScore: toNumber(homeCompleteness) ?? scoreInstitutionCompleteness(record),
    reputationScore:
      rating === null
        ? UNKNOWN_REPUTATION
        : 0.7 * clampToUnitRange((rating - 3.5) / 1.5) + 0.3 * clampToUnitRange(fame / 2.5),
    goodReviewScore:
      rating === null || reviewCount < 3 ? 0 : clampToUnitRange((rating - 3.8) / 1.2) * clampToUnitRange(fame / 2),
    tagScore:
      0.6 * clampToUnitRange(countFilled(homeSloganTags) / 4) + 0.4 * clampToUnitRange(countFilled(certTags) / 3),
    recommendBoost: homeRecommended === true ? RECOMMEND_BOOST : 0,
    pricePenalty: price === Infinity ? UNKNOWN_PRICE_PENALTY : clampToUnitRange((price - 800) / 5000),
  }
  return {
    total:
      HOME_RANK_WEIGHTS.reputation * scores.reputationScore +
      HOME_RANK_WEIGHTS.goodReviews * scores.goodReviewScore +
      HOME_RANK_WEIGHTS.completeness * scores.completenessScore +
      HOME_RANK_WEIGHTS.tags * scores.tagScore +
      scores.recommendBoost -
      HOME_RANK_WEIGHTS.pricePenalty * scores.pricePenalty,
    reviewCount,
    ...scores,
  }
}
