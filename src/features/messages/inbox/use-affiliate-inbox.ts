import { computed } from 'vue'
import { fetchMyAffiliateAgent } from '@/records/promotion/affiliate-calls'
import { useLoader } from '@/ui/use-loader'
import { fetchAffiliateAgentInbox } from '../inbox-calls'
import type { Viewer } from '../viewer'

/** Whether the viewer is a promoter, and the chats with their customers. */
export function useAffiliateInbox({ uid, isPlatformAgent, isMerchant }: Viewer) {
  const role = useLoader(async () => (await fetchMyAffiliateAgent()).agent?.status === 'active')
  const isAffiliateCsUser = computed(() => role.data.value === true)

  const inbox = useLoader(async () => {
    const { todayItems = [], historyItems = [] } = await fetchAffiliateAgentInbox()
    return [...todayItems, ...historyItems]
  })
  const refresh = async () => isAffiliateCsUser.value && inbox.refresh()

  async function refreshAffiliateCsRole(): Promise<void> {
    if (uid && !isPlatformAgent && !isMerchant && (await role.refresh())) await refresh()
  }

  return {
    isAffiliateCsUser,
    entries: computed(() => inbox.data.value ?? []),
    state: inbox.state,
    load: inbox.load,
    refresh,
    refreshAffiliateCsRole,
  }
}
