/** Favourites and browse history of each account on this phone, and what the server has yet to hear of them. */
import { appEventBus } from '@/base/event-bus'
import { atLeastZero, isRecord, toList, toRecord, toText } from '@/base/fields'
import { storage } from '@/phone/storage/storage'
import { getUserOwnerKey } from '@/session/session-store'
import { readStoredRecord } from '../stored-record'
import { contentRecordKey, normalizeContentRecords, type ContentRecord, type ContentType } from './content-record'

export type ContentList = 'fav' | 'history'

/** Something that was taken out of a list since the last sync. */
export interface ContentRecordTombstone {
  type: ContentType
  id: string
  removedAt: number
}

const listKey = (list: ContentList, owner: string) => `content_${list}_v1_${owner}`
const removedKey = (list: ContentList, owner: string) => `content_${list}_removed_v1_${owner}`
const historyMetaKey = (owner: string) => `content_history_meta_v1_${owner}`

export const keyOf = ({ type, id }: { type: string; id: unknown }): string => contentRecordKey(type, id)

/** In the order in which they were written. */
export function readContentRecords(list: ContentList, owner: string): ContentRecord[] {
  return normalizeContentRecords(storage.get(listKey(list, owner)))
}

const changes = new Map<string, number>()

/** Of both lists, in this run. */
export function countContentRecordChanges(owner: string): number {
  return changes.get(owner) ?? 0
}

export function writeContentRecords(list: ContentList, owner: string, records: readonly ContentRecord[]): void {
  storage.set(listKey(list, owner), records)
  changes.set(owner, countContentRecordChanges(owner) + 1)
  appEventBus.emit('content_records_changed', list)
}

export function readTombstones(list: ContentList, owner: string): ContentRecordTombstone[] {
  const stored = toList(storage.get(removedKey(list, owner)))
  return stored.filter((each): each is ContentRecordTombstone => isRecord(each) && toText(each.id) !== '')
}

export function writeTombstones(list: ContentList, owner: string, removed: readonly ContentRecordTombstone[]): void {
  storage.set(removedKey(list, owner), removed)
}

/** Newest first. */
export function loadFavorites(owner = getUserOwnerKey()): ContentRecord[] {
  const byKey = new Map<string, ContentRecord>()
  for (const record of readContentRecords('fav', owner)) {
    if (!byKey.has(keyOf(record))) byKey.set(keyOf(record), record)
  }
  return [...byKey.values()].sort((a, b) => b.favoritedAt - a.favoritedAt)
}

/** Newest first. */
export function loadBrowseHistory(owner = getUserOwnerKey()): ContentRecord[] {
  return readContentRecords('history', owner).sort((a, b) => b.viewedAt - a.viewedAt)
}

export function isContentFavorited(type: ContentType, id: unknown, owner = getUserOwnerKey()): boolean {
  // Each school asks this when it opens, so the records are only looked at.
  const favorites = toList(storage.get(listKey('fav', owner))).map(toRecord)
  return favorites.some(record => record.type === type && toText(record.id) === toText(id))
}

export function isInstitutionFavorited(id: unknown): boolean {
  return isContentFavorited('institution', id)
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
