import { readGivenFields, toList, type LooseRecord } from '@/base/fields'
import { coerceMediaValueOrEmpty, parseMediaRef } from '@/base/media-ref'
import type { InstitutionRecord } from '../institution/institution'
import { readPictureList } from './cover'
import { normalizeFocusPoint } from './focus-point'
import { readGalleryBackup } from './gallery-slots'
import { customGalleryTagsFromLibrary, normalizeGalleryTagOrder, normalizeGalleryTagText } from './gallery-tags'
import { ALBUM_TAG, normalizeGalleryVideo, resolveGalleryTagVideos } from './gallery-video'

/** Lists that tell of one place of the gallery each keep their gaps. */
const byPlace =
  <T>(read: (entry: unknown) => T) =>
  (list: unknown): T[] =>
    toList(list).map(read)

export function readGalleryFields(stored: LooseRecord): Partial<InstitutionRecord> {
  const galleryTagVideos = resolveGalleryTagVideos(stored)
  return {
    ...readGivenFields<InstitutionRecord>(stored, {
      coverRef: ref => parseMediaRef(ref) ?? undefined,
      homeImages: readPictureList,
      homeCoverFocus: normalizeFocusPoint,
      images: byPlace(coerceMediaValueOrEmpty),
      galleryImageFocus: byPlace(normalizeFocusPoint),
      galleryLabels: byPlace(normalizeGalleryTagText),
      galleryRestoreBackups: byPlace(readGalleryBackup),
      galleryThumbRefs: list => toList(list).flatMap(ref => parseMediaRef(ref) ?? []),
      galleryTagLibrary: customGalleryTagsFromLibrary,
      galleryTagOrder: normalizeGalleryTagOrder,
      hasGalleryIntroVideo: flag => flag === true,
      galleryIntroVideoRestoreBackup: normalizeGalleryVideo,
    }),
    // Older records have a single video, which is that of the album.
    ...(stored.galleryIntroVideo ? { galleryIntroVideo: galleryTagVideos[ALBUM_TAG] ?? null } : {}),
    ...(('galleryTagVideos' in stored || 'galleryIntroVideo' in stored) && { galleryTagVideos }),
  }
}
