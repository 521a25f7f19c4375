import { layChangesOver } from '@/base/changes'
import { toList } from '@/base/fields'
import { mediaRefKey } from '@/base/media-ref'
import { buildGallerySlotsFromContent, galleryFieldsOf, listFilledGallerySlots } from '../../gallery/gallery-slots'
import { readGalleryFields } from '../../gallery/read-gallery'
import type { InstitutionRecord } from '../institution'

/** What the record keeps of the gallery: lists that only mean something together, place by place. */
export const GALLERY_FIELDS: readonly string[] = [
  'images',
  'galleryImageFocus',
  'galleryLabels',
  'galleryRestoreBackups',
] satisfies (keyof InstitutionRecord)[]

/**
 * `layChangesOver` for what a school says about itself. A photo is one thing, so that its tag and framing go with it when
 * others add, move or delete photos.
 */
export function layContentChangesOver(
  newer: InstitutionRecord,
  before: InstitutionRecord,
  own: InstitutionRecord,
): InstitutionRecord {
  const { photos, ...content } = layChangesOver(withPhotos(newer), withPhotos(before), withPhotos(own))
  const hasCover = ({ homeImages }: InstitutionRecord) =>
    mediaRefKey(toList(homeImages)[0]) === mediaRefKey(toList(content.homeImages)[0])
  const framed = [own, newer].filter(hasCover)
  return {
    ...content,
    ...(framed.length === 1 && { homeCoverFocus: framed[0]!.homeCoverFocus }),
    ...(photos && galleryFieldsOf(photos)),
  }
}

function withPhotos(content: InstitutionRecord): InstitutionRecord & { photos?: readonly object[] } {
  const { images, galleryImageFocus, galleryLabels, galleryRestoreBackups, ...others } = content
  if (!images) return others
  const gallery = readGalleryFields({ images, galleryImageFocus, galleryLabels, galleryRestoreBackups })
  const slots = buildGallerySlotsFromContent(
    gallery.images,
    gallery.galleryImageFocus,
    gallery.galleryLabels,
    gallery.galleryRestoreBackups,
  )
  const photos = listFilledGallerySlots(slots).map(({ slot: { slotLabel: _, ...photo } }) => ({
    ...photo,
    id: mediaRefKey(photo.restoreBackup?.url ?? photo.url),
  }))
  return { ...others, photos }
}
