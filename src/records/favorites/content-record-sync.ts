/** Brings favourites and history of an account to its other phones. */
import { atLeastZero, toRecord } from '@/base/fields'
import { sleepMs } from '@/base/timers'
import { syncContentLists, type ContentRecordSyncPayload } from '@/model/favorites/calls'
import { send } from '@/session/auth-request'
import { isSignedInAs, ownerSync } from '@/session/owner/owner-sync'
import { getUserOwnerKey } from '@/session/session-store'
import { normalizeContentRecords, type ContentRecord } from './content-record'
import {
  contentListStores,
  loadHistoryClearedAt,
  newestFirst,
  purgeLegacyInstitutionFavKeys,
  readTombstones,
  setHistoryClearedAt,
  writeContentRecords,
  writeTombstones,
  type ContentList,
} from './content-record-lists'

/** The lists as they stand on all phones together. The server leaves them out when this phone has them so. */
interface ContentRecordSyncReply {
  favorites?: ContentRecord[]
  history?: ContentRecord[]
  /** When the history was last cleared, by its owner or by staff. */
  clearedAt: number
}

/** The request carries all that the lists hold, so that one for several changes saves much. */
const DELAY_MS = 3000
const TIMEOUT_MS = 45_000
/** So many records take a slow phone about ten milliseconds. */
const RECORDS_AT_ONCE = 20

/** Owners whose history was cleared since their last request was sent. */
const cleared = new Set<string>()

/** Owners whose lists the server has told in this run. */
const answered = new Set<string>()

const sync = ownerSync({
  name: 'content-record',
  delayMs: DELAY_MS,
  stores: Object.values(contentListStores),
  send: exchangeLists,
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

/** Without that, an empty list on this phone tells nothing. */
export const areContentRecordsKnown = (): boolean => answered.has(getUserOwnerKey())

/** For pages that show the lists: they read them again when it resolves. */
export const refreshContentRecords = (): Promise<ContentRecordSyncReply | null> => sync.run()

/** Null when another account has signed in while the lists were read. */
async function exchangeLists(owner: string): Promise<ContentRecordSyncReply | null> {
  const payload = await buildContentRecordSyncPayload(owner)
  return isSignedInAs(owner) ? readReply(await postContentRecordSync(payload)) : null
}

async function buildContentRecordSyncPayload(owner: string): Promise<ContentRecordSyncPayload> {
  return {
    favorites: await readList('fav', owner),
    history: await readList('history', owner),
    removedFavorites: readTombstones('fav', owner),
    removedHistory: readTombstones('history', owner),
    clearHistory: cleared.delete(owner),
    historyClearedAt: loadHistoryClearedAt(owner),
  }
}

async function readList(list: ContentList, owner: string): Promise<ContentRecord[]> {
  await contentListStores[list].open(owner)
  return newestFirst(list, await normalizeInSteps(contentListStores[list].read(owner)))
}

function postContentRecordSync(payload: ContentRecordSyncPayload): Promise<unknown> {
  return send(syncContentLists, payload, { timeout: TIMEOUT_MS })
}

async function readReply(answer: unknown): Promise<ContentRecordSyncReply> {
  const { favorites, history, historyClearedAt, contentRecordsWipedAt } = toRecord(answer)
  return {
    favorites: Array.isArray(favorites) ? await normalizeInSteps(favorites) : undefined,
    history: Array.isArray(history) ? await normalizeInSteps(history) : undefined,
    clearedAt: Math.max(atLeastZero(historyClearedAt), atLeastZero(contentRecordsWipedAt)),
  }
}

/** With pauses around each step of a long list, so that taps are answered meanwhile. */
async function normalizeInSteps(stored: readonly unknown[]): Promise<ContentRecord[]> {
  if (stored.length <= RECORDS_AT_ONCE) return normalizeContentRecords(stored)
  const records: ContentRecord[] = []
  for (let from = 0; from < stored.length; from += RECORDS_AT_ONCE) {
    await sleepMs(0)
    records.push(...normalizeContentRecords(stored.slice(from, from + RECORDS_AT_ONCE)))
  }
  await sleepMs(0)
  return records
}

function applyContentRecordSync(reply: ContentRecordSyncReply | null, owner: string): void {
  if (!reply) return
  answered.add(owner)
  const { favorites, history, clearedAt } = reply
  if (favorites) writeContentRecords('fav', owner, favorites)
  if (favorites?.length === 0) purgeLegacyInstitutionFavKeys()
  if (history) writeContentRecords('history', owner, history)
  if (favorites || history) {
    writeTombstones('fav', owner, [])
    writeTombstones('history', owner, [])
  }
  if (clearedAt > loadHistoryClearedAt(owner)) setHistoryClearedAt(clearedAt, owner)
}
