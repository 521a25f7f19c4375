/** Brings favourites and history of an account to its other phones. */
import { atLeastZero, isRecord } from '@/base/fields'
import { authApiRequest } from '@/session/auth-request'
import { ownerSync } from '@/session/owner-sync'
import { normalizeContentRecords, type ContentRecord } from './content-record'
import {
  contentListStores,
  loadBrowseHistory,
  loadFavorites,
  loadHistoryClearedAt,
  purgeLegacyInstitutionFavKeys,
  readTombstones,
  setHistoryClearedAt,
  writeContentRecords,
  writeTombstones,
  type ContentRecordTombstone,
} from './content-record-lists'

interface ContentRecordSyncPayload {
  favorites: ContentRecord[]
  history: ContentRecord[]
  removedFavorites: ContentRecordTombstone[]
  removedHistory: ContentRecordTombstone[]
  /** The history has just been cleared, at `historyClearedAt` (ms). */
  clearHistory: boolean
  historyClearedAt: number
}

/** The lists as they stand on all phones together. */
export interface ContentRecordSyncReply {
  favorites?: unknown
  history?: unknown
  historyClearedAt?: unknown
  /** When staff last emptied the lists of everybody. */
  contentRecordsWipedAt?: unknown
}

/** The request carries all that the lists hold, so that one for several changes saves much. */
const DELAY_MS = 3000
const TIMEOUT_MS = 45_000

/** Owners whose history was cleared since their last request was sent. */
const cleared = new Set<string>()

const sync = ownerSync({
  name: 'content-record',
  delayMs: DELAY_MS,
  stores: Object.values(contentListStores),
  send: owner => postContentRecordSync(buildContentRecordSyncPayload(owner)),
  apply: applyContentRecordSync,
})

/** For after each change that a person makes. */
export const scheduleContentRecordSync = sync.schedule

/** Like `scheduleContentRecordSync`, without waiting for more. */
export function sendHistoryClearing(owner: string): void {
  cleared.add(owner)
  void sync.run(owner)
}

/** Resolves once the lists of the signed-in person are as fresh as they can be; null when the server wasn't reached. */
export const syncContentRecords = sync.run

/** For pages that show the lists: they read them again when it resolves. */
export const refreshContentRecords = (): Promise<ContentRecordSyncReply | null> => sync.run()

function buildContentRecordSyncPayload(owner: string): ContentRecordSyncPayload {
  return {
    favorites: loadFavorites(owner),
    history: loadBrowseHistory(owner),
    removedFavorites: readTombstones('fav', owner),
    removedHistory: readTombstones('history', owner),
    clearHistory: cleared.delete(owner),
    historyClearedAt: loadHistoryClearedAt(owner),
  }
}

function postContentRecordSync(payload: ContentRecordSyncPayload): Promise<ContentRecordSyncReply> {
  const request = { path: '/user/content-records/sync', method: 'POST', timeout: TIMEOUT_MS }
  return authApiRequest<ContentRecordSyncReply>({ ...request, data: { ...payload } })
}

function applyContentRecordSync(reply: unknown, owner: string): void {
  if (!isRecord(reply)) return
  const { favorites, history, historyClearedAt, contentRecordsWipedAt } = reply
  if (Array.isArray(favorites)) {
    writeContentRecords('fav', owner, normalizeContentRecords(favorites))
    if (favorites.length === 0) purgeLegacyInstitutionFavKeys()
  }
  if (Array.isArray(history)) writeContentRecords('history', owner, normalizeContentRecords(history))
  if (Array.isArray(favorites) || Array.isArray(history)) {
    writeTombstones('fav', owner, [])
    writeTombstones('history', owner, [])
  }
  const clearedAt = Math.max(atLeastZero(historyClearedAt), atLeastZero(contentRecordsWipedAt))
  if (clearedAt > loadHistoryClearedAt(owner)) setHistoryClearedAt(clearedAt, owner)
}
