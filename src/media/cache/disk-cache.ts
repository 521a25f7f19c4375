/** Media that this phone has shown before, as files of its own: there at once, also without network. */
import { isRecord, toNumber, toRecord, toText } from '@/base/fields'
import { writeLogLine } from '@/base/log'
import {
  mediaDiskIndexKey,
  mediaKeyFromUrl,
  normalizeMediaKey,
  type MediaRef,
  type MediaVariant,
} from '@/base/media-ref'
import { extensionOf } from '@/phone/storage/file-paths'
import { copyFile, deleteFile, fileExists, fileSize } from '@/phone/storage/files'
import { storage } from '@/phone/storage/storage'
import { forgetSignedMediaUrl, MEDIA_VARIANTS, rememberDisplaySource } from './display-memo'

interface MediaDiskEntry {
  key: string
  localPath: string
  /** Version of the object that the file holds. */
  updatedAt: number
  accessedAt: number
  size: number
  /** Missing for files that came from this phone: those are whole. */
  variant?: MediaVariant
}

const INDEX_KEY = 'media_disk_index_v1'
const WEAK_CHECK_KEY = 'media_disk_weak_check_at'
const FOLDER = '_doc/media-cache/'
const HOUR_MS = 3_600_000
const DAY_MS = 24 * HOUR_MS
const MAX_AGE_MS = 3650 * DAY_MS
const MAX_FILES = 400
const MAX_BYTES = 200 * 1024 * 1024

let entries: Map<string, MediaDiskEntry> | undefined
let isSaving = false

function index(): Map<string, MediaDiskEntry> {
  return (entries ??= new Map(readIndex()))
}

function readIndex(): [string, MediaDiskEntry][] {
  const stored = Object.entries(toRecord(toRecord(storage.get(INDEX_KEY)).entries))
  const isEntry = (value: unknown): value is MediaDiskEntry => isRecord(value) && toText(value.localPath) !== ''
  return stored.flatMap(([name, entry]) => (isEntry(entry) ? [[normalizeMediaKey(name), entry]] : []))
}

/** Once for all that changes together, as when a list comes up. */
function saveIndex(): void {
  if (isSaving) return
  isSaving = true
  queueMicrotask(() => {
    isSaving = false
    if (storage.set(INDEX_KEY, { version: 1, entries: Object.fromEntries(index()) })) return
    writeLogLine('warn', 'media-disk-cache', 'persist index failed')
  })
}

export function mediaCacheFilePath({ key, updatedAt }: MediaRef, variant: MediaVariant = 'full'): string {
  const name = `${normalizeMediaKey(key).replace(/[\\/?%*:|"<>]/g, '_')}_${updatedAt || 0}`
  return FOLDER + name + (variant === 'full' ? `.${extensionOf(key) || 'bin'}` : `_${variant}.jpg`)
}

export function getMediaDiskEntry(key: string, variant?: MediaVariant): MediaDiskEntry | null {
  return index().get(mediaDiskIndexKey(key, variant)) ?? null
}

/** Takes the place of an older copy, whose file goes. */
export function keepMediaDiskEntry(entry: MediaDiskEntry): void {
  const name = mediaDiskIndexKey(entry.key, entry.variant)
  if (index().get(name)?.localPath !== entry.localPath) removeMediaDiskEntry(name)
  index().set(name, entry)
  saveIndex()
}

/** The index is large, and every picture on screen comes by here: the time that is stored may be an hour old. */
export function touchMediaDiskEntry(key: string, variant?: MediaVariant): void {
  const entry = getMediaDiskEntry(key, variant)
  if (!entry) return
  const isOld = entry.accessedAt < Date.now() - HOUR_MS
  entry.accessedAt = Date.now()
  if (isOld) saveIndex()
}

function removeMediaDiskEntry(indexKey: string): void {
  const entry = index().get(indexKey)
  if (!entry) return
  index().delete(indexKey)
  saveIndex()
  forgetSignedMediaUrl(entry.key)
  deleteFile(entry.localPath).catch(() => {})
}

/** Without a variant: all of them. */
export function evictMediaFromDiskCache(key: string, variant?: MediaVariant): void {
  for (const each of variant ? [variant] : MEDIA_VARIANTS) removeMediaDiskEntry(mediaDiskIndexKey(key, each))
}

export function evictOutdatedMediaDiskEntries(refs: readonly MediaRef[]): void {
  for (const { key, updatedAt } of refs) {
    for (const variant of MEDIA_VARIANTS) {
      if ((getMediaDiskEntry(key, variant)?.updatedAt ?? Infinity) < updatedAt) evictMediaFromDiskCache(key, variant)
    }
  }
}

/** Whatever there is, without a look at its version or its file. A card can show the whole picture too. */
export function getCachedMediaLocalPath({ key }: MediaRef, { variant }: { variant?: MediaVariant } = {}): string {
  const entry = getMediaDiskEntry(key, variant) ?? (variant === 'list' ? getMediaDiskEntry(key) : null)
  return entry?.localPath ?? ''
}

/** A copy of this version or a newer one. Older ones stay until their successor has arrived. */
export function currentMediaDiskEntry(
  { key, updatedAt }: MediaRef,
  variant: MediaVariant = 'full',
): MediaDiskEntry | undefined {
  const copies = [getMediaDiskEntry(key, variant), variant === 'list' ? getMediaDiskEntry(key) : null]
  return copies.find(entry => entry !== null && entry.updatedAt >= updatedAt) ?? undefined
}

/** The path of such a copy, "" without one. */
export async function getValidMediaDiskCopy(
  ref: MediaRef,
  { force = false, variant }: { force?: boolean; variant?: MediaVariant } = {},
): Promise<string> {
  const entry = force ? undefined : currentMediaDiskEntry(ref, variant)
  if (!entry) return ''
  if (await fileExists(entry.localPath)) {
    touchMediaDiskEntry(entry.key, entry.variant)
    return entry.localPath
  }
  evictMediaFromDiskCache(entry.key, entry.variant ?? 'full')
  return getValidMediaDiskCopy(ref, { variant })
}

/** The least recently used go first. True when something went. */
export function pruneMediaDiskCache(maxAgeMs = MAX_AGE_MS): boolean {
  const oldestFirst = [...index()].sort(([, a], [, b]) => a.accessedAt - b.accessedAt)
  let { count, totalBytes } = getMediaDiskCacheStats()
  for (const [name, { accessedAt, size }] of oldestFirst) {
    if (accessedAt >= Date.now() - maxAgeMs && count <= MAX_FILES && totalBytes <= MAX_BYTES) break
    removeMediaDiskEntry(name)
    count--
    totalBytes -= size
  }
  return count < oldestFirst.length
}

export function getMediaDiskCacheStats(): { count: number; totalBytes: number } {
  const totalBytes = [...index().values()].reduce((sum, { size }) => sum + size, 0)
  return { count: index().size, totalBytes }
}

export function clearMediaDiskCache(): void {
  for (const name of [...index().keys()]) removeMediaDiskEntry(name)
  storage.remove(WEAK_CHECK_KEY)
}

/** Once a day list pages ask anew for the addresses of their media. */
export function isMediaWeakCheckDue(): boolean {
  return Date.now() - (toNumber(storage.get(WEAK_CHECK_KEY)) ?? 0) > DAY_MS
}

export function markMediaWeakCheckDone(): void {
  storage.set(WEAK_CHECK_KEY, Date.now())
}

/** A file that was just picked or uploaded becomes the copy of its object. Gives the path to show it from, or "". */
export async function adoptLocalMediaFile(urlOrKey: string, localPath: string, updatedAt = 0): Promise<string> {
  const ref = { key: normalizeMediaKey(mediaKeyFromUrl(urlOrKey)), updatedAt }
  if (!ref.key || !(await fileExists(localPath))) return ''
  const path = (await getValidMediaDiskCopy(ref)) || (await copyIntoCache(ref, localPath))
  forgetSignedMediaUrl(ref)
  rememberDisplaySource(ref, 'full', path)
  return path
}

async function copyIntoCache(ref: MediaRef, from: string): Promise<string> {
  const localPath = from.startsWith(FOLDER) ? from : await copyFile(from, mediaCacheFilePath(ref)).catch(() => from)
  keepMediaDiskEntry({ ...ref, localPath, accessedAt: Date.now(), size: await fileSize(localPath) })
  return localPath
}
