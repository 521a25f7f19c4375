/** The learner profiles of the last load, which their page shows until the server has answered. */
import { toList, toNumber, toRecord } from '@/base/fields'
import { storage } from '@/phone/storage/storage'
import { storedUser } from '@/session/session-store'

const LIFE_MS = 7 * 24 * 60 * 60 * 1000

/** Of `{ profiles, updatedAt }`, by default the signed-in person's; "" for nobody. */
export function cefrProfilesCacheKey(uid: number | string = 0): string {
  const owner = Number(uid) || Number(storedUser()?.uid)
  return owner > 0 ? `cefr_profiles_cache_v1_${owner}` : ''
}

export function loadCachedCefrProfiles(uid: number | string = 0): readonly unknown[] {
  const key = cefrProfilesCacheKey(uid)
  const { profiles, updatedAt } = toRecord(key && storage.get(key))
  const savedAt = toNumber(updatedAt) ?? 0
  return savedAt > 0 && Date.now() - savedAt > LIFE_MS ? [] : toList(profiles)
}
