/** What the pages of the staff keep for each other: their lists, open reviews, and a school on its way to the editor. */
import { atLeastZero, isRecord, toList, toRecord } from '@/base/fields'
import type { HubItem } from '@/model/hub/hub-items'
import { readHubItem } from '@/model/hub/read-hub-item'
import type { InstitutionRecord } from '@/model/institution/institution'
import type { AdminAuditPendingCounts } from '@/model/reviews/audit-answers'
import { storage } from '@/phone/storage/storage'
import { ownerMemory } from '@/session/owner/owner-store'
import { getUserOwnerKey } from '@/session/session-store'
import type { InstitutionAdminItem } from '../institutions/institution-calls'
import { readStoredRecord } from '../stored-record'

interface AdminListsCache {
  /** Whose lists these are. Nobody else gets to see them. */
  ownerKey: string
  allList: readonly InstitutionAdminItem[]
  pendingList: readonly InstitutionAdminItem[]
  hubList: readonly HubItem[]
  /** The entry of the navigation that `hubList` belongs to. */
  hubNavKey: string
  /** Milliseconds, 0 for never. */
  lastInstRefreshAt: number
  lastHubRefreshAt: number
}

/** A list of this age is loaded anew when its page is shown. */
export const ADMIN_LIST_REFRESH_MS = 120_000

const LISTS_KEY = 'admin_lists_disk_v1'
const MAX_AGE_MS = 7 * 24 * 60 * 60 * 1000

const NO_LISTS: AdminListsCache = {
  ownerKey: '',
  allList: [],
  pendingList: [],
  hubList: [],
  hubNavKey: '',
  lastInstRefreshAt: 0,
  lastHubRefreshAt: 0,
}

const lists = ownerMemory(ownerKey => ({ ...NO_LISTS, ownerKey }))

export const getAdminListsCache: () => AdminListsCache = lists.read

/**
 * Takes over what has changed. `ownerKey` is that of the cache when the page began: a page that an account switch closes
 * saves nothing for the next account.
 */
export function saveAdminListsCache(changed: Partial<AdminListsCache> & Pick<AdminListsCache, 'ownerKey'>): void {
  const next = { ...lists.read(), ...changed }
  if (lists.write(next, changed.ownerKey)) storage.set(LISTS_KEY, { ...next, savedAt: Date.now() })
}

/** Brings back the lists of an earlier run; false when there are none. */
export function restoreAdminListsFromDisk(): boolean {
  const { savedAt, ...stored } = readStoredRecord(LISTS_KEY) as Partial<AdminListsCache> & { savedAt?: number }
  const isUsable = stored.ownerKey === getUserOwnerKey() && Date.now() - (savedAt ?? 0) <= MAX_AGE_MS
  if (!isUsable || !(stored.allList?.length || stored.hubList?.length)) return false
  return lists.write({ ...NO_LISTS, ...stored, hubList: toList(stored.hubList).map(readHubItem) })
}

/** After something was decided elsewhere: the data page loads its lists anew when it is shown next. */
export function markAdminListsStale(): void {
  const { ownerKey, allList, hubList } = lists.read()
  if (!allList.length && !hubList.length && !restoreAdminListsFromDisk()) return
  saveAdminListsCache({ ownerKey, lastInstRefreshAt: 0, lastHubRefreshAt: 0 })
}

/** As the last summary of notices told. */
export function readAdminAuditPendingCounts(): AdminAuditPendingCounts {
  return readStoredRecord('admin_audit_pending_counts')
}

/** Contents that the editor begins with until its own request is answered, by the id of the school. */
const editSeeds = new Map<number, InstitutionRecord>()

export function stashInstitutionEditSeed(item: unknown): void {
  const { id, editSeed, published, draft } = toRecord(item)
  const institution = atLeastZero(id)
  const seed = editSeed ?? published ?? draft
  if (institution && isRecord(seed)) editSeeds.set(institution, seed)
}

/** Gives each content once. */
export function takeInstitutionEditSeed(id: unknown): InstitutionRecord | null {
  const institution = atLeastZero(id)
  const seed = editSeeds.get(institution) ?? null
  editSeeds.delete(institution)
  return seed
}
