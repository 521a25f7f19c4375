/** Unfinished reviews on this phone: one for each person, school or service, and mode. */
import { atLeastZero, firstText, toList, toRecord, toText } from '@/base/fields'
import { coerceMediaValueOrEmpty, type MediaValue } from '@/base/media-ref'
import {
  cutReviewText,
  hasFile,
  nextImageItemId,
  type ReviewFile,
  type ReviewForm,
  type ReviewMode,
  type ReviewScope,
} from '@/model/reviews/review-form'
import { clampPickerRating, normalizeDimensionRatings } from '@/model/reviews/review-rating'
import { storage } from '@/phone/storage/storage'
import { getCurrentUser } from '@/session/session-store'
import { readStoredRecord } from '../stored-record'

const REVIEW_DRAFT_PREFIX = 'review-write-draft:'

/** What the list of drafts shows of the school or service. "" where it isn't known. */
export interface ReviewTargetLabel {
  institutionName: string
  cover: MediaValue
}

export interface ReviewDraft extends ReviewTargetLabel {
  form: ReviewForm
  /** The review that an edit draft belongs to, else 0. */
  reviewId: number
  /**
   * Milliseconds, set by `writeReviewDraft` itself; the list of drafts is sorted by it.
   */
  savedAt: number
}

/**
 * Person 1's first review of school 7 gives `review-write-draft:institution:1:7:write`. The
 * pattern in `findDraftKeys` takes this apart again, so the two must change together.
 */
export function buildReviewDraftKey(uid: unknown, targetId: number, mode: ReviewMode, scope: ReviewScope): string {
  return `${REVIEW_DRAFT_PREFIX}${scope}:${Number(uid) || 0}:${targetId}:${mode}`
}

function readFile(stored: unknown): ReviewFile {
  return { local: firstText(stored, 'local'), remote: firstText(stored, 'remote') }
}

/**
 * Rebuilds the whole form from untrusted storage fields: each one is checked or given an empty
 * value, so a damaged draft still opens. Null means that nothing is stored under the key.
 */
export function readReviewDraft(key: string): ReviewDraft | null {
  const stored = readStoredRecord(key)
  if (Object.keys(stored).length === 0) return null
  // Needed before the form is built, because the dimension ratings are normalized against the
  // overall one.
  const rating = clampPickerRating(stored.rating)
  const images = toList(stored.imageItems).map(item => {
    // The flag is added only when it is true; otherwise the image has no such key at all. An image
    // stored without an id gets a new one.
    const isOriginal = toRecord(item).isOriginal === true
    return { id: firstText(item, 'id') || nextImageItemId(), ...readFile(item), ...(isOriginal && { isOriginal }) }
  })
  // The poster can be stored beside the video or inside it, and the one beside it wins.
  // `writeReviewDraft` stores both.
  const poster = toText(stored.videoPosterSrc) || toText(toRecord(stored.videoItem).poster)
  const video = { ...readFile(stored.videoItem), poster }
  return {
    form: {
      content: typeof stored.content === 'string' ? cutReviewText(stored.content) : '',
      rating,
      dimensionRatings: normalizeDimensionRatings(stored.dimensionRatings, rating),
      isAnonymous: stored.isAnonymous === true,
      imageItems: images.filter(hasFile),
      videoItem: hasFile(video) ? video : null,
      voiceDraftPath: toText(stored.voiceDraftPath),
      voiceDraftSec: atLeastZero(stored.voiceDraftSec),
      voiceDraftSize: atLeastZero(stored.voiceDraftSize),
      audioUrl: toText(stored.audioUrl),
    },
    institutionName: firstText(stored, 'institutionName', 'instName'),
    cover: coerceMediaValueOrEmpty(stored.cover || stored.instCover),
    reviewId: atLeastZero(stored.reviewId),
    savedAt: atLeastZero(stored.savedAt),
  }
}

/**
 * The form, the label and the review id are stored flat in one object, which is the shape that
 * `readReviewDraft` expects.
 */
export function writeReviewDraft(key: string, { form, ...rest }: Omit<ReviewDraft, 'savedAt'>): void {
  const forOlderVersions = {
    ratingTouched: true,
    videoPosterSrc: form.videoItem?.poster ?? '',
    instName: rest.institutionName,
    instCover: rest.cover,
  }
  storage.set(key, JSON.stringify({ ...form, ...rest, ...forOlderVersions, savedAt: Date.now() }))
}

export function removeReviewDraft(key: string): void {
  storage.remove(key)
}

const allDraftKeys = () => storage.keys().filter(key => key.startsWith(REVIEW_DRAFT_PREFIX))

/** The signed-in person's drafts, by default of first reviews. Keys of older versions name no scope, and are about schools. */
export function findDraftKeys(
  wanted: ReviewMode = 'write',
): { draftKey: string; scope: ReviewScope; targetId: number }[] {
  // Compared as text with the digits in the key. Without a signed-in person no key can match.
  const ownUid = toText(getCurrentUser()?.uid)
  return allDraftKeys().flatMap(draftKey => {
    // The first place, the whole match, is skipped. `review-write-draft:hub:1:8:write` gives hub,
    // 1, 8 and write. A key that doesn't fit leaves all parts undefined and drops out at the next
    // line.
    const [, scope, uid, target, mode] = /^[^:]+:(?:(institution|hub):)?(\d+):(\d+):(\w+)$/.exec(draftKey) ?? []
    if (uid !== ownUid || !Number(target) || mode !== wanted) return []
    return { draftKey, scope: scope === 'hub' ? 'hub' : 'institution', targetId: Number(target) }
  })
}

/** The drafts of everybody who has used this phone. */
export function wipeAllReviewDrafts(): void {
  // The filtered keys are an array of their own, so removing entries doesn't disturb the loop.
  allDraftKeys().forEach(removeReviewDraft)
}
