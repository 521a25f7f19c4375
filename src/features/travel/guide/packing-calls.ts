import { readPublicly } from '@/api/calls'
import { firstText, toRecord } from '@/base/fields'
import { readPackingList, readPackingPreset, savePackingState } from '@/model/travel/calls'
import {
  BUILTIN_PACKING_CATEGORIES,
  sortCategoriesList,
  type PackingCategory,
  type TravelPackingPreset,
} from '@/model/travel/packing-preset'
import { toPackingState, type TravelPackingState } from '@/model/travel/packing-state'
import { storage } from '@/phone/storage/storage'
import { readStoredRecord } from '@/records/stored-record'
import { send } from '@/session/auth-request'

const CACHE_KEY = 'travel_packing_preset_cache_v2'

function readTravelPackingPresetCache(): PackingCategory[] | undefined {
  const categories = sortCategoriesList(readStoredRecord(CACHE_KEY).categories)
  return categories.length > 0 ? categories : undefined
}

async function fetchTravelPackingPreset(): Promise<PackingCategory[]> {
  const answer: Partial<TravelPackingPreset> = await readPublicly(readPackingPreset)
  if (answer.categories) storage.set(CACHE_KEY, answer)
  return sortCategoriesList(answer.categories)
}

/** Never rejects. `state` is null when the family's state could not be read, which is not the same as an empty one. */
export async function loadTravelPacking(): Promise<{ preset: PackingCategory[]; state: TravelPackingState | null }> {
  const [published, own] = await Promise.all([
    fetchTravelPackingPreset().catch(() => readTravelPackingPresetCache() ?? BUILTIN_PACKING_CATEGORIES),
    send(readPackingList).catch(() => null),
  ])
  return {
    preset: own?.preset ? sortCategoriesList(own.preset.categories) : published,
    state: own && toPackingState(own.state),
  }
}

/**
 * Gives the state as it is now, with what other phones of the family have changed since `before` was read; null when the
 * server wasn't reached.
 */
export async function saveTravelPackingState(
  state: TravelPackingState,
  before: TravelPackingState,
): Promise<TravelPackingState | null> {
  try {
    const answer = await send(savePackingState, { state, before })
    return answer?.state ? toPackingState(answer.state) : state
  } catch (error) {
    const { statusCode, body } = toRecord(error)
    if (!statusCode) return null
    // What the phone says of a failure is not meant for families.
    throw firstText(body, 'message') ? error : new Error('')
  }
}
