/** A review while it is being written. Drafts store these fields, so their names are fixed. */
import { atLeastZero, firstText, isRecord, scalarTextOrEmpty, toList } from '@/base/fields'
import { parseMediaRefOrKey, type MediaValue } from '@/base/media-ref'
import type { EditableReview, ReviewBody } from './review-answers'
import { clampPickerRating, normalizeDimensionRatings, type DimensionRatings } from './review-rating'

export const REVIEW_MAX_LENGTH = 500
export const REVIEW_MAX_IMAGES = 6
export const REVIEW_MAX_VIDEO_SECONDS = 60
export const REVIEW_MAX_VIDEO_MEGABYTES = 200

export type ReviewScope = 'institution' | 'hub'
export type ReviewMode = 'write' | 'edit' | 'followup'

/** A file of this phone, the address or key that its upload gave, or both. "" for the one that is missing. */
export interface ReviewFile {
  local: string
  remote: string
}

interface ReviewPicture extends ReviewFile {
  id: string
  /** As it was picked: too large to be shown or sent, until a smaller copy takes its place. */
  isOriginal?: boolean
}

export interface ReviewForm {
  /** As it was typed. */
  content: string
  rating: number
  dimensionRatings: DimensionRatings
  isAnonymous: boolean
  imageItems: ReviewPicture[]
  videoItem: (ReviewFile & { poster: string }) | null
  voiceDraftPath: string
  voiceDraftSec: number
  voiceDraftSize: number
  /** "" until the voice is uploaded. */
  audioUrl: string
}

export const NO_VOICE = { voiceDraftPath: '', voiceDraftSec: 0, voiceDraftSize: 0, audioUrl: '' } as const

export function emptyReviewForm(): ReviewForm {
  const stars = { rating: 5, dimensionRatings: normalizeDimensionRatings(null) }
  return { content: '', ...stars, isAnonymous: false, imageItems: [], videoItem: null, ...NO_VOICE }
}

let imageCount = 0

export function nextImageItemId(): string {
  return `review-img-${Date.now()}-${++imageCount}`
}

export const hasFile = (file: ReviewFile | null) => Boolean(file?.local || file?.remote)
export const voiceOf = (form: ReviewForm): ReviewFile => ({ local: form.voiceDraftPath, remote: form.audioUrl })

/** The file of this phone where there is one. An upload's address expires, so it is shown by its key. */
export function shownSourceOf({ local, remote }: ReviewFile): MediaValue {
  return local || (parseMediaRefOrKey(remote) ?? remote)
}

/** Stars and the anonymity switch alone are not worth a draft. */
export function hasMeaningfulReviewContent(form: ReviewForm): boolean {
  return form.content.trim() !== '' || [...form.imageItems, form.videoItem, voiceOf(form)].some(hasFile)
}

/** Never ends in half an emoji. */
export function cutReviewText(text: string): string {
  return text.slice(0, REVIEW_MAX_LENGTH).replace(/[\uD800-\uDBFF]$/, '')
}

export function appendTranscript(content: string, transcript: string): string {
  return cutReviewText([content.trim(), transcript.trim()].filter(Boolean).join('\n'))
}

function referenceText(value: unknown): string {
  return scalarTextOrEmpty(isRecord(value) ? firstText(value, 'key', 'url', 'src') : value)
}

export function formOfReview(review: EditableReview): ReviewForm {
  const rating = clampPickerRating(review.rating)
  const images = toList(review.images).map(referenceText).filter(Boolean)
  const video = referenceText(toList(review.videos)[0])
  return {
    content: review.content ?? '',
    rating,
    dimensionRatings: normalizeDimensionRatings(review.dimensionRatings, rating),
    isAnonymous: Boolean(review.isAnonymous),
    imageItems: images.map(remote => ({ id: nextImageItemId(), local: '', remote })),
    videoItem: video ? { local: '', remote: video, poster: '' } : null,
    ...NO_VOICE,
    audioUrl: referenceText(review.audioUrl),
    voiceDraftSec: atLeastZero(review.audioDurationSec),
  }
}

/** For a form whose files are all uploaded. */
export function reviewBodyOf(form: ReviewForm): ReviewBody {
  const { rating, dimensionRatings, content, imageItems, videoItem, audioUrl, voiceDraftSec, isAnonymous } = form
  return {
    rating,
    dimensionRatings: { ...dimensionRatings },
    content: content.trim(),
    images: imageItems.map(({ remote }) => remote).filter(Boolean),
    videos: videoItem?.remote ? [videoItem.remote] : [],
    audioUrl,
    audioDurationSec: audioUrl ? voiceDraftSec : 0,
    isAnonymous,
  }
}
