/** What each staff page last showed. An entry belongs to the phone, whoever is signed in, so keep secrets out of it. */
import type { Ref } from 'vue'
import { isRecord, toNumber, type LooseRecord } from '@/base/fields'
import { parseMediaJsonText } from '@/base/media-ref'
import { storage } from '@/phone/storage/storage'

const KEY_PREFIX = 'admin_page_cache_v1_'
const STORED_LIFE_MS = 7 * 24 * 60 * 60 * 1000
const FRESH_MS = 120_000

const entries = new Map<string, LooseRecord>()

/** Only an entry of an earlier run of the app can be too old. */
export function readAdminPageCache(pageKey: string): LooseRecord | null {
  const held = entries.get(pageKey)
  if (held) return held
  const stored = parseMediaJsonText(storage.get(KEY_PREFIX + pageKey))
  if (!isRecord(stored)) return null
  const savedAt = toNumber(stored.savedAt) ?? 0
  if (savedAt > 0 && Date.now() - savedAt > STORED_LIFE_MS) return null
  entries.set(pageKey, stored)
  return stored
}

export function writeAdminPageCache(pageKey: string, fields: LooseRecord): void {
  const text = JSON.stringify({ ...fields, savedAt: Date.now() })
  // A copy, so that what the page edits afterwards is not taken for saved.
  entries.set(pageKey, JSON.parse(text))
  storage.set(KEY_PREFIX + pageKey, text)
}

/** `time` is that of the page's last successful load. */
export function isAdminPageCacheStale(time: unknown, maxAgeMs = FRESH_MS): boolean {
  const loadedAt = toNumber(time) ?? 0
  return loadedAt === 0 || Date.now() - loadedAt > maxAgeMs
}

/** A page's refs by the names under which its entry holds them: `{ list, roles, lastRefreshAt }`. */
type PageFields = Readonly<Record<string, Ref<unknown>>>

/** True when the entry held any of the fields. The others stay as they are. */
export function restoreAdminPageCacheFields(fields: PageFields, pageKey: string): boolean {
  const entry = structuredClone(readAdminPageCache(pageKey)) ?? {}
  const held = Object.entries(fields).filter(([name]) => entry[name] !== undefined)
  for (const [name, field] of held) field.value = entry[name]
  return held.length > 0
}

export function persistAdminPageCacheFields(fields: PageFields, pageKey: string): void {
  writeAdminPageCache(pageKey, Object.fromEntries(Object.entries(fields).map(([name, { value }]) => [name, value])))
}
