import { watch, type Ref } from 'vue'
import { routePathOf, usePage } from '@/phone/pages'
import { MSG_HUB_TAB } from '@/session/message-hub'
import { setActiveCsChatContext, setCsPageForeground } from '@/shell/push/push-notices'

/** No notice announces a message of the conversation that is in sight. The messages tab sees to that by itself. */
export function useQuietPushes(conversationInSight: Readonly<Ref<number | undefined>>): void {
  if (usePage().route.path === routePathOf(MSG_HUB_TAB)) return
  watch(
    conversationInSight,
    (conversationId, _, onCleanup) => {
      if (!conversationId) return
      setCsPageForeground(true)
      setActiveCsChatContext({ conversationId })
      onCleanup(() => setCsPageForeground(false))
    },
    // Before the page that comes to the front tells what it shows.
    { immediate: true, flush: 'sync' },
  )
}
