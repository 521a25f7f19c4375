/** The album's video between a record and the editor, where a deleted one carries its backup. */
import {
  ALBUM_TAG,
  galleryVideoHasReplacement,
  hasGalleryVideoContent,
  normalizeGalleryVideo,
  type GalleryVideo,
} from '@/model/gallery/gallery-video'
import type { InstitutionRecord } from '@/model/institution/institution'

export const isUnderWay = (video: GalleryVideo | null) =>
  video?.status === 'processing' || video?.status === 'uploading'

export const isDeleted = (video: GalleryVideo) => Boolean(video.restoreBackup) && !galleryVideoHasReplacement(video)

export const asDeleted = (video: GalleryVideo): GalleryVideo => ({
  ...video,
  pendingDelete: true,
  restoreBackup: video,
})

/** Without the editor's marks. Null for what has no file. */
export function readAlbumVideo(stored: unknown): GalleryVideo | null {
  const video = normalizeGalleryVideo(stored)
  if (!video || !hasGalleryVideoContent(video)) return null
  const { pendingDelete: _deleted, restoreBackup: _backup, _galleryReplaced, ...own } = video
  return { ...own, tag: ALBUM_TAG }
}

export function restorePendingIntroVideo(stored: unknown, storedBackup: unknown): GalleryVideo | null {
  const [video, backup] = [readAlbumVideo(stored), readAlbumVideo(storedBackup)]
  if (!backup) return video
  if (!video) return asDeleted(backup)
  const isReplaced = video.fileBase && video.fileBase !== backup.fileBase
  return isReplaced ? { ...video, pendingDelete: true, _galleryReplaced: true, restoreBackup: backup } : video
}

/** What the server says of a video now. A deletion that was made meanwhile holds. */
export function withNewState(video: GalleryVideo, next: GalleryVideo): GalleryVideo {
  return isDeleted(video) ? asDeleted(next) : restorePendingIntroVideo(next, video.restoreBackup)!
}

export function prepareGalleryVideosForSave(
  video: GalleryVideo | null,
  ofOtherTags: Readonly<Record<string, GalleryVideo>>,
): InstitutionRecord {
  const shown = video && !isDeleted(video) ? readAlbumVideo(video) : null
  return {
    galleryIntroVideo: shown,
    galleryTagVideos: { ...(shown && { [ALBUM_TAG]: shown }), ...ofOtherTags },
    galleryIntroVideoRestoreBackup: video?.restoreBackup ?? null,
  }
}
