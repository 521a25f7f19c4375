import { computed, ref } from 'vue'
import { toList } from '@/base/fields'
import { readDutySchedule } from '@/model/chat/settings-calls'
import { fetchCsDefaults } from '@/records/chat/chat-calls'
import { send } from '@/session/auth-request'
import { isAdminPageCacheStale } from '@/ui/staff/page-cache'
import { wordsOf } from '@/ui/use-action'
import { useLoader } from '@/ui/use-loader'
import { fetchCsAgents } from './cs-admin-calls'
import { useAgents } from './use-agents'
import { useDefaults } from './use-defaults'
import { useQuickReplies } from './use-quick-replies'
import { isUnsaved, useSmartReplies } from './use-smart-replies'

export type CsAdmin = ReturnType<typeof useCsAdmin>

/**
 * The customer-service tab of the user page. The page holds it, since its other tab marks, adds and removes agents too.
 *
 *     const cs = useCsAdmin()
 *     <CsAdminTab v-if="tab === 'cs'" :cs />
 *
 * Call `enterTab` on a switch to the tab, and `refresh` when the page refreshes while the tab shows.
 */
export function useCsAdmin() {
  const activeAgentUid = ref<number | null>(null)
  const lastCsRefreshAt = ref(0)
  const isFirstLoad = ref(false)

  const loader = useLoader(() => Promise.all([fetchCsAgents(), send(readDutySchedule), fetchCsDefaults()]), {
    failureToast: error => wordsOf(error) || '客服数据暂不可用，请确认服务端已更新',
    onLoaded([list, schedule, { settings }]) {
      agents.list.value = [...toList(list.agents)]
      agents.slots.value = [...toList(schedule.slots)]
      activeAgentUid.value = schedule.activeAgentUid
      agents.select()
      defaults.fill(settings)
      lastCsRefreshAt.value = Date.now()
    },
  })

  // Replies that are being edited on the same tab stay as they are.
  const agents = useAgents(options => loadCsData({ ...options, unasked: true }))
  const quickReplies = useQuickReplies()
  const smartReplies = useSmartReplies()
  const defaults = useDefaults({
    requireLoaded: loader.requireLoaded,
    async refreshAgents(): Promise<void> {
      agents.list.value = [...toList((await fetchCsAgents()).agents)]
    },
  })
  const hasContent = computed(() => agents.list.value.length > 0 || agents.slots.value.length > 0)

  async function loadCsData({ silent, unasked = false }: { silent: boolean; unasked?: boolean }): Promise<void> {
    if (!silent && !hasContent.value) isFirstLoad.value = true
    void quickReplies.load()
    void smartReplies.load(unasked ? isUnsaved : undefined)
    await (silent ? loader.refresh() : loader.load())
    if (loader.isLoading.value) return
    isFirstLoad.value = false
    if (silent || !loader.hasFailed.value) return
    agents.list.value = []
    agents.slots.value = []
    activeAgentUid.value = null
  }

  return {
    agents,
    defaults,
    quickReplies,
    smartReplies,
    activeAgentUid,
    isFirstLoad,
    hasContent,
    hasFailed: loader.hasFailed,
    enterTab: () => loadCsData({ silent: hasContent.value && !isAdminPageCacheStale(lastCsRefreshAt.value) }),
    refresh: () => loadCsData({ silent: true, unasked: true }),
    isCsAgentUid: (uid: number) => agents.list.value.some(agent => agent.uid === uid),
    addCsAgentByUid: agents.addCsAgentByUid,
    removeCsAgentSilent: agents.removeCsAgentSilent,
  }
}
