import { computed, ref, watch } from 'vue'
import { onPageShow, usePage } from '@/phone/pages'
import { fetchMyAffiliateAgent } from '@/records/promotion/affiliate-calls'
import { getCurrentUser, getUserOwnerKey } from '@/session/session-store'
import { noteAffiliateAgent } from '@/shell/promotion/affiliate-agent'
import { clearAffiliateRefIfMatches, peekAffiliateRef, stashAffiliateRef } from '@/shell/promotion/referral'
import { flushPendingAffiliateBindWithRetry, loadMyAffiliateAttribution } from '@/shell/promotion/referral-binding'
import { useLoader } from '@/ui/use-loader'

/** Where a person stands: as a promoter, and as somebody whom a promoter has brought. Loaded at each show. */
export function usePromoStatus() {
  const { query } = usePage()
  stashAffiliateRef(query.code || query.ref, { source: 'promo-query' })

  const pendingRefCode = ref('')
  const readStash = () => (pendingRefCode.value = peekAffiliateRef()?.code ?? '')

  const status = useLoader(
    async () => {
      const [mine, brought] = await Promise.all([fetchMyAffiliateAgent(), loadMyAffiliateAttribution()])
      return { agent: mine.agent ?? null, attribution: brought?.attribution ?? null }
    },
    {
      onLoaded({ agent }) {
        noteAffiliateAgent(agent)
        clearAffiliateRefIfMatches(agent?.agentCode)
        readStash()
        void flushBindInBackground(agent?.agentCode.trim() ?? '')
      },
    },
  )

  async function flushBindInBackground(selfAgentCode: string): Promise<void> {
    const isCurrent = status.untilNextLoad()
    await flushPendingAffiliateBindWithRetry({ selfAgentCode, delays: [0, 700, 1800] })
    readStash()
    const answer = await loadMyAffiliateAttribution()
    if (!answer || !isCurrent() || !status.data.value) return
    const attribution = answer.attribution ?? null
    status.data.value = { ...status.data.value, attribution }
    if (attribution?.effective || attribution?.status === 'active') clearAffiliateRefIfMatches(attribution.agentCode)
    readStash()
  }

  function refresh(): void {
    readStash()
    if (getCurrentUser()) void status.refresh()
  }
  onPageShow(refresh)
  // A sign-in may end after its page was left.
  watch(getUserOwnerKey, refresh)

  return {
    pendingRefCode,
    state: computed(() => (getCurrentUser() ? status.state.value : 'ready')),
    refresh,
    agent: computed(() => status.data.value?.agent ?? null),
    attribution: computed(() => status.data.value?.attribution ?? null),
  }
}
