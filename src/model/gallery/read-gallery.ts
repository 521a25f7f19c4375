/*
 * Turns the gallery part of a stored record into typed fields by giving each field its own reader;
 * lists whose entries belong to a picture are read with `byPlace`.
 */
import { readGivenFields, toList, type LooseRecord } from '@/base/fields'
import { parseMediaRef } from '@/base/media-ref'
import type { InstitutionRecord } from '../institution/institution'
import { byPlace, readCardPictures } from './card-pictures'
import { normalizeFocusPoint } from './focus-point'
import { readGalleryBackup } from './gallery-slots'
import { customGalleryTagsFromLibrary, normalizeGalleryTagOrder, normalizeGalleryTagText } from './gallery-tags'
import { normalizeGalleryVideo } from './gallery-video'

export function readGalleryFields(stored: LooseRecord): Partial<InstitutionRecord> {
  // The later spread wins where both parts yield the same field.
  return {
    ...readCardPictures(stored),
    ...readGivenFields<InstitutionRecord>(stored, {
      galleryImageFocus: byPlace(normalizeFocusPoint),
      galleryLabels: byPlace(normalizeGalleryTagText),
      galleryRestoreBackups: byPlace(readGalleryBackup),
      // A ref that cannot be parsed is dropped and the rest close up, so an index here says
      // nothing about the stored position.
      galleryThumbRefs: list => toList(list).flatMap(ref => parseMediaRef(ref) ?? []),
      galleryTagLibrary: customGalleryTagsFromLibrary,
      galleryTagOrder: normalizeGalleryTagOrder,
      galleryIntroVideoRestoreBackup: normalizeGalleryVideo,
    }),
  }
}
