import { publicApiGet } from '@/api/request'
import { firstText, toRecord } from '@/base/fields'
import {
  BUILTIN_PACKING_CATEGORIES,
  sortCategoriesList,
  type PackingCategory,
  type TravelPackingPreset,
} from '@/model/travel/packing-preset'
import { toPackingState, type TravelPackingAnswer, type TravelPackingState } from '@/model/travel/packing-state'
import { storage } from '@/phone/storage/storage'
import { readStoredRecord } from '@/records/stored-record'
import { authApiRequest } from '@/session/auth-request'

const CACHE_KEY = 'travel_packing_preset_cache_v2'
const STATE_PATH = '/user/travel-packing'

function readTravelPackingPresetCache(): PackingCategory[] | undefined {
  const categories = sortCategoriesList(readStoredRecord(CACHE_KEY).categories)
  return categories.length > 0 ? categories : undefined
}

async function fetchTravelPackingPreset(): Promise<PackingCategory[]> {
  const answer = await publicApiGet<Partial<TravelPackingPreset>>('/travel-packing/preset')
  if (answer.categories) storage.set(CACHE_KEY, answer)
  return sortCategoriesList(answer.categories)
}

/** Never rejects. `state` is null when the family's state could not be read, which is not the same as an empty one. */
export async function loadTravelPacking(): Promise<{ preset: PackingCategory[]; state: TravelPackingState | null }> {
  const [published, own] = await Promise.all([
    fetchTravelPackingPreset().catch(() => readTravelPackingPresetCache() ?? BUILTIN_PACKING_CATEGORIES),
    authApiRequest<TravelPackingAnswer>({ path: STATE_PATH }).catch(() => null),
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
  const request = { path: STATE_PATH, method: 'PUT', data: { state, before } }
  try {
    const answer = await authApiRequest<TravelPackingAnswer>(request)
    return answer?.state ? toPackingState(answer.state) : state
  } catch (error) {
    const { statusCode, body } = toRecord(error)
    if (!statusCode) return null
    // What the phone says of a failure is not meant for families.
    throw firstText(body, 'message') ? error : new Error('')
  }
}
