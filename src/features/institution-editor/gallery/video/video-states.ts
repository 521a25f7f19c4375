/** The album's video between a record and the editor, where a deleted one carries its backup. */
import {
  ALBUM_TAG,
  galleryVideoHasReplacement,
  hasGalleryVideoContent,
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
export function albumVideoOf(video?: GalleryVideo | null): GalleryVideo | null {
  if (!hasGalleryVideoContent(video)) return null
  const { pendingDelete: _deleted, restoreBackup: _backup, _galleryReplaced, ...own } = video
  return { ...own, tag: ALBUM_TAG }
}

export function restorePendingIntroVideo(
  stored?: GalleryVideo | null,
  storedBackup?: GalleryVideo | null,
): GalleryVideo | null {
  const [video, backup] = [albumVideoOf(stored), albumVideoOf(storedBackup)]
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
  const shown = video && !isDeleted(video) ? albumVideoOf(video) : null
  return {
    galleryIntroVideo: shown,
    galleryTagVideos: { ...(shown && { [ALBUM_TAG]: shown }), ...ofOtherTags },
    galleryIntroVideoRestoreBackup: video?.restoreBackup ?? null,
  }
}
