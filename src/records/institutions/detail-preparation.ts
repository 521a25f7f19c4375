/** A school that is about to be opened: its page then stands filled. */
import { toNumber } from '@/base/fields'
import { stashInstitutionPageSeed } from '@/media/cache/page-seeds'
import { buildAllGallerySlides, buildGalleryTagDots } from '@/model/gallery/gallery-slides'
import type { InstitutionRecord } from '@/model/institution/institution'
import { readInstitution } from '@/model/institution/read-institution'
import { getInstitutionDetailCache, putInstitutionDetailCache, type InstitutionDetailCacheEntry } from './detail-cache'
import { fetchPublicInstitution } from './institution-calls'
import { mergeInstitutionRecord } from './institution-merge'

/** For links and shared cards, which bring no more than an id. */
export async function prepareInstitutionDetailFromShareId(id: unknown): Promise<InstitutionRecord> {
  const institutionId = toNumber(id) ?? 0
  if (institutionId <= 0) throw new Error('invalid institution id')
  const { institution } = await fetchPublicInstitution(institutionId, { scope: 'core', cacheBust: true })
  if (!institution?.id) throw new Error('institution not found')
  stashInstitutionPageSeed(institution)
  putInstitutionDetailCache(institutionId, {
    inst: institution,
    ...galleryFieldsOf(institution),
    fetchedAt: Date.now(),
    apiPrefetchCore: true,
  })
  return institution
}

/** For whoever opens a school from a row of a list: until the server has answered, its page shows what the row knows. */
export function prepareInstitutionDetailFromList(listed: InstitutionRecord | null | undefined): void {
  if (!listed) return
  const row = readInstitution(listed)
  stashInstitutionPageSeed(row)
  const cached = getInstitutionDetailCache(row.id)
  const inst = mergeInstitutionRecord(row, cached?.inst)
  const { apiPrefetchCore = false, fetchedAt, savedAt } = cached ?? {}
  const since = (apiPrefetchCore && (fetchedAt || savedAt)) || Date.now()
  putInstitutionDetailCache(row.id, { ...cached, inst, ...galleryFieldsOf(inst), fetchedAt: since, apiPrefetchCore })
}

/** The gallery of a record, as the cache of its page holds it. */
export function galleryFieldsOf(record: InstitutionRecord): Partial<InstitutionDetailCacheEntry> {
  const gallerySlides = buildAllGallerySlides(record)
  return {
    gallerySlides,
    institutionImages: gallerySlides.map(({ url }) => url),
    galleryImageFocus: gallerySlides.map(({ focusX, focusY }) => ({ x: focusX, y: focusY })),
    galleryDotItems: buildGalleryTagDots(gallerySlides, record.galleryTagLibrary, record.galleryTagOrder),
  }
}
