/**
 * The way of a service: draft or pending, online, offline, deleted. Only administrators publish; what other staff save
 * waits for them, beside the published version if there is one. Each function alters the item that it is handed.
 */
import { isDeepStrictEqual } from 'node:util'
import { readReviewFigures } from '@/model/hub/fitness-class'
import { fieldsWithPendingChanges, hubItemPending, readHubFields, type HubFields } from '@/model/hub/hub-fields'
import type { Role } from '../account/records'
import { ApiProblem } from '../core/problem'
import type { StoredHubItem } from './records'

function notInThisState(): ApiProblem {
  return new ApiProblem(409, 'WRONG_STATE', ['内容状态已变化，请刷新后重试', 'Its status has changed. Please refresh'])
}

const submittedAnew = new ApiProblem(409, 'SUBMITTED_ANEW', [
  '内容已重新提交，请重新审核',
  'This was submitted anew. Please check it again',
])

function changedFields(before: HubFields, after: HubFields): Partial<HubFields> {
  const changed = Object.entries(after).filter(
    ([name, value]) => !isDeepStrictEqual(value, before[name as keyof HubFields]),
  )
  return Object.fromEntries(changed)
}

function writeFields(item: StoredHubItem, fields: HubFields): void {
  if (isDeepStrictEqual(fields, readHubFields(item))) return
  // Under their old names they would show again once the new ones are emptied.
  Object.assign(item, fields, { coverImage: undefined, priceText: undefined, isRecommended: undefined })
}

function dropPendingChanges(item: StoredHubItem): void {
  delete item.has_pending
  delete item.pending_content
}

/** The recommendation and the rating are the administrators' to set. */
function withoutPromotion(item: StoredHubItem, sent: HubFields): HubFields {
  const { is_recommended, content } = readHubFields(item)
  const rating = item.sub_category === 'swim' && { rating: readReviewFigures(content).rating }
  return { ...sent, is_recommended, content: { ...sent.content, ...rating } }
}

const versionsOf = (item: StoredHubItem) => [readHubFields(item), item.pending_content]

export function saveItem(item: StoredHubItem, sent: HubFields, role: Role): void {
  if (item.status === 'deleted') throw notInThisState()
  if (role === 'admin') return saveAsAdmin(item, sent)
  const before = versionsOf(item)
  const fields = withoutPromotion(item, sent)
  if (item.status === 'online') submitChanges(item, fields, role)
  else {
    writeFields(item, { ...fields, status: fields.status === 'online' ? 'pending' : fields.status })
    dropPendingChanges(item)
  }
  if (!isDeepStrictEqual(versionsOf(item), before)) item.submitted_at = new Date().toISOString()
}

/** The form has shown the waiting changes, so they are published with it; but a form left untouched approves nothing. */
function saveAsAdmin(item: StoredHubItem, sent: HubFields): void {
  // The button of a fitness class says "publish".
  const isUntouched = item.sub_category !== 'swim' && isDeepStrictEqual(sent, fieldsWithPendingChanges(item))
  if (isUntouched) return
  writeFields(item, sent)
  dropPendingChanges(item)
}

function submitChanges(item: StoredHubItem, fields: HubFields, role: Role): void {
  if (item.has_pending && role === 'sport_supervisor') {
    throw new ApiProblem(409, 'REVIEW_PENDING', [
      '已有内容在审核中，请等待管理员处理',
      'A change is waiting for its review already',
    ])
  }
  const changes = changedFields(readHubFields(item), fields)
  if (Object.keys(changes).length) Object.assign(item, { has_pending: true, pending_content: changes })
  else dropPendingChanges(item)
}

function requireWaiting(item: StoredHubItem): void {
  if (!hubItemPending(item)) throw notInThisState()
}

/** A change may also ask to take the item down. `seenSubmission` is the `submitted_at` that the administrator had on screen. */
export function approveItem(item: StoredHubItem, seenSubmission: string | null): void {
  requireWaiting(item)
  if (seenSubmission !== null && seenSubmission !== (item.submitted_at ?? '')) throw submittedAnew
  writeFields(item, { ...fieldsWithPendingChanges(item), status: item.pending_content?.status ?? 'online' })
  dropPendingChanges(item)
}

/** A new item goes offline, since lists count drafts as waiting too. From there it can be submitted again. */
export function rejectItem(item: StoredHubItem): void {
  requireWaiting(item)
  if (item.status !== 'online') item.status = 'offline'
  dropPendingChanges(item)
}

export function setItemStatus(item: StoredHubItem, status: 'online' | 'offline'): void {
  if (item.status === 'deleted') throw notInThisState()
  item.status = status
}

export function deleteItem(item: StoredHubItem): void {
  if (item.status !== 'deleted') Object.assign(item, { status: 'deleted', statusBeforeDeletion: item.status })
}

export function restoreItem(item: StoredHubItem): void {
  if (item.status !== 'deleted') throw notInThisState()
  item.status = item.statusBeforeDeletion ?? 'offline'
  delete item.statusBeforeDeletion
}
