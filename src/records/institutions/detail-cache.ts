/** What the page of a school last showed, for an instant next visit: all of this run, and the last ten on disk. */
import { appEventBus } from '@/base/event-bus'
import { atLeastZero, isRecord, toRecord } from '@/base/fields'
import type { MediaValue } from '@/base/media-ref'
import { readFacultyFields } from '@/model/faculty/read-faculty'
import type { GalleryTagDot } from '@/model/gallery/gallery-slides'
import type { GallerySlide } from '@/model/gallery/gallery-video'
import type { InstitutionRecord } from '@/model/institution/institution'
import { readInstitution } from '@/model/institution/read-institution'
import { storage } from '@/phone/storage/storage'
import { readStoredRecord } from '../stored-record'

export type Faculty = Pick<InstitutionRecord, 'teachers' | 'teachingMaterials'>

export interface InstitutionDetailCacheEntry {
  inst: InstitutionRecord

  // The gallery, slide by slide
  gallerySlides?: GallerySlide[]
  institutionImages?: MediaValue[]
  galleryImageFocus?: { x: number; y: number }[]
  galleryDotItems?: GalleryTagDot[]
  /** The slide that was shown last. */
  galleryCurrent?: number

  /** What the core record leaves out. */
  faculty?: Faculty

  /** When the record came from the server (ms). */
  fetchedAt?: number
  /** The record has everything but teachers and materials. */
  apiPrefetchCore?: boolean
  /** Set by the cache. */
  savedAt?: number
}

interface StoredEntry {
  savedAt?: number
  payload?: Partial<InstitutionDetailCacheEntry>
}

const KEY = 'inst_detail_views_disk_v1'
const MAX_STORED = 10
const MAX_AGE_MS = 7 * 24 * 60 * 60 * 1000
const FRESH_MS = 30 * 60 * 1000
const WRITE_DELAY_MS = 280

const entries = new Map<number, InstitutionDetailCacheEntry>()
/** Entries that the disk hasn't got yet. */
const unwritten = new Map<number, InstitutionDetailCacheEntry>()
let timer: ReturnType<typeof setTimeout> | undefined
/** Schools that have changed since their page was last opened. */
const changedIds = new Set<number>()

function readStored(): Record<string, StoredEntry> {
  return toRecord(readStoredRecord(KEY).entries) as Record<string, StoredEntry>
}

function writeStored(stored: Record<string, StoredEntry>): void {
  storage.set(KEY, { version: 1, savedAt: Date.now(), entries: stored })
}

/** What nobody has opened yet is not `lasting`: on disk it would take the place of what somebody has. */
export function putInstitutionDetailCache(
  id: unknown,
  entry: InstitutionDetailCacheEntry,
  { lasting = true } = {},
): void {
  const key = atLeastZero(id)
  if (!key) return
  const kept = { ...entry, savedAt: Date.now() }
  entries.set(key, kept)
  if (!lasting) return
  unwritten.set(key, kept)
  timer ??= setTimeout(flushInstitutionDetailDiskCache, WRITE_DELAY_MS)
}

function flushInstitutionDetailDiskCache(): void {
  clearTimeout(timer)
  timer = undefined
  if (unwritten.size === 0) return
  const savedAt = Date.now()
  const stored = readStored()
  for (const [id, entry] of unwritten) {
    if (entry.inst) stored[id] = { savedAt, payload: stripSignedUrlQueries(entry) }
  }
  unwritten.clear()
  const newestFirst = Object.entries(stored).sort(
    ([idA, a], [idB, b]) => (b.savedAt ?? 0) - (a.savedAt ?? 0) || Number(idB) - Number(idA),
  )
  writeStored(Object.fromEntries(newestFirst.slice(0, MAX_STORED)))
}

/** A copy without signatures: by the time it is read they have expired, and the bare address is signed anew. */
function stripSignedUrlQueries<T>(value: T): T {
  return strip(value) as T
}

function strip(value: unknown): unknown {
  if (typeof value === 'string') {
    const isSigned = /\?(.*&)?(Signature|OSSAccessKeyId|Expires|x-oss-expires)=/i.test(value)
    return isSigned ? value.slice(0, value.indexOf('?')) : value
  }
  if (Array.isArray(value)) return value.map(strip)
  if (!isRecord(value)) return value
  return Object.fromEntries(Object.entries(value).map(([name, part]) => [name, strip(part)]))
}

/** From memory only. */
export function peekInstitutionDetailCache(id: unknown): InstitutionDetailCacheEntry | null {
  return entries.get(atLeastZero(id)) ?? null
}

/** From memory, else from disk. */
export function getInstitutionDetailCache(id: unknown): InstitutionDetailCacheEntry | null {
  const key = atLeastZero(id)
  return peekInstitutionDetailCache(key) ?? (key ? loadStored(key) : null)
}

function loadStored(id: number): InstitutionDetailCacheEntry | null {
  const { savedAt: writtenAt, payload } = readStored()[id] ?? {}
  if (!payload?.inst) return null
  const savedAt = writtenAt || payload.fetchedAt || payload.savedAt || Date.now()
  if (Date.now() - savedAt > MAX_AGE_MS) {
    removeStored(id)
    return null
  }
  const entry = { ...payload, inst: readInstitution(payload.inst), savedAt }
  // Older versions stored them as they had come.
  if (payload.faculty) entry.faculty = readFacultyFields(payload.faculty)
  entries.set(id, entry)
  return entry
}

function removeStored(id: number): void {
  const { [id]: removed, ...others } = readStored()
  if (removed) writeStored(others)
}

/** Null when the record came longer ago; the copy on disk stays for those who take older ones. */
export function getFreshInstitutionDetailCache(id: unknown, maxAgeMs = FRESH_MS): InstitutionDetailCacheEntry | null {
  const entry = getInstitutionDetailCache(id)
  const since = entry?.fetchedAt || entry?.savedAt || 0
  if (Date.now() - since <= maxAgeMs) return entry
  entries.delete(atLeastZero(id))
  return null
}

/** For a school whose record has changed: its page loads it anew. */
export function invalidateInstitutionDetailCache(id: unknown): void {
  const key = atLeastZero(id)
  if (!key) return
  entries.delete(key)
  unwritten.delete(key)
  removeStored(key)
  changedIds.add(key)
}

/** True once after each change. */
export function consumeInstitutionChangedMark(id: unknown): boolean {
  return changedIds.delete(atLeastZero(id))
}

export function hasInstitutionChangedMark(id: unknown): boolean {
  return changedIds.has(atLeastZero(id))
}

/** After staff have changed a school: its page and all lists load anew. */
export function notifyInstitutionChanged(id: unknown): void {
  invalidateInstitutionDetailCache(id)
  appEventBus.emit('institutions_list_changed', { id: atLeastZero(id) || null })
}
