/** What families and staff ask the server about services: rooms, trips, trainers, ... */
import { readPublicly, requestOf } from '@/api/calls'
import { toList } from '@/base/fields'
import {
  addService,
  approveService,
  changeService,
  deleteService,
  dropRefusedChanges,
  listEditedServices,
  listServices,
  readEditedService,
  readService,
  rejectService,
  restoreService,
  setServiceStatus,
} from '@/model/hub/calls'
import type { HubItemAnswer } from '@/model/hub/hub-answers'
import type { HubItem } from '@/model/hub/hub-items'
import { readHubItem } from '@/model/hub/read-hub-item'
import { authApiRequest, send } from '@/session/auth-request'

type Id = number | string

export async function fetchPublicHubItems(module: string, sub: string): Promise<readonly HubItem[]> {
  return toList((await readPublicly(listServices, { module, sub })).list).map(readHubItem)
}

export const fetchPublicHubItem = (id: Id) => readItem(readPublicly(readService, { id }))

/** Items of every status, of all kinds or of one. */
export async function fetchAdminHubItems(module?: string, sub?: string): Promise<readonly HubItem[]> {
  return toList((await send(listEditedServices, { module, sub })).list).map(readHubItem)
}

export async function fetchAdminHubItem(id: Id): Promise<HubItem> {
  return readHubItem((await send(readEditedService, { id })).item)
}

/** Creates the item when it has no id. What others than administrators save waits for a review. */
export async function saveAdminHubItem(item: HubItem): Promise<void> {
  const { id } = item
  // The record is sent whole, with the id that the path names, too.
  if (id) await authApiRequest<HubItemAnswer>({ ...requestOf(changeService, { ...item, id }), data: { ...item } })
  else await send(addService, item)
}

// Each of these is refused when somebody else has changed the item since it was loaded.

const seen = ({ id, revision }: HubItem) => ({ id: id!, revision })

export const setAdminHubItemStatus = (item: HubItem, status: 'online' | 'offline') =>
  readItem(send(setServiceStatus, { ...seen(item), status }))

export const deleteAdminHubItem = (item: HubItem) => readItem(send(deleteService, seen(item)))

/** Back to the status that it had. */
export const restoreAdminHubItem = (item: HubItem) => readItem(send(restoreService, seen(item)))

/** Puts a new item online, or carries out the changes that are asked for. */
export const approveAdminHubItem = (item: HubItem) =>
  readItem(send(approveService, { ...seen(item), seenSubmission: item.submitted_at ?? '' }))

export const rejectAdminHubItem = (item: HubItem, reason: string) =>
  readItem(send(rejectService, { ...seen(item), reason }))

/** By whoever made the changes that were not approved. */
export const dropRejectedHubChanges = (item: HubItem) => readItem(send(dropRefusedChanges, seen(item)))

async function readItem(answer: Promise<Partial<HubItemAnswer>>): Promise<HubItem | undefined> {
  const { item } = await answer
  return item && readHubItem(item)
}
