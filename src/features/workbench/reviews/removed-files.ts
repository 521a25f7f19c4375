/**
 * The files that a moderator has taken off waiting reviews. They are deleted with the approval; until then, no list that
 * is loaded anew brings them back.
 */
import { reactive } from 'vue'
import type { MediaValue } from '@/base/media-ref'
import { ownerMemory } from '@/session/owner/owner-store'
import type { ReviewFiles } from '../shell/use-audit-media'
import { fileKey, needsContentAudit, reviewPath, type AuditReviewItem } from './audit-reviews'

const removedKeys = ownerMemory(() => reactive(new Map<string, readonly string[]>()))

/** A review that its author has sent anew is looked at afresh. */
const roundOf = (review: AuditReviewItem) => `${reviewPath(review)} ${review.userResubmitCount}`
const keysOf = ({ images, videos, audioUrl }: ReviewFiles) => [...images, ...videos, audioUrl].map(fileKey)

export function removeFiles(review: AuditReviewItem, left: Partial<ReviewFiles>): void {
  const keysLeft = keysOf({ ...review, ...left })
  const removed = removedKeys.read()
  const fresh = keysOf(review).filter(key => !keysLeft.includes(key))
  removed.set(roundOf(review), [...(removed.get(roundOf(review)) ?? []), ...fresh])
}

export function restoreFiles(review: AuditReviewItem): void {
  removedKeys.read().delete(roundOf(review))
}

export function withoutRemovedFiles(review: AuditReviewItem): AuditReviewItem {
  const removed = (needsContentAudit(review) && removedKeys.read().get(roundOf(review))) || []
  if (!keysOf(review).some(key => removed.includes(key))) return review
  const isLeft = (file: MediaValue) => !removed.includes(fileKey(file))
  return {
    ...review,
    images: review.images.filter(isLeft),
    videos: review.videos.filter(isLeft),
    ...(!isLeft(review.audioUrl) && { audioUrl: '', audioDurationSec: 0 }),
    mediaEdited: true,
  }
}
