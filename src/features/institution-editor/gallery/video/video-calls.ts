/** The server's service for the video of a gallery. A video travels in one piece; a failed upload starts anew. */
import { requestOf } from '@/api/calls'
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
import type { GalleryVideoAnswer } from '@/model/institution/audit/editor-answers'
import { editorCalls } from '@/model/institution/calls'
import type { PickedVideo } from '@/phone/capture/pickers'
import { send } from '@/session/auth-request'
import type { EditorEntry } from '../../core/editor-core'
import { sideOf } from '../../core/editor-requests'

/** "" for a video that may be uploaded. */
export function refusalOfVideo({ path, size, duration }: PickedVideo): string {
  if (!path) return t('instEdit.videoUnreadable')
  if (!size) return t('instEdit.videoSizeUnknown')
  if (size > MAX_GALLERY_VIDEO_BYTES) return t('instEdit.videoTooLarge')
  if (duration > MAX_GALLERY_VIDEO_SECONDS) return t('instEdit.videoTooLong')
  return ''
}

const videoIn = (answer: GalleryVideoAnswer) => normalizeGalleryVideo(answer.galleryIntroVideo)

export function galleryVideoCalls(editor: EditorEntry) {
  const { id } = editor
  const { announceVideo, sendVideo, confirmVideo, readVideo, setPoster } = editorCalls(sideOf(editor))

  return {
    /** `frame`: a picture out of the video, for a server that can't take one itself. */
    async uploadInstitutionGalleryVideo(
      { path, size, duration }: PickedVideo,
      frame: Promise<MediaRef | undefined>,
      onProgress: OnProgress,
    ) {
      const report = risingProgress(onProgress)
      report(2)
      const announcement = { id, fileSize: size, writeRegion: getMediaReadRegion(), tag: ALBUM_TAG }
      const ticket = await send(announceVideo, announcement, { timeout: 120_000 })
      const uploadId = String(ticket.uploadId || '').trim()
      if (!uploadId) throw new Error(t('instEdit.uploadCouldNotBeStarted'))
      report(5)
      const request = requestOf(sendVideo, { id, uploadId, locale: getAppLocale() })
      const form = {
        filePath: path,
        fields: request.data as Record<string, string>,
        timeout: 600_000,
        onProgress: (percent: number) => report(5 + Math.round(percent * 0.94)),
      }
      await tellingWhich('video', () => postFile(request.path, form))
      const confirmation = { id, uploadId, durationSec: duration, tag: ALBUM_TAG, posterRefAuto: await frame }
      const video = videoIn(await send(confirmVideo, confirmation, { timeout: 300_000 }))
      report(100)
      return video
    },

    /** These two name their video: a later upload that was never saved must not take its place. */
    fetchGalleryVideoStatus: async (fileBase?: string) =>
      videoIn(await send(readVideo, { id, fileBase }, { timeout: 60_000 })),
    saveGalleryVideoPoster: async (posterRef: MediaRef, fileBase?: string) =>
      videoIn(await send(setPoster, { id, posterRef, fileBase })),
  }
}
