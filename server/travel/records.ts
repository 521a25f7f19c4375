import { BUILTIN_PACKING_CATEGORIES, type TravelPackingPreset } from '@/model/travel/packing-preset'
import type { TravelPackingState } from '@/model/travel/packing-state'
import { defineCollection, defineSetting } from '../core/documents'

export const PackingPreset = defineSetting<TravelPackingPreset>('packing-preset', {
  categories: BUILTIN_PACKING_CATEGORIES,
  updatedAt: 0,
})

/** Under the uid. */
export const PackingStates = defineCollection<{ state: TravelPackingState }>('packing-states')
