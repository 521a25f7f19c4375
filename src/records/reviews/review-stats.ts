/**
 * The newest review figures of each school. They are kept apart from cached lists, which are older than the reviews that
 * a person has just read or written.
 */
import { appEventBus } from '@/base/event-bus'
import { atLeastZero, firstPresent, toList, toNumber, toRecord } from '@/base/fields'
import { mapInSteps } from '@/base/steps'
import { storage } from '@/phone/storage/storage'
import { readStoredRecord } from '../stored-record'

interface ReviewFigures {
  reviewCount: number
  /** The one of the record, and the one to show; each stands in for the other. */
  rating: number | null
  displayRating: number | null
}

/** By the id of the school. */
type LiveReviewStats = Record<string, ReviewFigures & { savedAt: number }>

const KEY = 'home_institutions_live_stats_v1'
const FIELDS = ['reviewCount', 'rating', 'displayRating'] as const

function readLiveReviewStats(): LiveReviewStats {
  return readStoredRecord(KEY) as LiveReviewStats
}

function readFigures(record: unknown): ReviewFigures {
  const { rating, displayRating, avgRating } = toRecord(record)
  const firstNumber = (...values: unknown[]) => values.map(toNumber).find(value => value !== null) ?? null
  return {
    reviewCount: Math.max(0, Math.floor(toNumber(firstPresent(record, 'count', 'reviewCount')) ?? 0)),
    rating: firstNumber(rating, displayRating, avgRating),
    displayRating: firstNumber(displayRating, rating, avgRating),
  }
}

function keep(stats: LiveReviewStats, id: number, figures: ReviewFigures): void {
  stats[id] = {
    reviewCount: figures.reviewCount,
    rating: figures.rating ?? stats[id]?.rating ?? null,
    displayRating: figures.displayRating ?? stats[id]?.displayRating ?? null,
    savedAt: Date.now(),
  }
}

/** Takes what a review list or a fresh record says, and tells the pages that show the school. */
export function recordInstitutionReviewStats(id: unknown, figures: unknown): void {
  const institution = atLeastZero(id)
  if (!institution) return
  const stats = readLiveReviewStats()
  const fresh = readFigures(figures)
  keep(stats, institution, fresh)
  storage.set(KEY, stats)
  appEventBus.emit('institution_review_stats_changed', { id: institution, ...fresh })
}

/** Takes over the figures of a freshly loaded list, without a word. */
export function recordListReviewStats(rows: readonly unknown[]): void {
  const stats = readLiveReviewStats()
  for (const row of rows) {
    const id = atLeastZero(toRecord(row).id)
    if (id && firstPresent(row, ...FIELDS) !== undefined) keep(stats, id, readFigures(row))
  }
  storage.set(KEY, stats)
}

/** The rows with the figures that they lack. */
export function applyLiveReviewStatsToList<T extends object>(rows: readonly T[] | null | undefined): T[] {
  return toList(rows).map(liveReviewStatsFiller())
}

/** For a long list: in steps between which taps are answered. */
export async function applyLiveReviewStatsInSteps<T extends object>(rows: readonly T[]): Promise<T[]> {
  await storage.open(KEY)
  return mapInSteps(rows, liveReviewStatsFiller())
}

/** Gives a row the figures that it lacks. */
function liveReviewStatsFiller(): <T extends object>(row: T) => T {
  const stats = readLiveReviewStats()
  return row => {
    const known = toRecord(stats[toNumber(toRecord(row).id) ?? 0])
    const lacks = (name: string) => (toRecord(row)[name] ?? '') === ''
    const missing = FIELDS.filter(name => lacks(name) && (known[name] ?? null) !== null)
    return missing.length ? { ...row, ...Object.fromEntries(missing.map(name => [name, known[name]])) } : row
  }
}
