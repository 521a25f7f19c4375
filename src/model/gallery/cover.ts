/** The pictures that stand for a school or a service on cards. */
import { toList, toRecord } from '@/base/fields'
import { normalizeMediaValue, parseMediaRef, type MediaRef, type MediaValue } from '@/base/media-ref'

function acceptedMedia(list: unknown): MediaValue[] {
  return toList(list)
    .map(normalizeMediaValue)
    .filter(value => value !== null)
}

export function firstHomeImageValue(record: unknown): MediaValue {
  return acceptedMedia(toRecord(record).homeImages)[0] ?? ''
}

/** The one or two pictures that a card shows. */
export function pickHomeCoverImages(homeImages: unknown, fallbackImages?: unknown): MediaValue[] {
  const covers = acceptedMedia(homeImages).slice(0, 2)
  return covers.length > 0 ? covers : acceptedMedia(toList(fallbackImages).slice(0, 1))
}

/** The cover as a reference, else as the text that an older record holds. */
export function resolveInstitutionCover(record: unknown): { coverRef: MediaRef | null; rawImg: string } {
  const { coverRef, homeImages, images } = toRecord(record)
  const cover = parseMediaRef(coverRef) ?? pickHomeCoverImages(homeImages, images)[0] ?? ''
  return typeof cover === 'string' ? { coverRef: null, rawImg: cover } : { coverRef: cover, rawImg: '' }
}
