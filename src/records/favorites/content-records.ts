/**
 * Favourites and browse history: what a person changes in them. Each change stands at once and goes to the server a
 * little later. Without an owner, the lists are those of the signed-in person.
 */
import type { ContentType } from '@/model/favorites/calls'
import { MAX_HISTORY } from '@/model/favorites/history'
import { getUserOwnerKey } from '@/session/session-store'
import { normalizeContentRecord, type ContentId, type ContentRecord } from './content-record'
import {
  isContentFavorited,
  keyOf,
  purgeLegacyInstitutionFavKeys,
  readContentRecords,
  readTombstones,
  setHistoryClearedAt,
  writeContentRecords,
  writeTombstones,
  type ContentList,
} from './content-record-lists'
import { scheduleContentRecordSync, sendHistoryClearing } from './content-record-sync'

/** Tells whether it is a favourite now. */
export function setFavorite(record: unknown, favorited = true, owner = getUserOwnerKey()): boolean {
  const favorite = normalizeContentRecord(record)
  if (!favorite) return false
  if (favorited) putFirst('fav', { ...favorite, favoritedAt: Date.now() }, owner)
  else takeOut('fav', [favorite], owner)
  return favorited
}

/** Tells whether it is a favourite now. */
export function toggleFavorite(record: unknown, owner = getUserOwnerKey()): boolean {
  const favorite = normalizeContentRecord(record)
  return favorite !== null && setFavorite(favorite, !isContentFavorited(favorite.type, favorite.id, owner), owner)
}

export function setInstitutionFavorite(id: ContentId, favorited: boolean, record?: ContentRecord | null): void {
  setFavorite(record ?? { type: 'institution', id }, favorited)
}

export function removeFavorite(type: ContentType, id: ContentId, owner = getUserOwnerKey()): void {
  takeOut('fav', [{ type, id }], owner)
}

export function removeFavorites(records: readonly ContentRecord[], owner = getUserOwnerKey()): void {
  if (records.length) takeOut('fav', records, owner)
}

/** For each time that a signed-in person opens a school or a service. */
export function recordBrowseHistory(record: unknown, owner = getUserOwnerKey()): void {
  const view = normalizeContentRecord(record)
  if (view) putFirst('history', { ...view, viewedAt: Date.now() }, owner)
}

/** Tells how many were there to remove. */
export function removeHistoryRecords(records: readonly ContentRecord[], owner = getUserOwnerKey()): number {
  const keys = new Set(records.map(keyOf))
  const removed = readContentRecords('history', owner).filter(record => keys.has(keyOf(record)))
  if (removed.length) takeOut('history', removed, owner)
  return removed.length
}

export function clearBrowseHistory(owner = getUserOwnerKey()): void {
  empty('history', owner)
  setHistoryClearedAt(Date.now(), owner)
  sendHistoryClearing(owner)
}

/** After staff have emptied everybody's lists on the server. */
export function wipeLocalContentRecords(owner = getUserOwnerKey()): void {
  empty('fav', owner)
  empty('history', owner)
  setHistoryClearedAt(Date.now(), owner)
  purgeLegacyInstitutionFavKeys()
}

function putFirst(list: ContentList, record: ContentRecord, owner: string): void {
  const isOther = (each: { type: string; id: unknown }) => keyOf(each) !== keyOf(record)
  const records = [record, ...readContentRecords(list, owner).filter(isOther)]
  writeContentRecords(list, owner, list === 'history' ? records.slice(0, MAX_HISTORY) : records)
  writeTombstones(list, owner, readTombstones(list, owner).filter(isOther))
  scheduleContentRecordSync(owner)
}

function takeOut(list: ContentList, records: readonly { type: ContentType; id: ContentId }[], owner: string): void {
  const keys = new Set(records.map(keyOf))
  const isOther = (each: { type: string; id: unknown }) => !keys.has(keyOf(each))
  const removedAt = Date.now()
  const removed = records.map(({ type, id }) => ({ type, id: String(id), removedAt }))
  writeContentRecords(list, owner, readContentRecords(list, owner).filter(isOther))
  writeTombstones(list, owner, [...readTombstones(list, owner).filter(isOther), ...removed])
  scheduleContentRecordSync(owner)
}

function empty(list: ContentList, owner: string): void {
  writeContentRecords(list, owner, [])
  writeTombstones(list, owner, [])
}
