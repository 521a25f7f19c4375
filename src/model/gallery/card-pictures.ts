/** Reads what the card of a school shows of its gallery. The rest of it: read-gallery.ts. */
import { readGivenFields, toList, type LooseRecord } from '@/base/fields'
import { coerceMediaValueOrEmpty, parseMediaRef } from '@/base/media-ref'
import type { InstitutionRecord } from '../institution/institution'
import { readPictureList } from './cover'
import { normalizeFocusPoint } from './focus-point'
import { ALBUM_TAG, resolveGalleryTagVideos } from './gallery-video'

/** Lists that tell of one place of the gallery each keep their gaps. */
export const byPlace =
  <T>(read: (entry: unknown) => T) =>
  (list: unknown): T[] =>
    toList(list).map(read)

export function readCardPictures(stored: LooseRecord): Partial<InstitutionRecord> {
  const galleryTagVideos = resolveGalleryTagVideos(stored)
  return {
    ...readGivenFields<InstitutionRecord>(stored, {
      coverRef: ref => parseMediaRef(ref) ?? undefined,
      homeImages: readPictureList,
      homeCoverFocus: normalizeFocusPoint,
      images: byPlace(coerceMediaValueOrEmpty),
      hasGalleryIntroVideo: flag => flag === true,
    }),
    // Older records have a single video, which is that of the album.
    ...(stored.galleryIntroVideo ? { galleryIntroVideo: galleryTagVideos[ALBUM_TAG] ?? null } : {}),
    ...(('galleryTagVideos' in stored || 'galleryIntroVideo' in stored) && { galleryTagVideos }),
  }
}
