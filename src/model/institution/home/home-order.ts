/** Which schools the home list shows, and in which order. */
import { firstPresent, toText } from '@/base/fields'
import type { InstitutionRecord } from '../institution'
import {
  computeHomeRankingScore,
  entryPriceRm,
  reviewCountOf,
  reviewedRatingOrNull,
  stableSortBy,
  type HomeRankingScore,
} from './home-ranking'

export type InstitutionSort = 'smart' | 'rating' | 'price-asc' | 'hot'

/** So many at the top of the list are on the phone before all others. */
export const SCHOOLS_AT_TOP = 6

/** A row never changes, so its score is worked out once. */
const scores = new WeakMap<InstitutionRecord, HomeRankingScore>()

export function scoreOf(row: InstitutionRecord): HomeRankingScore {
  const score = scores.get(row) ?? computeHomeRankingScore(row)
  scores.set(row, score)
  return score
}

const ratingOf = (row: InstitutionRecord) => reviewedRatingOrNull(row, reviewCountOf(row)) ?? 0
const updatedAt = (row: InstitutionRecord) => Date.parse(toText(firstPresent(row, 'updatedAt', 'updated_at'))) || 0

/** What counts for each order, the most important first. The higher number comes first. */
const CRITERIA: Record<InstitutionSort, (row: InstitutionRecord) => number[]> = {
  smart: row => [scoreOf(row).total, reviewCountOf(row), scoreOf(row).completenessScore, updatedAt(row)],
  rating: row => [Math.min(reviewCountOf(row), 1), ratingOf(row), reviewCountOf(row)],
  'price-asc': row => [-entryPriceRm(row)],
  hot: row => [
    Number(row.homeRecommended === true),
    reviewCountOf(row),
    ratingOf(row),
    scoreOf(row).total,
    updatedAt(row),
  ],
}

export function sortInstitutions(rows: readonly InstitutionRecord[], sort: InstitutionSort): InstitutionRecord[] {
  const ranked = rows.map(row => ({ row, criteria: CRITERIA[sort](row) }))
  return stableSortBy(ranked, (a, b) => {
    const at = a.criteria.findIndex((value, index) => value !== b.criteria[index])
    return at < 0 ? 0 : b.criteria[at]! > a.criteria[at]! ? 1 : -1
  }).map(({ row }) => row)
}

/** The rows with these ids first, in the order of the ids. */
export function holdPlaces(
  rows: readonly InstitutionRecord[],
  ids: readonly InstitutionRecord['id'][],
): readonly InstitutionRecord[] {
  if (ids.length === 0) return rows
  const places = new Map(ids.map((id, place) => [id, place]))
  const placeOf = ({ id }: InstitutionRecord) => places.get(id) ?? ids.length
  return stableSortBy(rows, (a, b) => placeOf(a) - placeOf(b))
}
