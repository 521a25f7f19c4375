import { getAppLocale } from '../../locale/lookup'
import { resolveBilingualOptionLabel } from '../../model/options'
import { getCachedInstitutionAppOptions } from '../../records/app-options'

/** The tags of a card in the language of the moment. */
export function sloganTagLabels(tags: readonly string[]): string[] {
  const { homeSloganTagOptions } = getCachedInstitutionAppOptions()
  return tags.map(tag => resolveBilingualOptionLabel(tag, homeSloganTagOptions, getAppLocale()))
}
