import { ref, watch } from 'vue'
import { persistTempFile } from '@/media/cache/local-files'
import {
  emptyReviewForm,
  hasFile,
  hasMeaningfulReviewContent,
  NO_VOICE,
  voiceOf,
  type ReviewForm,
  type ReviewMode,
  type ReviewScope,
} from '@/model/reviews/review-form'
import { videoThumbnail } from '@/phone/capture/videos'
import { onPageHide, onPageUnload, usePageTimers } from '@/phone/pages'
import { fileExists } from '@/phone/storage/files'
import {
  buildReviewDraftKey,
  readReviewDraft,
  removeReviewDraft,
  writeReviewDraft,
  type ReviewTargetLabel,
} from '@/records/reviews/review-drafts'
import { getCurrentUser } from '@/session/session-store'

const SAVE_DELAY_MS = 120

/**
 * The form of the writing page, and the draft that follows it. Nothing is saved before `restoreReviewDraft` has ended or
 * after `clearReviewDraft`. Files are made persistent before they enter the form, so a save never waits and none can
 * overtake another.
 */
export function useReviewDraft(scope: ReviewScope, targetId: number, labelOf: () => ReviewTargetLabel) {
  const uid = getCurrentUser()?.uid
  const form = ref(emptyReviewForm())
  const { later } = usePageTimers()
  let draft: { key: string; mode: ReviewMode; reviewId: number } | null = null
  let cancelScheduledSave: (() => void) | null = null
  let isPageGone = false

  /** Without a draft the form begins as `start`. An edit draft counts only for the review that it was made of. */
  async function restoreReviewDraft(mode: ReviewMode, start = emptyReviewForm(), reviewId = 0): Promise<void> {
    saveChanges()
    draft = null
    const key = buildReviewDraftKey(uid, targetId, mode, scope)
    const stored = readReviewDraft(key)
    form.value = stored?.reviewId === reviewId ? await withoutLostFiles(stored.form) : start
    draft = { key, mode, reviewId }
  }

  function saveReviewDraftNow(): void {
    cancelScheduledSave?.()
    cancelScheduledSave = null
    // The same draft may be open on another page by now.
    if (!draft || isPageGone) return
    if (draft.mode === 'write' && !hasMeaningfulReviewContent(form.value)) removeReviewDraft(draft.key)
    else writeReviewDraft(draft.key, { form: form.value, ...labelOf(), reviewId: draft.reviewId })
  }

  function saveChanges(): void {
    if (cancelScheduledSave) saveReviewDraftNow()
  }

  function scheduleDraftSave(): void {
    cancelScheduledSave?.()
    cancelScheduledSave = draft && later(saveReviewDraftNow, SAVE_DELAY_MS)
  }

  function clearReviewDraft(): void {
    if (draft) removeReviewDraft(draft.key)
    draft = null
  }

  watch(form, scheduleDraftSave, { deep: true, flush: 'sync' })
  onPageHide(saveChanges)
  onPageUnload(() => {
    saveChanges()
    isPageGone = true
  })

  return { form, restoreReviewDraft, saveReviewDraftNow, clearReviewDraft }
}

export type ReviewDraftKeeper = ReturnType<typeof useReviewDraft>

const existingPath = async (path: string) => (path && (await fileExists(path)) ? path : '')

/** What was uploaded stays, also when its file has left the phone. */
async function withoutLostFiles(stored: ReviewForm): Promise<ReviewForm> {
  const images = await Promise.all(
    stored.imageItems.map(async image => ({ ...image, local: await existingPath(image.local) })),
  )
  const form = {
    ...stored,
    imageItems: images.filter(hasFile),
    videoItem: stored.videoItem && (await existingVideo(stored.videoItem)),
    voiceDraftPath: await existingPath(stored.voiceDraftPath),
  }
  return hasFile(voiceOf(form)) ? form : { ...form, ...NO_VOICE }
}

async function existingVideo(stored: NonNullable<ReviewForm['videoItem']>): Promise<ReviewForm['videoItem']> {
  const video = { ...stored, local: await existingPath(stored.local), poster: await existingPath(stored.poster) }
  const newPoster = video.local && !video.poster ? await videoThumbnail(video.local) : ''
  if (newPoster) video.poster = await persistTempFile(newPoster)
  return hasFile(video) ? video : null
}
