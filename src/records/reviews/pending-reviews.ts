/** The schools that wait for the signed-in person's review, and the reviews that they have begun. */
import { atLeastZero, firstPresent, firstText, toRecord } from '@/base/fields'
import { coerceMediaValueOrEmpty } from '@/base/media-ref'
import type { MyReviewItem, PendingReviewItem } from '@/model/reviews/review-answers'
import type { ReviewScope } from '@/model/reviews/review-form'
import { storage } from '@/phone/storage/storage'
import { getUserOwnerKey } from '@/session/session-store'
import { loadEnrollmentItems } from '../enrollment/enrollment-list'
import { readStoredRecord } from '../stored-record'
import { completeLabel, pickRecordCover } from './local-labels'
import { findDraftKeys, readReviewDraft, wipeAllReviewDrafts, type ReviewDraft } from './review-drafts'

const WIPE_KEY = 'reviews_pending_wipe_at_ms'
const pendingReviewsCloudKey = () => `pending_reviews_cloud_v1_${getUserOwnerKey()}`
const pendingReviewsDismissKey = () => `pending_reviews_dismiss_v1_${getUserOwnerKey()}`

export const institutionIdOf = (entry: unknown) => atLeastZero(firstPresent(entry, 'institutionId', 'institution_id'))

// --- stored ----------------------------------------------------------------------------------------------------------

/** The server's last list; null before the first sync. */
export function readPendingReviewsCloud(): unknown[] | null {
  const { items } = readStoredRecord(pendingReviewsCloudKey())
  return Array.isArray(items) ? items : null
}

/** `paidIds` are the schools that were paid for when the server was asked. */
export function writePendingReviewsCloud(items: readonly unknown[], paidIds: readonly number[]): void {
  storage.set(pendingReviewsCloudKey(), JSON.stringify({ items, paidIds, savedAt: Date.now() }))
}

/** The server's list can't know them yet. */
function paidSinceLastSync(): PendingReviewItem[] {
  const { paidIds } = readStoredRecord(pendingReviewsCloudKey())
  if (!Array.isArray(paidIds)) return []
  return paidSchools().filter(({ institutionId }) => !paidIds.includes(institutionId))
}

/** Schools that are never offered again, with the time at which that was settled. */
export function readPendingReviewDismissMap(): Map<number, number> {
  const entries = Object.entries(readStoredRecord(pendingReviewsDismissKey()))
  return new Map(entries.map(([id, at]) => [atLeastZero(id), atLeastZero(at)] as const).filter(([id, at]) => id && at))
}

/** Takes `{ institutionId, removedAt }` or bare ids. A dismissal only ever moves to a later time. */
export function applyDismissedPendingReviews(dismissals: readonly unknown[]): void {
  const dismissed = readPendingReviewDismissMap()
  for (const entry of dismissals) {
    const id = institutionIdOf(entry) || atLeastZero(entry)
    const at = atLeastZero(firstPresent(entry, 'removedAt', 'removed_at_ms')) || Date.now()
    if (id) dismissed.set(id, Math.max(at, dismissed.get(id) ?? 0))
  }
  if (dismissals.length > 0) storage.set(pendingReviewsDismissKey(), JSON.stringify(Object.fromEntries(dismissed)))
}

export function setReviewsPendingWipeAt(ms: number): void {
  if (ms > 0) storage.set(WIPE_KEY, ms)
  else storage.remove(WIPE_KEY)
}

export const myReviewsCacheKey = () => `my_reviews_list_cache_v1_${getUserOwnerKey()}`

/** For when staff have cleared all reviews on the server. Dismissals stay. */
export function wipeLocalReviewData(): void {
  wipeAllReviewDrafts()
  storage.remove(pendingReviewsCloudKey())
}

// --- listed ----------------------------------------------------------------------------------------------------------

export function toPendingReviewItem(item: unknown): PendingReviewItem {
  const { cover, coverRef } = toRecord(item)
  return {
    institutionId: institutionIdOf(item),
    institutionName: firstText(item, 'institutionName', 'title'),
    cover: coerceMediaValueOrEmpty(cover || coverRef),
    subtitle: firstText(item, 'subtitle'),
    isOffline: toRecord(item).isOffline === true,
  }
}

export function paidSchools(): PendingReviewItem[] {
  return loadEnrollmentItems()
    .filter(({ type, status }) => type === 'institution' && status === 'paid')
    .map(order => toPendingReviewItem({ ...order, institutionId: order.productId, cover: pickRecordCover(order) }))
}

/**
 * Each school once, at the place of its first entry; a later entry overlays an earlier one. Every review counts, whatever
 * has become of it.
 */
export function stillToReview(entries: readonly PendingReviewItem[], ownReviews: readonly unknown[]) {
  const settled = new Set([0, ...ownReviews.map(institutionIdOf), ...readPendingReviewDismissMap().keys()])
  const schools = new Map<number, PendingReviewItem>()
  for (const entry of entries.filter(({ institutionId }) => !settled.has(institutionId))) {
    const earlier = schools.get(entry.institutionId)
    schools.set(entry.institutionId, {
      ...entry,
      institutionName: entry.institutionName || (earlier?.institutionName ?? ''),
      cover: entry.cover || (earlier?.cover ?? ''),
    })
  }
  return [...schools.values()].map(school => ({
    ...school,
    ...completeLabel('institution', school.institutionId, school),
  }))
}

/**
 * The server's list decides on all schools that were paid for when it was made; on the others the paid orders do. A school
 * with a draft is among the drafts.
 */
export function listPendingReviews(ownReviews: readonly unknown[]): PendingReviewItem[] {
  const begun = findDraftKeys().flatMap(({ scope, targetId }) => (scope === 'institution' ? targetId : []))
  const listed = readPendingReviewsCloud()?.map(toPendingReviewItem)
  const entries = listed ? [...paidSinceLastSync(), ...listed] : paidSchools()
  return stillToReview(entries, ownReviews).filter(
    ({ institutionId, isOffline }) => !isOffline && !begun.includes(institutionId),
  )
}

export function countPendingReviews(ownReviews: readonly unknown[]): number {
  return listPendingReviews(ownReviews).length
}

export interface ListedReviewDraft extends ReviewDraft {
  draftKey: string
  scope: ReviewScope
  targetId: number
  /** A follow-up whose time is over: it can only be read. */
  isTooLate: boolean
}

/**
 * Drafts of first reviews, the newest first. A follow-up is continued from its review; once that no longer takes one, its
 * words would be nowhere else.
 */
export function listReviewDrafts(ownReviews: readonly MyReviewItem[] = []): ListedReviewDraft[] {
  const closed = new Set(ownReviews.filter(({ canFollowup }) => !canFollowup).map(institutionIdOf))
  const places = [
    ...findDraftKeys().map(place => ({ ...place, isTooLate: false })),
    ...findDraftKeys('followup').flatMap(place => (closed.has(place.targetId) ? { ...place, isTooLate: true } : [])),
  ]
  return places
    .flatMap(place => {
      const draft = readReviewDraft(place.draftKey)
      return draft ? { ...draft, ...place, ...completeLabel(place.scope, place.targetId, draft) } : []
    })
    .sort((a, b) => b.savedAt - a.savedAt)
}
