/** The parts of the messages tab, joined once for a viewer and handed to its components. */
import { inject, provide, ref, watchEffect, type InjectionKey } from 'vue'
import { onBackPress, onPageHide, onPageShow } from '@/phone/pages'
import { setActiveCsChatContext } from '@/shell/push/push-notices'
import { useAgentChat } from './agent-chat/use-agent-chat'
import { useSections } from './docks/use-sections'
import { useAffiliateInbox } from './inbox/use-affiliate-inbox'
import { useInbox } from './inbox/use-inbox'
import { useInboxUnread } from './inbox/use-inbox-unread'
import { useUnread } from './notices/use-unread'
import { useMessageSearch } from './search/use-message-search'
import { useUserChat } from './threads/use-user-chat'
import { useUserThreads } from './threads/use-user-threads'
import type { Viewer } from './viewer'

export type MessageHub = ReturnType<typeof createMessageHub>

const MESSAGE_HUB: InjectionKey<MessageHub> = Symbol('message hub')

function createMessageHub(viewer: Viewer) {
  const pageActive = ref(false)
  onPageShow(() => (pageActive.value = true))
  onPageHide(() => (pageActive.value = false))

  const threads = useUserThreads(viewer)
  const inbox = useInbox(viewer)
  const affiliate = useAffiliateInbox(viewer)
  const userChat = useUserChat({ onClosed: threads.refresh })
  const agentChat = useAgentChat(inbox, { onClosed: reloadAfterAgentChat })
  const search = useMessageSearch(viewer, { threads, inbox, affiliate }, userChat, agentChat)
  const sections = useSections(viewer, { onDockOpened: search.clearMsgSearch })
  const unread = useUnread(viewer, pageActive)
  const inboxUnread = useInboxUnread(unread, inbox, affiliate)

  function reloadAfterAgentChat(): void {
    void inbox.load()
    void affiliate.refresh()
    if (viewer.isMerchant) void threads.refresh()
  }

  function onChatRead(): void {
    void unread.refreshCsUnread()
    void inbox.refresh()
    void affiliate.refresh()
    if (!userChat.isShown.value) void threads.refresh()
  }

  // No notice is shown for a push about the chat that is in sight.
  watchEffect(() => {
    const conversationId = agentChat.current.value?.id
    if (!pageActive.value) return
    setActiveCsChatContext(conversationId ? { conversationId } : userChat.chatInSight.value)
  })

  onBackPress(() =>
    sections.section.value === 'cs'
      ? search.handleBackPress() || agentChat.handleBackPress() || userChat.handleBackPress()
      : sections.handleBackPress(),
  )

  return {
    viewer,
    pageActive,
    threads,
    inbox,
    affiliate,
    userChat,
    agentChat,
    search,
    sections,
    unread,
    inboxUnread,
    onChatRead,
  }
}

export function provideMessageHub(viewer: Viewer): MessageHub {
  const hub = createMessageHub(viewer)
  provide(MESSAGE_HUB, hub)
  return hub
}

export function useMessageHub(): MessageHub {
  return inject(MESSAGE_HUB)!
}
