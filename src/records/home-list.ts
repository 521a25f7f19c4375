/** The list of schools as the home page last had it: it stands at the next start before the server has answered. */
import { isRecord, toList, toRecord, toText, type LooseRecord } from '../base/fields'
import type { InstitutionRecord } from '../model/institution'
import { storage } from '../phone/storage'
import { fetchPublicInstitutions } from './institution-calls'
import { mergeInstitutionRecord } from './institution-merge'
import { applyLiveReviewStatsToList, recordListReviewStats } from './review-stats'
import { readStoredRecord } from './stored-record'

const KEY = 'home_institutions_list_v3'
const FORMER_KEYS = ['home_institutions_list_v2', 'home_institutions_list_v1']

/** What cards work out anew, and the review figures, of which review-stats.ts has newer ones. */
const LEFT_OUT = new Set([
  'homeCoverStyle',
  'homeCoverImageStyle',
  'homeCoverImageMode',
  'ratingDisplay',
  'ratingNum',
  'ratingIsNewListing',
  'reviewCountText',
  'addressDisplay',
  'classSizeText',
  'classSizeNum',
  'classTypeLabel',
  'tuitionPerWeek',
  'coverRef',
  'cover',
  'reviewCount',
  'rating',
  'displayRating',
])

let known: InstitutionRecord[] | null = null

export function stripHomeCardDerivedFields<T>(row: T): T {
  if (!isRecord(row)) return row
  return Object.fromEntries(Object.entries(row).filter(([name]) => !LEFT_OUT.has(name))) as T
}

export { toList as ensureHomeListArray }

export function readCachedHomeInstitutionList(): readonly InstitutionRecord[] {
  known ??= toList(readStoredRecord(KEY, ...FORMER_KEYS).list).map(row => stripHomeCardDerivedFields(toRecord(row)))
  return known
}

/** For after each load. A list without schools doesn't take the place of one that has some. */
export function cacheHomeInstitutionList(rows: readonly InstitutionRecord[]): void {
  const list = rows.filter(row => row.id).map(stripHomeCardDerivedFields)
  if (list.length === 0 || isSame(list, known)) return
  known = list
  storage.set(KEY, { list, savedAt: Date.now() })
}

/** What a start shows at once: the list of an earlier run with the newest review figures. */
export function readHomeInstitutions(): InstitutionRecord[] {
  return applyLiveReviewStatsToList(readCachedHomeInstitutionList())
}

/**
 * Loads the list anew and keeps it for the next start. What has not changed since `shown` comes back as the same row, so
 * that whoever goes by rows has no work with it, and pictures that are still the same stay on screen.
 */
export async function loadHomeInstitutions(shown: readonly InstitutionRecord[] = []): Promise<InstitutionRecord[]> {
  const { list } = await fetchPublicInstitutions()
  const fresh = toList(list).map(row => ({ ...row, category: toText(row.category) || 'english' }))
  recordListReviewStats(fresh)
  const before = new Map(shown.map(row => [row.id, row]))
  const rows = fresh.map(row => renewRow(row, before.get(row.id)))
  cacheHomeInstitutionList(rows)
  return rows
}

/** What the school has taken out of its record since is gone. */
function renewRow(fresh: InstitutionRecord, before: InstitutionRecord | undefined): InstitutionRecord {
  if (!before) return mergeInstitutionRecord(fresh)
  const still = Object.fromEntries(Object.entries(before).filter(([name]) => name in fresh))
  const row = mergeInstitutionRecord(fresh, still)
  return isSame(row, before) ? before : row
}

function isSame(a: unknown, b: unknown): boolean {
  if (typeof a !== 'object' || typeof b !== 'object' || !a || !b) return a === b
  const [one, other] = [a as LooseRecord, b as LooseRecord]
  const names = Object.keys(one)
  return names.length === Object.keys(other).length && names.every(name => isSame(one[name], other[name]))
}
