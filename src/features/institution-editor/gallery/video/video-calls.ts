/** The server's service for the video of a gallery. A video travels in one piece; a failed upload starts anew. */
import type { MediaRef } from '@/base/media-ref'
import { getAppLocale, t } from '@/locale/lookup'
import { getMediaReadRegion } from '@/media/signing/region'
import { postFile, risingProgress, tellingWhich, type OnProgress } from '@/media/upload/upload-core'
import {
  ALBUM_TAG,
  MAX_GALLERY_VIDEO_BYTES,
  MAX_GALLERY_VIDEO_SECONDS,
  normalizeGalleryVideo,
} from '@/model/gallery/gallery-video'
import type { GalleryVideoAnswer, GalleryVideoUploadAnswer } from '@/model/institution/audit/editor-answers'
import type { PickedVideo } from '@/phone/capture/pickers'
import { authApiRequest } from '@/session/auth-request'
import type { EditorEntry } from '../../core/editor-core'

/** "" for a video that may be uploaded. */
export function refusalOfVideo({ path, size, duration }: PickedVideo): string {
  if (!path) return t('instEdit.thisVideoCannotBeRead')
  if (!size) return t('instEdit.sizeOfThisVideoCannot')
  if (size > MAX_GALLERY_VIDEO_BYTES) return t('instEdit.videosCanHaveUp')
  if (duration > MAX_GALLERY_VIDEO_SECONDS) return t('instEdit.videosCanBeUp')
  return ''
}

const videoIn = (answer: GalleryVideoAnswer) => normalizeGalleryVideo(answer.galleryIntroVideo)

export function galleryVideoCalls({ id, isAdminMode }: EditorEntry) {
  const base = `/${isAdminMode ? 'admin' : 'merchant'}/institutions/${id}/gallery-video`
  const post = <Answer>(step: string, data: Record<string, unknown>, timeout?: number) =>
    authApiRequest<Answer>({ path: `${base}/${step}`, method: 'POST', data, timeout })

  return {
    /** `frame`: a picture out of the video, for a server that can't take one itself. */
    async uploadInstitutionGalleryVideo(
      { path, size, duration }: PickedVideo,
      frame: Promise<MediaRef | undefined>,
      onProgress: OnProgress,
    ) {
      const report = risingProgress(onProgress)
      report(2)
      const announcement = { fileSize: size, writeRegion: getMediaReadRegion(), tag: ALBUM_TAG }
      const ticket = await post<GalleryVideoUploadAnswer>('upload-init', announcement, 120_000)
      const uploadId = String(ticket.uploadId || '').trim()
      if (!uploadId) throw new Error(t('instEdit.uploadCouldNotBeStarted'))
      report(5)
      const form = {
        filePath: path,
        fields: { uploadId, locale: getAppLocale() },
        timeout: 600_000,
        onProgress: (percent: number) => report(5 + Math.round(percent * 0.94)),
      }
      await tellingWhich('video', () => postFile(`${base}/upload-whole`, form))
      const confirmation = { uploadId, durationSec: duration, tag: ALBUM_TAG, posterRefAuto: await frame }
      const video = videoIn(await post<GalleryVideoAnswer>('upload-complete', confirmation, 300_000))
      report(100)
      return video
    },

    /** These two name their video: a later upload that was never saved must not take its place. */
    async fetchGalleryVideoStatus(fileBase = '') {
      const path = `${base}/status?fileBase=${encodeURIComponent(fileBase)}`
      return videoIn(await authApiRequest<GalleryVideoAnswer>({ path, timeout: 60_000 }))
    },
    saveGalleryVideoPoster: async (posterRef: MediaRef, fileBase?: string) =>
      videoIn(await post<GalleryVideoAnswer>('poster', { posterRef, fileBase })),
  }
}
