/** The pictures that stand for a school or a service on cards. */
import { firstPresent, toList, toRecord } from '@/base/fields'
import { normalizeMediaValue, parseMediaRef, type MediaRef, type MediaValue } from '@/base/media-ref'
import type { InstitutionRecord } from '../institution/institution'

export function readPictureList(list: unknown): MediaValue[] {
  return toList(list)
    .map(normalizeMediaValue)
    .filter(value => value !== null)
}

export function firstHomeImageValue(record?: Pick<InstitutionRecord, 'homeImages'> | null): MediaValue {
  return record?.homeImages?.[0] ?? ''
}

/** The one or two pictures that a card shows. */
export function pickHomeCoverImages(
  homeImages: readonly MediaValue[] = [],
  fallbackImages: readonly MediaValue[] = [],
): MediaValue[] {
  const covers = homeImages.filter(Boolean).slice(0, 2)
  return covers.length > 0 ? covers : fallbackImages.slice(0, 1).filter(Boolean)
}

/** The cover as a reference, else as the text that an older record holds. */
export function resolveInstitutionCover(
  record?: Pick<InstitutionRecord, 'coverRef' | 'homeImages' | 'images'> | null,
): { coverRef: MediaRef | null; rawImg: string } {
  const cover = record?.coverRef ?? pickHomeCoverImages(record?.homeImages, record?.images)[0] ?? ''
  return typeof cover === 'string' ? { coverRef: null, rawImg: cover } : { coverRef: cover, rawImg: '' }
}

/** What lists of staff know of a school: its versions. */
export interface InstitutionVersions {
  coverRef?: MediaRef | null
  content?: InstitutionRecord | null
  draft?: InstitutionRecord | null
  pending?: InstitutionRecord | null
  published?: InstitutionRecord | null
}

const firstRef = (list: unknown) => parseMediaRef(toList(list)[0])

/** The cover of a record, or of what the back office knows of an institution: draft, pending and published content. */
export function resolveInstitutionCoverRef(
  record: InstitutionRecord | InstitutionVersions | null | undefined,
): MediaRef | null {
  const stored = toRecord(record)
  const content = toRecord(firstPresent(stored, 'content', 'draft', 'pending', 'published') ?? stored)
  return parseMediaRef(stored.coverRef) ?? firstRef(content.homeImages) ?? firstRef(content.images)
}
