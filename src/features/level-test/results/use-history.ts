/** The saved results of one learner profile: the account's own, or for an administrator those of any user. */
import { computed, ref } from 'vue'
import type { LearnerProfile } from '@/model/learners/profiles'
import { t } from '@/locale/lookup'
import type { ShownResult } from '@/model/level-test/results/result-record'
import { showToast } from '@/phone/layers/feedback'
import { goBack, onPageLoad, onPageShow, replacePage, usePage, usePageTimers } from '@/phone/pages'
import { fetchAdminLearnerProfiles, fetchLearnerProfiles } from '@/records/learners/profile-calls'
import { fetchLearnerProfileResults, fetchWholeResult, sendUnsentResults } from '@/records/level-test/result-store'
import { getCefrActiveProfileId, setCefrActiveProfileId } from '@/records/level-test/session-keys'
import { isAdmin } from '@/session/current-role'
import { isLoggedIn } from '@/session/session-store'
import { useLoader } from '@/ui/use-loader'

const BACK_AFTER_MS = 500

export function useHistory() {
  const { query } = usePage()
  const { laterOnTop } = usePageTimers()
  const adminUid = query.adminUid ?? ''
  const profileId = ref(query.profileId || getCefrActiveProfileId())
  const mayRead = () => isLoggedIn() && (!adminUid || isAdmin())

  const profiles = useLoader(() => (adminUid ? fetchAdminLearnerProfiles(adminUid) : fetchLearnerProfiles()))
  const profile = computed(() => profiles.data.value?.find(each => each.id === profileId.value))

  const results = useLoader(
    async () => {
      const id = profile.value?.id
      if (!id) return []
      if (!adminUid) await sendUnsentResults()
      return (await fetchLearnerProfileResults(id, adminUid)).sort((a, b) => b.finishedAt - a.finishedAt)
    },
    { key: () => profile.value?.id },
  )

  function choose({ id }: Pick<LearnerProfile, 'id'>): void {
    profileId.value = id
    if (!adminUid) setCefrActiveProfileId(id)
  }

  async function loadAll(): Promise<void> {
    const shownBefore = profile.value?.id
    if (!mayRead() || !(await profiles.load())) return
    const first = profiles.data.value?.[0]
    if (!profile.value && first) choose(first)
    // Another profile loads its results by itself.
    if (profile.value?.id === shownBefore) await results.load()
  }

  onPageLoad(() => {
    if (!isLoggedIn()) void replacePage('/subPkg/login/login')
    else if (mayRead()) choose({ id: profileId.value })
    else {
      showToast(t('cefrResult.refused'))
      laterOnTop(() => void goBack(), BACK_AFTER_MS)
    }
  })
  onPageShow(loadAll)

  return {
    isOwn: !adminUid,
    profiles: computed(() => profiles.data.value ?? []),
    profile,
    /** Newest first. */
    history: computed(() => results.data.value ?? []),
    state: computed(() => (profiles.state.value === 'ready' ? results.state.value : profiles.state.value)),
    fetchWhole: (entry: ShownResult) => fetchWholeResult(entry, profile.value?.id ?? '', adminUid),
    choose,
    loadAll,
  }
}
