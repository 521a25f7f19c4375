/** The signed-in person's learner profiles of the last load, which their page shows until the server has answered. */
import { toNumber, toRecord } from '@/base/fields'
import { toLearnerProfiles, type LearnerProfile } from '@/model/learners/profiles'
import { storage } from '@/phone/storage/storage'
import { storedUser } from '@/session/session-store'

const LIFE_MS = 7 * 24 * 60 * 60 * 1000

/** "" for nobody. */
function cefrProfilesCacheKey(): string {
  const uid = Number(storedUser()?.uid)
  return uid > 0 ? `cefr_profiles_cache_v1_${uid}` : ''
}

export function loadCachedCefrProfiles(): LearnerProfile[] {
  const key = cefrProfilesCacheKey()
  const { profiles, updatedAt } = toRecord(key && storage.get(key))
  const savedAt = toNumber(updatedAt) ?? 0
  return savedAt > 0 && Date.now() - savedAt > LIFE_MS ? [] : toLearnerProfiles(profiles)
}

export function cacheCefrProfiles(profiles: readonly LearnerProfile[]): void {
  const key = cefrProfilesCacheKey()
  if (key) storage.set(key, { profiles, updatedAt: Date.now() })
}
