/** Which rejections of their reviews a person has seen. One with another reason is new again. */
import { toList, toRecord, toText } from '@/base/fields'
import { storage } from '@/phone/storage/storage'
import { readStoredRecord } from '../stored-record'

const MARKS_KEY = 'review_reject_read_v1'

/**
 * Review 12 with the reason "blurry" gives `12:blurry`, whether the id is a number or a string.
 * The reason is part of the key, so a changed one finds no mark.
 */
const reviewRejectReadKey = (reviewId: unknown, reasonLabel: unknown) =>
  `${Number(reviewId) || 0}:${toText(reasonLabel)}`

export function markReviewRejectRead(reviewId: number | string | undefined, reasonLabel: string | undefined): void {
  // A rejection without a reason is not counted below either, so it needs no mark.
  if (!reviewId || !toText(reasonLabel)) return
  const marks = { ...readStoredRecord(MARKS_KEY), [reviewRejectReadKey(reviewId, reasonLabel)]: Date.now() }
  storage.set(MARKS_KEY, JSON.stringify(marks))
}

export function countUnreadReviewRejects(ownReviews: readonly unknown[]): number {
  const marks = readStoredRecord(MARKS_KEY)
  return toList(ownReviews)
    .map(toRecord)
    .filter(({ needsAction, rejectReasonLabel }) => needsAction && toText(rejectReasonLabel))
    .filter(({ id, rejectReasonLabel }) => !marks[reviewRejectReadKey(id, rejectReasonLabel)]).length
}
