/*
 * Supplies the name and cover of the school or service under review. Both kinds of record are
 * reduced to one ReviewTarget, so the page need not know which it has. For a school, a record
 * already on the phone is handed to the loader as its cached value, while fetchTarget asks the
 * server for the current one.
 */
import { toText } from '@/base/fields'
import { coerceMediaValueOrEmpty, type MediaValue } from '@/base/media-ref'
import { takeInstitutionPageSeed } from '@/media/cache/page-seeds'
import { resolveInstitutionCoverRef } from '@/model/gallery/cover'
import type { InstitutionRecord } from '@/model/institution/institution'
import type { ReviewScope } from '@/model/reviews/review-form'
import { institutionToContentRecord } from '@/records/favorites/content-record'
import { fetchPublicHubItem } from '@/records/hub/hub-calls'
import { getFreshInstitutionDetailCache } from '@/records/institutions/detail-cache'
import { fetchPublicInstitution } from '@/records/institutions/institution-calls'
import { useLoader } from '@/ui/use-loader'
import { nullWhenGone } from '../review-pages'

interface ReviewTarget {
  name: string
  nameZh: string
  cover: MediaValue
}

function targetOfSchool(school: InstitutionRecord | null | undefined): ReviewTarget | undefined {
  if (!school) return undefined
  // The cover of the content record wins, then the one resolved from the school itself; an empty
  // string means no cover.
  const cover = institutionToContentRecord(school)?.cover || resolveInstitutionCoverRef(school) || ''
  return { name: toText(school.name), nameZh: toText(school.nameZh), cover }
}

async function fetchTarget(scope: ReviewScope, id: number): Promise<ReviewTarget | undefined> {
  if (scope === 'institution') return targetOfSchool((await fetchPublicInstitution(id)).institution)
  // A service keeps its English title in title_en and its Chinese one in title.
  const item = await fetchPublicHubItem(id)
  return (
    item && {
      name: toText(item.title_en),
      nameZh: toText(item.title),
      cover: coerceMediaValueOrEmpty(item.cover_image),
    }
  )
}

/** The school or service that is reviewed; null when there is none. A school that this phone knows is there at once. */
export function useReviewTarget(scope: ReviewScope, id: number) {
  // Looked up once at setup. The page seed is preferred to the detail cache, and a service has
  // neither.
  const known =
    scope === 'institution'
      ? targetOfSchool(takeInstitutionPageSeed<InstitutionRecord>(id) ?? getFreshInstitutionDetailCache(id)?.inst)
      : undefined
  // An id of 0 asks nothing. When the fetch gives no target, the known school stays, and null is
  // left only when there is none.
  return useLoader(async () => (id && (await fetchTarget(scope, id).catch(nullWhenGone))) || (known ?? null), {
    isPublic: true,
    cached: () => known,
  })
}
