import type { HubModule } from '@/model/hub/hub-tables'
import { DEFAULT_REGION_OPTIONS, type BilingualOption } from '@/model/institution/options'
import { defineSetting } from '../core/documents'

/** What staff keep for a whole section of the app. Its records store the keys. */
export interface OptionLibraries {
  regionOptions: BilingualOption[]
  homeSloganTagOptions: BilingualOption[]
}

export const InstitutionOptions = defineSetting<OptionLibraries>('institution-options', {
  regionOptions: [...DEFAULT_REGION_OPTIONS],
  homeSloganTagOptions: [],
})

export const HubOptions = defineSetting<Partial<Record<HubModule, OptionLibraries>>>('hub-options', {})
