import { getAppLocale } from '@/locale/lookup'
import { institutionDisplayName } from '@/model/institution/home/card-readers'
import type { InstitutionRecord } from '@/model/institution/institution'
import { pickBilingualField } from '@/model/text/bilingual'
import type { PageShare } from '@/phone/pages'
import { buildInstitutionSharePath } from '@/shell/share/share-links'
import { pickInstitutionShareThumb } from '@/shell/share/share-thumb'

/** The card that the page of a school gives of itself, also while nothing is known of the school. */
export function getSharePayload(id: number, inst: InstitutionRecord | null): PageShare {
  const record = inst ?? {}
  const slogan = pickBilingualField(record, 'homeSlogan', getAppLocale())
  const imageUrl = pickInstitutionShareThumb(record)
  return {
    title: [institutionDisplayName(record), slogan].filter(Boolean).join(' · '),
    path: buildInstitutionSharePath(id),
    ...(imageUrl && { imageUrl }),
  }
}
