/** The threads and inboxes that an account saw last, which stand at once when the tab shows. */
import { isRecord, toList, toText, type LooseRecord } from '@/base/fields'
import type { CsInboxItem, CsUserThread, InboxCounts, InboxTab } from '@/model/chat/inbox-answers'
import { storage } from '@/phone/storage/storage'

export interface Inbox {
  todayItems: readonly CsInboxItem[]
  historyItems: readonly CsInboxItem[]
  counts?: InboxCounts
}

const MAX_AGE_MS = 7 * 24 * 60 * 60 * 1000

const csUserThreadsCacheKey = (uid: number) => `cs_user_threads_v1_${uid}`
const csAgentInboxManifestKey = (uid: number) => `cs_agent_inbox_manifest_v1_${uid}`
const csAgentInboxLastKey = (uid: number) => `cs_agent_inbox_last_v1_${uid}`
const csAgentInboxCacheKey = (uid: number, institutionId: number, tab: InboxTab) =>
  `cs_agent_inbox_v1_${uid}_${institutionId}_${tab}`

function readCsCacheEntry(key: string): LooseRecord {
  const entry = storage.get(key)
  return isRecord(entry) && Date.now() - Number(entry.updatedAt) <= MAX_AGE_MS ? entry : {}
}

const storedRows = <Row>(value: unknown) => toList(value).filter(isRecord) as Row[]

/** Undefined when there are none. */
export function loadCachedUserThreads(uid: number): CsUserThread[] | undefined {
  const threads = storedRows<CsUserThread>(readCsCacheEntry(csUserThreadsCacheKey(uid)).threads)
  return threads.length > 0 ? threads : undefined
}

export function saveCachedUserThreads(uid: number, threads: readonly CsUserThread[]): void {
  storage.set(csUserThreadsCacheKey(uid), { threads, updatedAt: Date.now() })
}

/** Undefined for an inbox without entries. */
function readInbox(key: string): Inbox | undefined {
  const entry = readCsCacheEntry(key)
  const todayItems = storedRows<CsInboxItem>(entry.todayItems)
  const historyItems = storedRows<CsInboxItem>(entry.historyItems)
  const counts = isRecord(entry.counts) ? (entry.counts as InboxCounts) : undefined
  return todayItems.length + historyItems.length > 0 ? { todayItems, historyItems, counts } : undefined
}

export function loadCachedAgentInbox(uid: number, institutionId: number, tab: InboxTab): Inbox | undefined {
  return readInbox(csAgentInboxCacheKey(uid, institutionId, tab))
}

export function loadLastAgentInboxCache(uid: number): Inbox | undefined {
  return readInbox(toText(readCsCacheEntry(csAgentInboxLastKey(uid)).dataKey))
}

const inboxKeysOf = (uid: number) => toList(storage.get(csAgentInboxManifestKey(uid))).map(toText)

export function saveAgentInboxCache(uid: number, institutionId: number, tab: InboxTab, inbox: Inbox): void {
  const dataKey = csAgentInboxCacheKey(uid, institutionId, tab)
  const about = { institutionId, tab, updatedAt: Date.now() }
  storage.set(dataKey, { ...about, ...inbox })
  storage.set(csAgentInboxManifestKey(uid), [...new Set([...inboxKeysOf(uid), dataKey])])
  storage.set(csAgentInboxLastKey(uid), { ...about, dataKey })
}

export function clearListCaches(uid: number): void {
  const keys = [csUserThreadsCacheKey(uid), csAgentInboxManifestKey(uid), csAgentInboxLastKey(uid)]
  for (const key of [...inboxKeysOf(uid), ...keys]) storage.remove(key)
}
