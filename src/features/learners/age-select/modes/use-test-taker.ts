import { computed, reactive, ref, shallowRef } from 'vue'
import type { LearnerProfile } from '@/model/learners/profiles'
import { cacheCefrProfiles, loadCachedCefrProfiles } from '@/records/learners/cached-profiles'
import { fetchLearnerProfiles } from '@/records/learners/profile-calls'
import {
  getCefrActiveProfileId,
  getCefrSessionMode,
  isCefrGuestByChoice,
  setCefrActiveProfileId,
  setCefrSessionMode,
} from '@/records/level-test/session-keys'
import { getUserOwnerKey, isLoggedIn } from '@/session/session-store'
import { ageBandFromBirthDate } from '../age-band'
import type { LockedAge } from '../dial/use-dial'

export type TestTaker = ReturnType<typeof useTestTaker>

const readSession = () => ({
  owner: getUserOwnerKey(),
  isSignedIn: isLoggedIn(),
  mode: getCefrSessionMode(),
  profileId: getCefrActiveProfileId(),
})

/** Undefined while the server's answer has to be awaited. */
function knownProfiles(): readonly LearnerProfile[] | undefined {
  const cached = isLoggedIn() ? loadCachedCefrProfiles() : []
  return cached.length ? cached : undefined
}

/** For whom the test is taken: a guest, or one of the account's learners. `onChanged` follows each choice and check. */
export function useTestTaker(onChanged: () => void) {
  const session = shallowRef(readSession())
  const loaded = shallowRef(knownProfiles())
  const nameRevealed = ref(false)

  const profiles = computed(() => loaded.value ?? [])
  const isProfileMode = computed(() => {
    const { isSignedIn, mode, profileId } = session.value
    return isSignedIn && mode === 'account' && profileId !== ''
  })
  const activeProfile = computed(() =>
    isProfileMode.value ? profiles.value.find(({ id }) => id === session.value.profileId) : undefined,
  )
  const lockedAge = computed<LockedAge | undefined>(() => {
    const profile = activeProfile.value
    const band = profile && ageBandFromBirthDate(profile.birthDate)
    return band && { profileId: profile.id, hour: band.hour }
  })

  /** Other pages write the stored choice too. */
  function refreshSessionState(): void {
    const now = readSession()
    if (now.owner !== session.value.owner) loaded.value = knownProfiles()
    session.value = now
  }

  /** "" for a guest. */
  function choose(profileId: string): void {
    setCefrSessionMode(profileId ? 'account' : 'guest')
    setCefrActiveProfileId(profileId)
    nameRevealed.value = false
    refreshSessionState()
  }

  /** True when there are profiles. Without an answer those that are known stay. */
  async function checkLearnerProfiles(): Promise<boolean> {
    if (!isLoggedIn()) return false
    const owner = getUserOwnerKey()
    const answer = await fetchLearnerProfiles().catch(() => undefined)
    if (owner !== getUserOwnerKey()) return false
    if (answer) cacheCefrProfiles(answer)
    const list = answer ?? loaded.value ?? []
    loaded.value = list
    const chosenId = getCefrActiveProfileId()
    const isGone = answer && chosenId && !answer.some(({ id }) => id === chosenId)
    if (!isCefrGuestByChoice() && (isGone || (list[0] && !chosenId))) choose(list[0]?.id ?? '')
    onChanged()
    return list.length > 0
  }

  return reactive({
    isSignedIn: computed(() => session.value.isSignedIn),
    hasChecked: computed(() => loaded.value !== undefined),
    profiles,
    isProfileMode,
    activeProfile,
    lockedAge,
    nameRevealed,
    toggleNameReveal: () => void (nameRevealed.value = !nameRevealed.value),
    refreshSessionState,
    choose,
    checkLearnerProfiles,
  })
}
