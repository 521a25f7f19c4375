/** The list of schools as the home page last had it: it is shown at the next start before the server has answered. */
import { isRecord, toList, toRecord, toText, type LooseRecord } from '@/base/fields'
import { isRemoteMediaUrl } from '@/base/media-ref'
import { mapInSteps } from '@/base/steps'
import { pickReusableSignedUrl } from '@/media/signing/media-urls'
import { rememberSignedKey } from '@/media/signing/signed-urls'
import { SCHOOLS_AT_TOP } from '@/model/institution/home/home-order'
import type { InstitutionRecord } from '@/model/institution/institution'
import type { InstitutionCardsAnswer } from '@/model/institution/institution-answers'
import { whenIdle } from '@/phone/device/idle'
import { storage } from '@/phone/storage/storage'
import { applyLiveReviewStatsToList, applyLiveReviewStatsInSteps, recordListReviewStats } from '../reviews/review-stats'
import { readStoredRecord } from '../stored-record'
import { fetchInstitutionCards, fetchTopInstitutionCards } from './institution-cards'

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
/** The whole list, from a server that can't give its top alone. It needn't be fetched again. */
let early: InstitutionCardsAnswer | undefined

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

let byId: { of: readonly InstitutionRecord[]; rows: Map<unknown, InstitutionRecord> } | undefined

/** A school of the list, as its card shows it. */
export function findHomeInstitution(id: number | null): InstitutionRecord | undefined {
  const list = readCachedHomeInstitutionList()
  if (byId?.of !== list) byId = { of: list, rows: new Map(list.map(row => [row.id, row])) }
  return byId.rows.get(id)
}

/** An empty list never replaces the stored one. */
export async function cacheHomeInstitutionList(rows: readonly InstitutionRecord[], revision = ''): Promise<void> {
  const list = (await mapInSteps(rows, stripHomeCardDerivedFields)).filter(row => row.id)
  if (list.length === 0 || (!revision && isSame(list, known))) return
  known = list
  await storage.setList(LIST_KEY, { revision, savedAt: Date.now() }, list)
  storage.set(REVISION_KEY, revision)
}

/** The list of an earlier run with the newest review figures. */
export async function readHomeInstitutions(): Promise<InstitutionRecord[]> {
  return (await readStoredList()).rows
}

interface StoredList {
  rows: InstitutionRecord[]
  revision: unknown
}

/** Who asks for it meanwhile gets the same. */
let reading: Promise<StoredList> | undefined
const readStoredList = () => (reading ??= readList().finally(() => (reading = undefined)))

async function readList(): Promise<StoredList> {
  const { list, revision } = toRecord(await storage.read(LIST_KEY))
  if (Array.isArray(list)) known = await mapInSteps(list, row => stripHomeCardDerivedFields(toRecord(row)))
  return { rows: await applyLiveReviewStatsInSteps(readCachedHomeInstitutionList()), revision }
}

/**
 * The schools at the top of the page, apart from the long list and with their review figures, so that a start reads no more
 * than it shows.
 */
export function keepFirstHomeInstitutions(rows: readonly InstitutionRecord[]): void {
  if (rows.length > 0) storage.set(FIRST_SCHOOLS_KEY, { list: rows })
}

export function readFirstHomeInstitutions(): InstitutionRecord[] {
  const rows: InstitutionRecord[] = toList(readStoredRecord(FIRST_SCHOOLS_KEY).list).map(toRecord)
  // An earlier version left the figures out.
  return rows.every(row => 'reviewCount' in row) ? rows : applyLiveReviewStatsToList(rows)
}

/** The next start shows the new figures too. */
export function renewFirstHomeInstitution(id: number, figures: Partial<InstitutionRecord>): void {
  const rows = readFirstHomeInstitutions()
  if (rows.some(row => row.id === id))
    keepFirstHomeInstitutions(rows.map(row => (row.id === id ? { ...row, ...figures } : row)))
}

/**
 * Loads the list anew and keeps it for the next start. A school that has not changed since `shown` comes back as the same
 * row, so that its card is not built again.
 */
export async function loadHomeInstitutions(shown: readonly InstitutionRecord[] = []): Promise<InstitutionRecord[]> {
  const answer = early ?? (await fetchInstitutionCards(toText(storage.get(REVISION_KEY))))
  early = undefined
  const { list, revision, isUnchanged } = answer
  if (isUnchanged) {
    if (loaded?.revision === revision && loaded?.length === shown.length) return [...shown]
    const stored = await readStoredList()
    if (stored.revision === revision) {
      loaded = { revision, length: stored.rows.length }
      return reuseRows(stored.rows, shown)
    }
    // The list itself could not be kept, or another window has just replaced it.
    storage.remove(REVISION_KEY)
    return loadHomeInstitutions(shown)
  }
  const rows = await reuseRows(toList(list).map(withCategory), shown)
  loaded = { revision, length: rows.length }
  recordListReviewStats(rows)
  whenIdle(() => void cacheHomeInstitutionList(rows, revision))
  return rows
}

/**
 * The schools at the top of the page, for a phone that has no list yet. A whole town of them would take a slow line and a
 * slow phone seconds.
 */
export async function loadTopHomeInstitutions(): Promise<InstitutionRecord[]> {
  if (storage.get(REVISION_KEY)) return []
  const answer = await fetchTopInstitutionCards()
  const rows = toList(answer.list)
  if (rows.length > SCHOOLS_AT_TOP) {
    early = answer
    return []
  }
  if (answer.firstCover) rememberSignedKey(answer.firstCover, 'list')
  return rows.map(withCategory)
}

const withCategory = (row: InstitutionRecord) => (toText(row.category) ? row : { ...row, category: 'english' })

function reuseRows(
  rows: readonly InstitutionRecord[],
  shown: readonly InstitutionRecord[],
): Promise<InstitutionRecord[]> {
  const before = new Map(shown.map(row => [row.id, row]))
  return mapInSteps(rows, row => {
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
