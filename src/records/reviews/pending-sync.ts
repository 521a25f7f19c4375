/** Keeps the schools that wait for a review in step with the server. */
import { appEventBus } from '@/base/event-bus'
import { atLeastZero, toList } from '@/base/fields'
import { writeLogLine } from '@/base/log'
import { listPendingReviews, mergePendingReviews } from '@/model/reviews/calls'
import type { PendingReviewsAnswer } from '@/model/reviews/review-answers'
import { send } from '@/session/auth-request'
import { ownerMemory } from '@/session/owner/owner-store'
import { isSignedInAs, ownerSync } from '@/session/owner/owner-sync'
import { syncEnrollmentOrders } from '../enrollment/order-sync'
import {
  applyDismissedPendingReviews,
  institutionIdOf,
  paidSchools,
  readPendingReviewDismissMap,
  readPendingReviewsCloud,
  setReviewsPendingWipeAt,
  stillToReview,
  toPendingReviewItem,
  writePendingReviewsCloud,
} from './pending-reviews'

/**
 * `ownerSync` hands `exchange` nothing but the owner, so the reviews travel from
 * `syncPendingReviews` through this memory.
 */
const ownReviews = ownerMemory<readonly unknown[]>(() => [])

interface SyncResult extends PendingReviewsAnswer {
  isSynced: boolean
  paidIds: number[]
}

async function exchange(owner: string): Promise<SyncResult> {
  // Taken before the request. A school that is paid for while the server answers is then missing
  // from `paidIds`, and is still offered from its order.
  const paid = paidSchools()
  const paidIds = paid.map(institutionIdOf)
  const known = [...paid, ...toList(readPendingReviewsCloud()).map(toPendingReviewItem)]
  const items = stillToReview(known, ownReviews.read())
  const removed = [...readPendingReviewDismissMap()].map(([institutionId, removedAt]) => ({ institutionId, removedAt }))
  try {
    return { ...(await send(mergePendingReviews, { items, removed })), isSynced: true, paidIds }
  } catch (error) {
    // After a change of account the second request would fetch the list of somebody else, so the
    // error ends the exchange.
    if (!isSignedInAs(owner)) throw error
    writeLogLine('warn', 'pending-reviews', 'sync failed', error)
    return { ...(await send(listPendingReviews)), isSynced: false, paidIds }
  }
}

function apply(answer: SyncResult, owner: string): void {
  // The server's dismissals go in first, so that they already filter the items below.
  applyDismissedPendingReviews(toList(answer.dismissed))
  const dismissed = readPendingReviewDismissMap()
  const items = toList(answer.items).filter(item => !dismissed.has(institutionIdOf(item)))
  // Has to be read before the new list overwrites it, as the comparison further down needs the old
  // one.
  const before = toList(readPendingReviewsCloud()).map(institutionIdOf)
  writePendingReviewsCloud(items, answer.paidIds)
  // A list that was only read replaces the stored one, but a school missing from it is no reason
  // to dismiss that school.
  if (!answer.isSynced) return

  // What the server has taken off the list must not come back through a paid order on this phone.
  const listed = items.map(institutionIdOf)
  // With 7 and 8 before and only 8 now, 7 is dismissed. Ids dismissed already are left out,
  // because a bare id is given the present time and would move their dismissal forward.
  applyDismissedPendingReviews(before.filter(id => !listed.includes(id) && !dismissed.has(id)))
  const pendingWipeAt = atLeastZero(answer.pendingWipeAt)
  // A zero is not passed on, since `setReviewsPendingWipeAt` would then remove the time that is
  // stored.
  if (pendingWipeAt) setReviewsPendingWipeAt(pendingWipeAt)
  void syncEnrollmentOrders(owner, { force: true })
  appEventBus.emit('pending_reviews_synced', { items, pendingWipeAt })
}

const sync = ownerSync({ name: 'pending-reviews', send: exchange, apply })

/** Never rejects. Afterwards `listPendingReviews` gives the server's list. */
export async function syncPendingReviews(reviewList: readonly unknown[]): Promise<void> {
  ownReviews.write(reviewList)
  await sync.runFresh()
}
