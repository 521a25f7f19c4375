/** Photos on their way to the server. Each shows in its cell at once, from the file on this phone. */
import { shallowReactive } from 'vue'
import { toList } from '@/base/fields'
import type { MediaValue } from '@/base/media-ref'
import { t } from '@/locale/lookup'
import { askingToRetry } from '@/media/upload/ask-to-retry'
import { isMediaPickCancelled } from '@/media/upload/pick'
import type { GallerySlot } from '@/model/gallery/gallery-slots'
import { ALBUM_TAG } from '@/model/gallery/gallery-video'
import type { InstitutionRecord } from '@/model/institution/institution'
import { showToast } from '@/phone/layers/feedback'
import { tellUploads, uploadedText, uploadFailureText } from '@/ui/editing/pictures/upload-one-by-one'
import { wordsOf } from '@/ui/use-action'
import type { EditorCore } from '../core/editor-core'
import type { EditorStore } from '../core/editor-store'
import { isOnPhone, type Photos } from './photos'

export function createPhotoUploads({ fieldDisabled, markEdit, pickImages, uploadImage }: EditorCore, photos: Photos) {
  const running = shallowReactive(new Map<GallerySlot, { preview: string; progress: number }>())

  async function pick(count: number): Promise<string[]> {
    if (fieldDisabled.value) return []
    return pickImages(count).catch(error => {
      if (!isMediaPickCancelled(error)) showToast(wordsOf(error))
      return []
    })
  }

  async function upload(slot: GallerySlot, preview: string): Promise<MediaValue> {
    const onProgress = (progress: number) => void running.set(slot, { preview, progress })
    onProgress(0)
    markEdit('edit-anchor-gallery')
    try {
      return await askingToRetry(() => uploadImage(preview, { purpose: 'gallery', onProgress }))
    } finally {
      running.delete(slot)
    }
  }

  /** Another photo for a slot, or "" when that has failed, which is told. */
  async function pickAnother(slot: GallerySlot): Promise<MediaValue> {
    const [path] = await pick(1)
    if (!path) return ''
    return upload(slot, path).catch(error => {
      showToast(uploadFailureText(error))
      return ''
    })
  }

  /** A photo that was deleted on its way stays deleted. */
  function keepPicture(slot: GallerySlot, url: MediaValue): void {
    Object.assign(slot.restoreBackup ?? slot, { url })
  }

  function refusalOf(tag: string): string {
    if (photos.roomFor(tag) > 0) return ''
    return tag === ALBUM_TAG ? t('instEdit.albumIsFull') : t('instEdit.tagIsFull')
  }

  /** A new photo may have taken the place of the deleted one. */
  function hasLostItsPlace({ url, tag, restoreBackup }: GallerySlot): boolean {
    const refusal = url ? '' : refusalOf(restoreBackup?.tag || tag)
    if (refusal) showToast(refusal)
    return refusal !== ''
  }

  /** Tells why it has failed, and gives that text, "" when it has arrived. */
  async function sendNew(slot: GallerySlot, path: string): Promise<string> {
    try {
      keepPicture(slot, await upload(slot, path))
      return ''
    } catch (error) {
      photos.forget(slot)
      const failure = uploadFailureText(error)
      showToast(failure)
      return failure
    }
  }

  /** New photos outlast a reload, and then set out again. */
  const store = {
    load({ galleryUploads }: InstitutionRecord) {
      for (const { url, tag } of toList(galleryUploads))
        if (photos.roomFor(tag) > 0) void sendNew(photos.add(url, tag), url)
    },
    content: () => ({}),
    localDrafts() {
      const galleryUploads = photos.slots.value.flatMap(({ url, tag }) => (isOnPhone(url) ? [{ url, tag }] : []))
      return galleryUploads.length > 0 ? { galleryUploads } : null
    },
  } satisfies EditorStore

  return {
    ...store,
    running,

    /** `onAdded` gets the first one at once, to be framed while all are on their way. */
    async pickDetailGalleryBatch(tag: string, onAdded?: (slot: GallerySlot) => void): Promise<void> {
      const refusal = tag ? refusalOf(tag) : t('instEdit.galleryTagMissing')
      if (refusal) return void showToast(refusal)
      const paths = await pick(photos.roomFor(tag))
      // Another batch may have taken places while these were made smaller.
      const fitting = paths.slice(0, photos.roomFor(tag))
      const added = fitting.map(path => [photos.add(path, tag), path] as const)
      const arrivals = added.map(photo => sendNew(...photo))
      if (added[0]) onAdded?.(added[0][0])
      if (arrivals.length > 0) tellUploads(await Promise.all(arrivals))
    },

    /** Tag and framing stay, and no backup is made. */
    async replacePhoto(slot: GallerySlot): Promise<void> {
      const url = await pickAnother(slot)
      if (!url) return
      keepPicture(slot, url)
      showToast(uploadedText(1), { icon: 'success' })
    },

    restoreDeleted(slot: GallerySlot): void {
      if (!hasLostItsPlace(slot)) photos.restore(slot)
    },

    /** The deleted photo can still be restored afterwards. */
    async replaceDetailGalleryPendingImage(slot: GallerySlot): Promise<void> {
      if (hasLostItsPlace(slot)) return
      const url = await pickAnother(slot)
      if (!url || !slot.restoreBackup) return
      Object.assign(slot, { url, tag: slot.restoreBackup.tag || slot.tag, _galleryReplaced: true })
      showToast(t('instEdit.photoReplaced'))
    },
  }
}
