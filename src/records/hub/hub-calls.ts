/** What families and staff ask the server about services: rooms, trips, trainers, ... */
import { appendQueryParams } from '@/api/query'
import { publicApiGet } from '@/api/request'
import { toList, type LooseRecord } from '@/base/fields'
import type { HubItemAnswer, HubListAnswer } from '@/model/hub/hub-answers'
import type { HubItem } from '@/model/hub/hub-items'
import type { HubItemStatus } from '@/model/hub/hub-tables'
import { authApiRequest } from '@/session/auth-request'

type Id = number | string

const ADMIN_PATH = '/admin/hub/items'

export async function fetchPublicHubItems(module: string, sub: string): Promise<readonly HubItem[]> {
  const { list } = await publicApiGet<HubListAnswer>(appendQueryParams('/hub/public', { module, sub }))
  return toList(list)
}

export async function fetchPublicHubItem(id: Id): Promise<HubItem | undefined> {
  return (await publicApiGet<HubItemAnswer>(`/hub/public/${id}`)).item
}

/** Items of every status, of all kinds or of one. */
export async function fetchAdminHubItems(module?: string, sub?: string): Promise<readonly HubItem[]> {
  const path = appendQueryParams(ADMIN_PATH, { module, sub })
  return toList((await authApiRequest<HubListAnswer>({ path })).list)
}

export async function fetchAdminHubItem(id: Id): Promise<HubItem> {
  return (await authApiRequest<HubItemAnswer>({ path: `${ADMIN_PATH}/${encodeURIComponent(id)}` })).item
}

/** Creates the item when it has no id. What others than administrators save waits for a review. */
export async function saveAdminHubItem(item: HubItem): Promise<void> {
  const [path, method] = item.id ? [`${ADMIN_PATH}/${item.id}`, 'PUT'] : [ADMIN_PATH, 'POST']
  await authApiRequest<HubItemAnswer>({ path, method, data: { ...item } })
}

export function setAdminHubItemStatus(id: Id, status: HubItemStatus): Promise<HubItem | undefined> {
  return changeItem(`${id}/status`, 'PATCH', { status })
}

export function deleteAdminHubItem(id: Id): Promise<HubItem | undefined> {
  return changeItem(`${id}`, 'DELETE')
}

/** Back to the status that it had. */
export function restoreAdminHubItem(id: Id): Promise<HubItem | undefined> {
  return changeItem(`${id}/restore`, 'PATCH')
}

/** Puts a new item online, or the changes to one that is. What was sent after this `item` was loaded is refused. */
export function approveAdminHubItem({ id, submitted_at: seenSubmission = '' }: HubItem): Promise<HubItem | undefined> {
  return changeItem(`${id}/approve`, 'POST', { seenSubmission })
}

export function rejectAdminHubItem(id: Id): Promise<HubItem | undefined> {
  return changeItem(`${id}/reject`, 'POST')
}

async function changeItem(path: string, method: string, data?: LooseRecord) {
  return (await authApiRequest<HubItemAnswer>({ path: `${ADMIN_PATH}/${path}`, method, data })).item
}
