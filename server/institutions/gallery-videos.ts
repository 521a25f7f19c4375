/** The videos that were uploaded for galleries. Nothing is transcoded here: a video is played as it came. */
import { toRecord } from '@/base/fields'
import type { GalleryVideo } from '@/model/gallery/gallery-video'
import type { InstitutionRecord } from '@/model/institution/institution'
import { defineCollection, type Documents } from '../core/documents'
import { uploadsIn } from '../media/file-owners'

export interface GalleryVideoUpload {
  institutionId: number
  uid: number
  fileBase: string
  fileSize: number
  writeRegion: GalleryVideo['writeRegion']
  /** The key of its file, once that has arrived. */
  key: string | null
  /** As it is when it is ready. Null until the upload is confirmed. */
  video: GalleryVideo | null
}

export const GalleryVideoUploads = defineCollection<GalleryVideoUpload>('gallery-video-uploads', ['institutionId'])

/** The content with each of its videos changed, wherever it holds one. */
export function mapGalleryVideos(
  content: InstitutionRecord,
  change: (video: GalleryVideo) => GalleryVideo,
): InstitutionRecord {
  const { galleryIntroVideo, galleryIntroVideoRestoreBackup: backup, galleryTagVideos } = content
  const byTag = Object.entries(toRecord(galleryTagVideos)).map(([tag, video]) => [
    tag,
    video && change(video as GalleryVideo),
  ])
  return {
    ...content,
    ...(galleryIntroVideo && { galleryIntroVideo: change(galleryIntroVideo) }),
    ...(backup && { galleryIntroVideoRestoreBackup: change(backup) }),
    ...(galleryTagVideos && { galleryTagVideos: Object.fromEntries(byTag) }),
  }
}

/** A school may be handed in before its editor has heard that the video is ready; families must still get to see it. */
export function withReadyVideos(db: Documents, institutionId: number, content: InstitutionRecord): InstitutionRecord {
  return mapGalleryVideos(content, video => {
    if (video.status !== 'processing') return video
    const uploads = db.collection(GalleryVideoUploads).find({ institutionId })
    return uploads.find(({ fileBase }) => fileBase === video.fileBase)?.video ?? video
  })
}

/** Their uploads are noted until then, for the editor that goes on with them. */
export function forgetRemovedVideos(db: Documents, institutionId: number, before: unknown, after: unknown): void {
  const [known, left] = [uploadsIn(before), uploadsIn(after)]
  const uploads = db.collection(GalleryVideoUploads)
  for (const { id, key } of uploads.find({ institutionId })) {
    if (key && known.has(key) && !left.has(key)) uploads.delete({ id })
  }
}
