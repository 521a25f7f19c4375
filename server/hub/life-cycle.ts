/**
 * The way of a service: draft or pending, online, offline, deleted. Only administrators publish; what other staff save
 * waits for them, beside the published version if there is one. Each function alters the item that it is handed.
 */
import { SPORTS_CLASS } from '@/model/hub/hub-tables'
import { isSameValue, layChangesOver } from '@/base/changes'
import { readReviewFigures } from '@/model/hub/sports-class'
import { fieldsWithPendingChanges, hubItemPending, readHubFields, type HubFields } from '@/model/hub/hub-fields'
import type { User } from '../account/records'
import type { Collection, Stored } from '../core/documents'
import { ApiProblem } from '../core/problem'
import { nextMark } from '../core/versions'
import type { StoredHubItem } from './records'

/** Whoever has the item open hears of the change when they save. Without `by` it was no person. */
export function changeItem(
  items: Collection<StoredHubItem>,
  id: number,
  by: number | null,
  alter: (item: StoredHubItem) => void,
): Stored<StoredHubItem> {
  const before = items.get(id)
  return items.update(id, item => {
    alter(item)
    if (!isSameValue(item, before)) item.version = nextMark(item.version, by)
  })!
}

function notInThisState(): ApiProblem {
  return new ApiProblem(409, 'WRONG_STATE', ['内容状态已变化，请刷新后重试', 'Its status has changed. Please refresh'])
}

function changedFields(before: HubFields, after: HubFields): Partial<HubFields> {
  const changed = Object.entries(after).filter(([name, value]) => !isSameValue(value, before[name as keyof HubFields]))
  return Object.fromEntries(changed)
}

function writeFields(item: StoredHubItem, fields: HubFields): void {
  const before = readHubFields(item)
  if (isSameValue(fields, before)) return
  const rejected = item.rejected_content && { ...before, ...item.rejected_content }
  // Under their old names they would show again once the new ones are emptied.
  Object.assign(item, fields, { coverImage: undefined, priceText: undefined, isRecommended: undefined })
  // What somebody may still submit again lies over the newer item.
  if (rejected) keepRejected(item, changedFields(fields, layChangesOver(fields, before, rejected)))
}

function keepRejected(item: StoredHubItem, changes: Partial<HubFields>): void {
  if (Object.keys(changes).length) item.rejected_content = changes
  else dropRejectedChanges(item)
}

function dropPendingChanges(item: StoredHubItem): void {
  delete item.has_pending
  delete item.pending_content
}

export function dropRejectedChanges(item: StoredHubItem): void {
  delete item.rejected_content
  delete item.reject_reason
}

/** The recommendation and the rating are the administrators' to set. */
function withoutPromotion(item: StoredHubItem, sent: HubFields): HubFields {
  const { is_recommended, content } = readHubFields(item)
  const rating = item.sub_category === SPORTS_CLASS && { rating: readReviewFigures(content).rating }
  return { ...sent, is_recommended, content: { ...sent.content, ...rating } }
}

const versionsOf = (item: StoredHubItem) => [readHubFields(item), item.pending_content, item.rejected_content]

export function saveItem(item: StoredHubItem, sent: HubFields, { id, role }: Pick<Stored<User>, 'id' | 'role'>): void {
  if (item.status === 'deleted') throw notInThisState()
  // The form has shown what waits, so that goes online with it.
  if (role === 'admin') return publish(item, sent)
  const before = versionsOf(item)
  const fields = withoutPromotion(item, sent)
  if (item.status === 'online' || item.status === 'offline') submitChanges(item, fields, role)
  else writeFields(item, { ...fields, status: fields.status === 'online' ? 'pending' : fields.status })
  if (isSameValue(versionsOf(item), before)) return
  dropRejectedChanges(item)
  Object.assign(item, { submitted_at: new Date().toISOString(), submitted_by: id })
}

function publish(item: StoredHubItem, fields: HubFields): void {
  writeFields(item, fields)
  dropPendingChanges(item)
  settleRefusal(item)
}

/** Online, a new item is no longer refused. The reason of refused changes stays with them. */
function settleRefusal(item: StoredHubItem): void {
  if (item.status === 'online' && !item.rejected_content) delete item.reject_reason
}

/** What families have seen stays as it is until an administrator has seen the changes, also while it is offline. */
function submitChanges(item: StoredHubItem, fields: HubFields, role: User['role']): void {
  if (item.has_pending && item.status === 'online' && role === 'sport_supervisor') {
    throw new ApiProblem(409, 'REVIEW_PENDING', [
      '已有内容在审核中，请等待管理员处理',
      'A change is waiting for its review already',
    ])
  }
  const isWanted = fields.status === 'online' || fields.status === 'pending'
  const changes = changedFields(readHubFields(item), { ...fields, status: isWanted ? 'online' : 'offline' })
  if (Object.keys(changes).length) Object.assign(item, { has_pending: true, pending_content: changes })
  else dropPendingChanges(item)
}

function requireWaiting(item: StoredHubItem): void {
  if (!hubItemPending(item)) throw notInThisState()
}

export function approveItem(item: StoredHubItem): void {
  requireWaiting(item)
  publish(item, fieldsWithPendingChanges(item))
}

/** A new item goes offline, since lists count drafts as waiting too. From there it can be submitted again. */
export function rejectItem(item: StoredHubItem, reason: string): void {
  requireWaiting(item)
  if (item.pending_content) item.rejected_content = item.pending_content
  else item.status = 'offline'
  item.reject_reason = reason
  dropPendingChanges(item)
}

export function setItemStatus(item: StoredHubItem, status: 'online' | 'offline'): void {
  if (item.status === 'deleted') throw notInThisState()
  item.status = status
  settleRefusal(item)
  // When that was all that somebody had asked for, nothing waits any more.
  const { status: asked, ...others } = item.pending_content ?? {}
  if (asked !== status) return
  if (Object.keys(others).length) item.pending_content = others
  else dropPendingChanges(item)
}

export function deleteItem(item: StoredHubItem): void {
  if (item.status !== 'deleted') Object.assign(item, { status: 'deleted', statusBeforeDeletion: item.status })
}

export function restoreItem(item: StoredHubItem): void {
  if (item.status !== 'deleted') throw notInThisState()
  item.status = item.statusBeforeDeletion ?? 'offline'
  delete item.statusBeforeDeletion
}
