/** The video of the album: its upload, the wait until the server has it ready, its poster, and its deletion. */
import { computed, ref, shallowRef, type Ref } from 'vue'
import { firstText } from '@/base/fields'
import { mediaKeyFromUrl, normalizeMediaKey, type MediaRef } from '@/base/media-ref'
import { t } from '@/locale/lookup'
import { askingToRetry } from '@/media/upload/ask-to-retry'
import { rejectMediaPick } from '@/media/upload/pick'
import { ALBUM_TAG, type GalleryVideo } from '@/model/gallery/gallery-video'
import type { InstitutionRecord } from '@/model/institution/institution'
import { chooseVideo, type PickedVideo } from '@/phone/capture/pickers'
import { showToast } from '@/phone/layers/feedback'
import { useAction } from '@/ui/use-action'
import type { EditorCore } from '../../core/editor-core'
import { galleryVideoCalls, refusalOfVideo } from './video-calls'
import {
  albumVideoOf,
  asDeleted,
  isDeleted,
  isUnderWay,
  prepareGalleryVideosForSave,
  restorePendingIntroVideo,
  withNewState,
} from './video-states'

const POLL_MS = 5000
const MOST_POLLS = 72

export function createIntroVideo(core: EditorCore, canRestore: Readonly<Ref<boolean>>) {
  const { edit, fieldDisabled, form, pickImages, sendImage, whilePicking, whileUploading } = core
  const calls = galleryVideoCalls(core)
  /** One at a time, so that no second video is picked during an upload. */
  const { act } = useAction()

  const state = shallowRef<GalleryVideo | null>(null)
  const ofOtherTags = shallowRef<Record<string, GalleryVideo>>({})
  const uploaded = shallowRef<PickedVideo | null>(null)
  /** Null while nothing is uploaded. */
  const progress = ref<number | null>(null)
  /** What families would see. */
  const shown = computed(() => (state.value && !isDeleted(state.value) ? state.value : null))

  let poll: ReturnType<typeof setInterval> | undefined
  let isDisposed = false

  function stopPoll(): void {
    clearInterval(poll)
    poll = undefined
  }

  function followTranscoding(): void {
    stopPoll()
    if (isDisposed || !isUnderWay(state.value)) return
    let ticks = 0
    let isAsking = false
    const own = (poll = setInterval(async () => {
      if (++ticks > MOST_POLLS || !isUnderWay(state.value)) return stopPoll()
      if (isAsking) return
      isAsking = true
      const answer = await calls.fetchGalleryVideoStatus(state.value?.fileBase).catch(() => null)
      isAsking = false
      if (answer && poll === own && isUnderWay(state.value)) takeStatus(answer)
    }, POLL_MS))
  }

  function takeStatus(answered: GalleryVideo): void {
    const next = albumVideoOf(answered)
    form.withoutCountingAsEdit(() => (state.value = next && withNewState(state.value!, next)))
    if (!isUnderWay(next)) stopPoll()
    if (next?.status === 'ready') showToast(t('instEdit.galleryIntroVideoReady'))
  }

  async function sendPoster(path: string): Promise<MediaRef> {
    const answer = await sendImage(path, { purpose: 'gallery' })
    const key = normalizeMediaKey(firstText(answer, 'key', 'objectKey') || mediaKeyFromUrl(answer.url))
    if (!key) throw new Error(t('common.uploadFailed'))
    return { key, updatedAt: Math.floor(Date.now() / 1000) }
  }

  /** The new video takes the place of a deleted one, and of its backup. */
  async function upload(picked: PickedVideo): Promise<void> {
    uploaded.value = picked
    progress.value = 0
    try {
      const frame = picked.thumbnail ? sendPoster(picked.thumbnail).catch(() => undefined) : Promise.resolve(undefined)
      const video = await calls.uploadInstitutionGalleryVideo(picked, frame, percent => (progress.value = percent))
      if (video) state.value = albumVideoOf(video)
      showToast(t('instEdit.videoProcessing'))
      followTranscoding()
    } finally {
      uploaded.value = null
      progress.value = null
    }
  }

  async function pickAndUpload(): Promise<void> {
    const picked = await whilePicking(onChosen => chooseVideo({ onChosen })).catch(error => rejectMediaPick(error))
    const refusal = refusalOfVideo(picked)
    if (refusal) showToast(refusal)
    else await send(picked)
  }

  const send = (picked: PickedVideo) => whileUploading(() => askingToRetry(() => upload(picked)))
  const uploadFailed = () => ({ failed: t('common.uploadFailed') })

  async function pickAndSavePoster(): Promise<void> {
    const [path] = await pickImages(1)
    const save = async () => {
      const video = await calls.saveGalleryVideoPoster(await sendPoster(path!), state.value?.fileBase)
      // The server has stored it, so it is no edit.
      if (video) form.withoutCountingAsEdit(() => (state.value = albumVideoOf(video)))
    }
    await whileUploading(save, t('instEdit.uploadingTheCover'))
    showToast(t('instEdit.coverSaved'), { icon: 'success' })
  }

  const setState = (next: GalleryVideo) => edit('edit-anchor-gallery', () => (state.value = next))

  return {
    state,
    shown,
    progress,

    load(content: InstitutionRecord): void {
      const { [ALBUM_TAG]: stored, ...others } = content.galleryTagVideos ?? {}
      state.value = restorePendingIntroVideo(stored, content.galleryIntroVideoRestoreBackup)
      ofOtherTags.value = others
      followTranscoding()
      // A reload has cut off its upload.
      const cutOff = content.galleryVideoUpload as PickedVideo | undefined
      if (cutOff) void act(() => send(cutOff), uploadFailed())
    },
    localDrafts: () => uploaded.value && { galleryVideoUpload: uploaded.value },
    content: () => prepareGalleryVideosForSave(state.value, ofOtherTags.value),

    refusePublish(): string {
      if (isUnderWay(shown.value)) return t('instEdit.albumVideoProcessing')
      return shown.value?.status === 'failed' ? t('instEdit.galleryIntroVideoFailed') : ''
    },

    dispose(): void {
      isDisposed = true
      stopPoll()
    },

    async pickGalleryIntroVideo(): Promise<void> {
      if (!fieldDisabled.value) await act(pickAndUpload, uploadFailed())
    },
    async pickGalleryIntroVideoPoster(): Promise<void> {
      if (!fieldDisabled.value) await act(pickAndSavePoster, { failed: t('common.saveFailed') })
    },

    remove(): void {
      if (state.value && !state.value.restoreBackup) setState(asDeleted(state.value))
    },
    restore(): void {
      if (state.value?.restoreBackup && canRestore.value) setState(state.value.restoreBackup)
    },
  }
}
