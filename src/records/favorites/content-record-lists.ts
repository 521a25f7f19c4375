/** Favourites and browse history of each account on this phone, and what the server has yet to hear of them. */
import { appEventBus } from '@/base/event-bus'
import { atLeastZero, isRecord, toList, toRecord, toText } from '@/base/fields'
import type { ContentRecordTombstone, ContentType } from '@/model/favorites/calls'
import { storage } from '@/phone/storage/storage'
import { ownerStore } from '@/session/owner/owner-store'
import { getUserOwnerKey } from '@/session/session-store'
import { readStoredRecord } from '../stored-record'
import { contentRecordKey, normalizeContentRecords, type ContentRecord } from './content-record'

export type ContentList = 'fav' | 'history'

/** The records as they are stored. */
export const contentListStores = {
  fav: ownerStore('content_fav_v1_', toList),
  history: ownerStore('content_history_v1_', toList),
}
const tombstoneStores = {
  fav: ownerStore('content_fav_removed_v1_', toTombstones),
  history: ownerStore('content_history_removed_v1_', toTombstones),
}
const historyMetaKey = (owner: string) => `content_history_meta_v1_${owner}`

/** By list and owner. Reading a long list only to count it would hold up the profile tab. */
const counts = new Map<string, number>()

export const keyOf = ({ type, id }: { type: string; id: unknown }): string => contentRecordKey(type, id)

/** In the order in which they were written. */
export function readContentRecords(list: ContentList, owner: string): ContentRecord[] {
  return normalizeContentRecords(contentListStores[list].read(owner))
}

export function writeContentRecords(list: ContentList, owner: string, records: readonly ContentRecord[]): void {
  contentListStores[list].write(records, owner)
  counts.set(`${list} ${owner}`, records.length)
  appEventBus.emit('content_records_changed', list)
}

export function countContentRecords(list: ContentList, owner = getUserOwnerKey()): number {
  const count = counts.get(`${list} ${owner}`) ?? contentListStores[list].read(owner).length
  counts.set(`${list} ${owner}`, count)
  return count
}

export function readTombstones(list: ContentList, owner: string): ContentRecordTombstone[] {
  return tombstoneStores[list].read(owner)
}

function toTombstones(stored: unknown): ContentRecordTombstone[] {
  return toList(stored).filter((each): each is ContentRecordTombstone => isRecord(each) && toText(each.id) !== '')
}

export function writeTombstones(list: ContentList, owner: string, removed: readonly ContentRecordTombstone[]): void {
  tombstoneStores[list].write(removed, owner)
}

export function loadFavorites(owner = getUserOwnerKey()): ContentRecord[] {
  return newestFirst('fav', readContentRecords('fav', owner))
}

export function loadBrowseHistory(owner = getUserOwnerKey()): ContentRecord[] {
  return newestFirst('history', readContentRecords('history', owner))
}

/** Where two favourites are the same thing, the first one stays. */
export function newestFirst(list: ContentList, records: readonly ContentRecord[]): ContentRecord[] {
  if (list === 'history') return [...records].sort((a, b) => b.viewedAt - a.viewedAt)
  const byKey = new Map<string, ContentRecord>()
  for (const record of records) {
    if (!byKey.has(keyOf(record))) byKey.set(keyOf(record), record)
  }
  return [...byKey.values()].sort((a, b) => b.favoritedAt - a.favoritedAt)
}

export function isContentFavorited(type: ContentType, id: unknown, owner = getUserOwnerKey()): boolean {
  // Each school asks this when it opens, so the records are only looked at.
  const favorites = contentListStores.fav.read(owner).map(toRecord)
  return favorites.some(record => record.type === type && toText(record.id) === toText(id))
}

/** When the history was last cleared, 0 for never. */
export function loadHistoryClearedAt(owner = getUserOwnerKey()): number {
  return atLeastZero(readStoredRecord(historyMetaKey(owner)).clearedAt)
}

export function setHistoryClearedAt(ms: unknown, owner = getUserOwnerKey()): void {
  storage.set(historyMetaKey(owner), { clearedAt: atLeastZero(ms) })
}

/** Earlier versions kept a flag for each favourite school. */
export function purgeLegacyInstitutionFavKeys(): void {
  for (const key of storage.keys()) {
    if (key.startsWith('fav_inst_')) storage.remove(key)
  }
}
