/** The list of schools as the home page last had it: it is shown at the next start before the server has answered. */
import { isRecord, toList, toRecord, toText, type LooseRecord } from '@/base/fields'
import { isRemoteMediaUrl } from '@/base/media-ref'
import { pickReusableSignedUrl } from '@/media/signing/media-urls'
import { rememberSignedKey } from '@/media/signing/signed-urls'
import type { InstitutionRecord } from '@/model/institution/institution'
import { whenIdle } from '@/phone/device/idle'
import { storage } from '@/phone/storage/storage'
import { applyLiveReviewStatsToList, recordListReviewStats } from '../reviews/review-stats'
import { readStoredRecord } from '../stored-record'
import { fetchInstitutionCards } from './institution-cards'

const LIST_KEY = 'home_institutions_list_v3'
/** Of the stored list. Apart from it, so that a start can ask for news before it has read the list. */
const REVISION_KEY = 'home_institutions_revision_v1'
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
  'cover',
  'reviewCount',
  'rating',
  'displayRating',
])

let known: InstitutionRecord[] | null = null
/** What the last load of this run has given. */
let loaded: { readonly revision?: string; readonly length: number } | undefined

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
export function cacheHomeInstitutionList(rows: readonly InstitutionRecord[], revision = ''): void {
  const list = rows.filter(row => row.id).map(stripHomeCardDerivedFields)
  if (list.length === 0 || (!revision && isSame(list, known))) return
  known = list
  storage.set(LIST_KEY, { list, revision, savedAt: Date.now() })
  storage.set(REVISION_KEY, revision)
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
  const { list, revision, isUnchanged, firstCover } = await fetchInstitutionCards(toText(storage.get(REVISION_KEY)))
  if (isUnchanged) {
    if (loaded?.revision === revision && loaded?.length === shown.length) return [...shown]
    const stored = await readHomeInstitutions()
    if (readStoredRecord(LIST_KEY).revision === revision) {
      loaded = { revision, length: stored.length }
      return reuseRows(stored, shown)
    }
    // The list itself could not be kept, or another window has just replaced it.
    storage.remove(REVISION_KEY)
    return loadHomeInstitutions(shown)
  }
  if (firstCover) rememberSignedKey(firstCover, 'list')
  const rows = reuseRows(
    toList(list).map(row => (toText(row.category) ? row : { ...row, category: 'english' })),
    shown,
  )
  loaded = { revision, length: rows.length }
  recordListReviewStats(rows)
  whenIdle(() => cacheHomeInstitutionList(rows, revision))
  return rows
}

function reuseRows(rows: readonly InstitutionRecord[], shown: readonly InstitutionRecord[]): InstitutionRecord[] {
  const before = new Map(shown.map(row => [row.id, row]))
  return rows.map(row => {
    const known = before.get(row.id)
    return known && isSame(row, known) ? known : row
  })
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
