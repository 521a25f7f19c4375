import { getAppLocale } from '@/locale/lookup'
import { resolveBilingualOptionLabel } from '@/model/institution/options'
import { getCachedInstitutionAppOptions } from '@/records/institutions/app-options'

/** The tags of a card in the language of the moment. */
export function sloganTagLabels(tags: readonly string[]): string[] {
  const { homeSloganTagOptions } = getCachedInstitutionAppOptions()
  return tags.map(tag => resolveBilingualOptionLabel(tag, homeSloganTagOptions, getAppLocale()))
}
