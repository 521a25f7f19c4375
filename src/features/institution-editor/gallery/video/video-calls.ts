/** The server's service for the video of a gallery. A video travels in one piece; a failed upload starts anew. */
import type { MediaRef } from '@/base/media-ref'
import { getAppLocale, localText } from '@/locale/lookup'
import { getMediaReadRegion } from '@/media/signing/region'
import { postFile, risingProgress, tellingWhich, type OnProgress } from '@/media/upload/upload-core'
import { ALBUM_TAG, MAX_GALLERY_VIDEO_BYTES, MAX_GALLERY_VIDEO_SECONDS } from '@/model/gallery/gallery-video'
import type { GalleryVideoAnswer, GalleryVideoUploadAnswer } from '@/model/institution/review/editor-answers'
import type { PickedVideo } from '@/phone/capture/pickers'
import { authApiRequest } from '@/session/auth-request'
import type { EditorEntry } from '../../core/editor-core'

/** "" for a video that may be uploaded. */
export function refusalOfVideo({ path, size, duration }: PickedVideo): string {
  if (!path) return localText(['无法读取视频', 'This video cannot be read'])
  if (!size) return localText(['无法读取视频大小', 'The size of this video cannot be read'])
  if (size > MAX_GALLERY_VIDEO_BYTES) return localText(['视频不能超过 500MB', 'Videos can have up to 500MB'])
  if (duration > MAX_GALLERY_VIDEO_SECONDS)
    return localText(['视频不能超过 5 分钟', 'Videos can be up to 5 minutes long'])
  return ''
}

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
      if (!uploadId) throw new Error(localText(['上传初始化失败', 'The upload could not be started']))
      report(5)
      const form = {
        filePath: path,
        fields: { uploadId, locale: getAppLocale() },
        timeout: 600_000,
        onProgress: (percent: number) => report(5 + Math.round(percent * 0.94)),
      }
      await tellingWhich('video', () => postFile(`${base}/upload-whole`, form))
      const confirmation = { uploadId, durationSec: duration, tag: ALBUM_TAG, posterRefAuto: await frame }
      const answer = await post<GalleryVideoAnswer>('upload-complete', confirmation, 300_000)
      report(100)
      return answer
    },

    /** These two name their video: a later upload that was never saved must not take its place. */
    fetchGalleryVideoStatus: (fileBase = '') =>
      authApiRequest<GalleryVideoAnswer>({
        path: `${base}/status?fileBase=${encodeURIComponent(fileBase)}`,
        timeout: 60_000,
      }),
    saveGalleryVideoPoster: (posterRef: MediaRef, fileBase?: string) =>
      post<GalleryVideoAnswer>('poster', { posterRef, fileBase }),
  }
}
