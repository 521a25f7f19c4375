/** Reads what a family sends as a review or a follow-up. */
import { extname } from 'node:path'
import type { Sent } from '@/base/calls'
import { collectMediaRefs, parseMediaRefOrKey, type MediaRef } from '@/base/media-ref'
import type { EditedFiles } from '@/model/reviews/calls'
import type { ReviewBody } from '@/model/reviews/review-answers'
import { REVIEW_MAX_IMAGES, REVIEW_MAX_LENGTH } from '@/model/reviews/review-form'
import { normalizeDimensionRatings } from '@/model/reviews/review-rating'
import { flag, list, number, optional, readInput, record, text, wholeNumber } from '../core/input'
import { ApiProblem } from '../core/problem'
import { extensionOfName, type FileKind } from '../media/file-kinds'
import type { MediaStore } from '../media/media'
import { languageOf } from './public-reviews'
import type { Review, TranslatedText } from './records'

/**
 * Checks the body of a review or follow-up and turns it into the fields that are stored.
 * readSentReview reads the body twice, once for stars and words and once through readSentFiles for
 * attachments, and spreads both results into one partial review. An attachment becomes a media
 * ref, taken over from the edited review or made from the sender's own upload. Nothing is written
 * to the database here; that is left to the callers.
 */
const fileInput = text({ max: 2000 })

export const starsInput = wholeNumber({ min: 1, max: 5 })

export function readSentReview(body: Sent<ReviewBody>, uid: number, media: MediaStore, edited?: Review) {
  const sent = readInput(body, {
    rating: starsInput,
    dimensionRatings: optional(record()),
    content: optional(text({ max: REVIEW_MAX_LENGTH })),
    isAnonymous: optional(flag()),
  })
  // Parts left out still get a value: without content the text is empty and its translation
  // skipped, and without a flag the review is not anonymous.
  return {
    rating: sent.rating,
    dimensionRatings: normalizeDimensionRatings(sent.dimensionRatings, sent.rating),
    ...untranslated(sent.content ?? ''),
    ...readSentFiles(body, uid, media, edited),
    isAnonymous: sent.isAnonymous ?? false,
  } satisfies Partial<Review>
}

/** Each file must be the sender's own upload for a review, or one that the `edited` review has already. */
export function readSentFiles(body: Sent<EditedFiles>, uid: number, media: MediaStore, edited?: Review) {
  const sent = readInput(body, {
    images: optional(list(fileInput, { max: REVIEW_MAX_IMAGES })),
    videos: optional(list(fileInput, { max: 1 })),
    audioUrl: optional(fileInput),
    // A recorder told to stop after a minute records a little more.
    audioDurationSec: optional(number({ min: 0, max: 65 })),
  })
  const kept = collectMediaRefs([edited?.images, edited?.videos, edited?.audio])

  function fileOf(value: string, kind: FileKind): MediaRef {
    const key = parseMediaRefOrKey(value)?.key ?? ''
    const known = kept.find(ref => ref.key === key)
    // The stored ref is returned unchanged, so an edit keeps its `updatedAt` and the file needn't
    // pass the upload check below.
    if (known) return known
    const isOwn = key.startsWith('reviews/') && media.isUploadOf(uid, key)
    // The extension must also fit the kind: a photo's key sent among the videos is refused.
    if (!isOwn || extensionOfName(key, kind) !== extname(key)) throw unknownFile
    return { key, updatedAt: media.updatedAt(key) }
  }

  // A list left out becomes empty, so an edit must name again each file it wants to keep. A
  // duration without a recording is stored as 0.
  return {
    images: (sent.images ?? []).map(value => fileOf(value, 'image')),
    videos: (sent.videos ?? []).map(value => fileOf(value, 'video')),
    audio: sent.audioUrl ? fileOf(sent.audioUrl, 'audio') : null,
    audioDurationSec: sent.audioUrl ? (sent.audioDurationSec ?? 0) : 0,
  } satisfies Partial<Review>
}

export function readSentFollowup(body: Sent<{ content: string }>): TranslatedText {
  return untranslated(readInput(body, { content: text({ min: 1, max: REVIEW_MAX_LENGTH }) }).content)
}

export function untranslated(content: string): TranslatedText {
  if (!content) return { content, contentLang: '', contentTranslated: '', translationStatus: 'skipped' }
  return { content, contentLang: languageOf(content), contentTranslated: '', translationStatus: 'pending' }
}

const unknownFile = new ApiProblem(400, 'UNKNOWN_FILE', [
  '图片、视频或语音已失效，请删除后重新添加',
  'A photo, video or voice is no longer there. Please remove it and add it again',
])
