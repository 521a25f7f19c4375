/** What families and staff ask the server about services: rooms, trips, trainers, ... */
import { appendQueryParams } from '@/api/query'
import { publicApiGet } from '@/api/request'
import { toList, type LooseRecord } from '@/base/fields'
import type { HubItemAnswer, HubListAnswer } from '@/model/hub/hub-answers'
import type { HubItem } from '@/model/hub/hub-items'
import { readHubItem } from '@/model/hub/read-hub-item'
import type { HubItemStatus } from '@/model/hub/hub-tables'
import { authApiRequest } from '@/session/auth-request'

type Id = number | string

const ADMIN_PATH = '/admin/hub/items'

export async function fetchPublicHubItems(module: string, sub: string): Promise<readonly HubItem[]> {
  const { list } = await publicApiGet<HubListAnswer>(appendQueryParams('/hub/public', { module, sub }))
  return toList(list).map(readHubItem)
}

export async function fetchPublicHubItem(id: Id): Promise<HubItem | undefined> {
  const { item } = await publicApiGet<HubItemAnswer>(`/hub/public/${id}`)
  return item && readHubItem(item)
}

/** Items of every status, of all kinds or of one. */
export async function fetchAdminHubItems(module?: string, sub?: string): Promise<readonly HubItem[]> {
  const path = appendQueryParams(ADMIN_PATH, { module, sub })
  return toList((await authApiRequest<HubListAnswer>({ path })).list).map(readHubItem)
}

export async function fetchAdminHubItem(id: Id): Promise<HubItem> {
  return readHubItem((await authApiRequest<HubItemAnswer>({ path: `${ADMIN_PATH}/${encodeURIComponent(id)}` })).item)
}

/** Creates the item when it has no id. What others than administrators save waits for a review. */
export async function saveAdminHubItem(item: HubItem): Promise<void> {
  const [path, method] = item.id ? [`${ADMIN_PATH}/${item.id}`, 'PUT'] : [ADMIN_PATH, 'POST']
  await authApiRequest<HubItemAnswer>({ path, method, data: { ...item } })
}

// Each of these is refused when somebody else has changed the item since it was loaded.

export function setAdminHubItemStatus(item: HubItem, status: HubItemStatus): Promise<HubItem | undefined> {
  return changeItem(item, '/status', 'PATCH', { status })
}

export function deleteAdminHubItem(item: HubItem): Promise<HubItem | undefined> {
  return changeItem(item, '', 'DELETE')
}

/** Back to the status that it had. */
export function restoreAdminHubItem(item: HubItem): Promise<HubItem | undefined> {
  return changeItem(item, '/restore', 'PATCH')
}

/** Puts a new item online, or carries out the changes that are asked for. */
export function approveAdminHubItem(item: HubItem): Promise<HubItem | undefined> {
  return changeItem(item, '/approve', 'POST', { seenSubmission: item.submitted_at ?? '' })
}

export function rejectAdminHubItem(item: HubItem, reason: string): Promise<HubItem | undefined> {
  return changeItem(item, '/reject', 'POST', { reason })
}

/** By whoever made the changes that were not approved. */
export function dropRejectedHubChanges(item: HubItem): Promise<HubItem | undefined> {
  return changeItem(item, '/rejected', 'DELETE')
}

async function changeItem({ id, revision }: HubItem, step: string, method: string, data?: LooseRecord) {
  const path = `${ADMIN_PATH}/${id}${step}`
  const { item } = await authApiRequest<HubItemAnswer>({ path, method, data: { ...data, revision } })
  return item && readHubItem(item)
}
