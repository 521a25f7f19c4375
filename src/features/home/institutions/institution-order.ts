/** Which schools the home list shows, and in which order. */
import { firstPresent, toText } from '@/base/fields'
import { sleepMs } from '@/base/timers'
import {
  computeHomeRankingScore,
  entryPriceRm,
  reviewCountOf,
  reviewedRatingOrNull,
  stableSortBy,
  type HomeRankingScore,
} from '@/model/institution/home/home-ranking'
import type { InstitutionRecord } from '@/model/institution/institution'

export type InstitutionSort = 'smart' | 'rating' | 'price-asc' | 'hot'

const STEP = 50

/** A row never changes, so its score is worked out once. */
const scores = new WeakMap<InstitutionRecord, HomeRankingScore>()

function scoreOf(row: InstitutionRecord): HomeRankingScore {
  const score = scores.get(row) ?? computeHomeRankingScore(row)
  scores.set(row, score)
  return score
}

/** Works out the scores of a long list in steps, between which a finger is answered. */
export async function scoreAhead(rows: readonly InstitutionRecord[]): Promise<void> {
  for (let start = 0; start < rows.length; start += STEP) {
    if (start > 0) await sleepMs(0)
    rows.slice(start, start + STEP).forEach(scoreOf)
  }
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
