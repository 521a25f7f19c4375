/** The list of schools as the home page last had it: it is shown at the next start before the server has answered. */
import { isRecord, toList, toRecord, toText, type LooseRecord } from '@/base/fields'
import { isRemoteMediaUrl } from '@/base/media-ref'
import { pickReusableSignedUrl } from '@/media/signing/media-urls'
import type { InstitutionRecord } from '@/model/institution/institution'
import { whenIdle } from '@/phone/device/idle'
import { storage } from '@/phone/storage/storage'
import { applyLiveReviewStatsToList, recordListReviewStats } from '../reviews/review-stats'
import { readStoredRecord } from '../stored-record'
import { fetchPublicInstitutions } from './institution-calls'

const LIST_KEY = 'home_institutions_list_v3'
const FIRST_SCHOOLS_KEY = 'home_first_institutions_v1'
const FORMER_KEYS = ['home_institutions_list_v2', 'home_institutions_list_v1']

/** Not stored: cards compute these again, and review-stats.ts has newer review figures. */
const DERIVED_FIELDS = new Set([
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

function stripHomeCardDerivedFields<T>(row: T): T {
  if (!isRecord(row)) return row
  return Object.fromEntries(Object.entries(row).filter(([name]) => !DERIVED_FIELDS.has(name))) as T
}

export function readCachedHomeInstitutionList(): readonly InstitutionRecord[] {
  known ??= toList(readStoredRecord(LIST_KEY, ...FORMER_KEYS).list).map(row =>
    stripHomeCardDerivedFields(toRecord(row)),
  )
  return known
}

/** An empty list never replaces the stored one. */
export function cacheHomeInstitutionList(rows: readonly InstitutionRecord[]): void {
  const list = rows.filter(row => row.id).map(stripHomeCardDerivedFields)
  if (list.length === 0 || isSame(list, known)) return
  known = list
  storage.set(LIST_KEY, { list, savedAt: Date.now() })
}

/** The list of an earlier run with the newest review figures. */
export async function readHomeInstitutions(): Promise<InstitutionRecord[]> {
  await storage.open(LIST_KEY)
  return applyLiveReviewStatsToList(readCachedHomeInstitutionList())
}

/** The schools at the top of the page, apart from the long list, so that a start reads no more than it shows. */
export function keepFirstHomeInstitutions(rows: readonly InstitutionRecord[]): void {
  if (rows.length > 0) storage.set(FIRST_SCHOOLS_KEY, { list: rows.map(stripHomeCardDerivedFields) })
}

export function readFirstHomeInstitutions(): InstitutionRecord[] {
  return applyLiveReviewStatsToList(toList(readStoredRecord(FIRST_SCHOOLS_KEY).list).map(toRecord))
}

/**
 * Loads the list anew and keeps it for the next start. A school that has not changed since `shown` comes back as the same
 * row, so that its card is not built again.
 */
export async function loadHomeInstitutions(shown: readonly InstitutionRecord[] = []): Promise<InstitutionRecord[]> {
  const { list } = await fetchPublicInstitutions()
  const before = new Map(shown.map(row => [row.id, row]))
  const rows = toList(list).map(fresh => {
    const row = toText(fresh.category) ? fresh : { ...fresh, category: 'english' }
    const known = before.get(row.id)
    return known && isSame(row, known) ? known : row
  })
  recordListReviewStats(rows)
  whenIdle(() => cacheHomeInstitutionList(rows))
  return rows
}

/** The same picture may come with another signature each time. */
function isSame(fresh: unknown, known: unknown): boolean {
  if (typeof fresh !== 'object' || typeof known !== 'object' || !fresh || !known) {
    return fresh === known || (isRemoteMediaUrl(toText(fresh)) && pickReusableSignedUrl(fresh, known) === known)
  }
  const [one, other] = [fresh as LooseRecord, known as LooseRecord]
  const names = Object.keys(one)
  return names.length === Object.keys(other).length && names.every(name => isSame(one[name], other[name]))
}
