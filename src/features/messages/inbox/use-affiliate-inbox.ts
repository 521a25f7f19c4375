import { computed, ref } from 'vue'
import { fetchMyAffiliateAgent } from '@/records/promotion/affiliate-calls'
import { useLoader } from '@/ui/use-loader'
import { fetchAffiliateAgentInbox } from '../inbox-calls'
import type { Viewer } from '../viewer'

/** Whether the viewer is a promoter, and the chats with their customers. Merchants and platform agents can be promoters too. */
export function useAffiliateInbox({ uid }: Viewer) {
  const role = useLoader(async () => (await fetchMyAffiliateAgent()).agent?.status === 'active')
  const isAffiliateCsUser = computed(() => role.data.value === true)

  const inbox = useLoader(async () => {
    const { todayItems = [], historyItems = [] } = await fetchAffiliateAgentInbox()
    // Not every server tells the kind.
    return [...todayItems, ...historyItems].map(entry => ({ ...entry, kind: 'affiliate' as const }))
  })
  const refresh = async () => isAffiliateCsUser.value && inbox.refresh()

  async function refreshAffiliateCsRole(): Promise<void> {
    if (uid && (await role.refresh())) await refresh()
  }

  const entries = computed(() => inbox.data.value ?? [])
  /** A platform agent sees one inbox at a time. */
  const isChosen = ref(false)

  return {
    isAffiliateCsUser,
    entries,
    isInFront: computed({
      get: () => isAffiliateCsUser.value && isChosen.value,
      set: isWanted => (isChosen.value = isWanted),
    }),
    state: inbox.state,
    load: inbox.load,
    refresh,
    refreshAffiliateCsRole,
  }
}
