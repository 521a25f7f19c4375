/** When the messages tab loads what: after a show, on a push, and for an inbox by poll and socket. */
import { computed, ref, watch } from 'vue'
import { atLeastZero, firstPresent } from '@/base/fields'
import { onPageHide, onPageShow, usePageTimers } from '@/phone/pages'
import { connectAgentInboxSocket } from '@/records/chat/chat-sockets'
import { isTabShowRefreshDue } from '@/records/list-refresh'
import { readNotificationSummaryCache } from '@/shell/push/notices'
import { parsePushPayload, pushKindOf } from '@/shell/push/push-payload'
import { getTabSwitchQuietMs } from '@/shell/tabs/tab-switch'
import type { MessageHub } from './message-hub'
import { openPendingChat } from './pending-chats'
import { onAppEvent } from './use-app-event'
import { goLogin } from './viewer'

const SHOW_DELAY_MS = 350
const FULL_REFRESH_MS = 90_000
const POLL_MS = 12_000

export function useHubRefresh(hub: MessageHub): void {
  const { viewer, pageActive, threads, inbox, affiliate, userChat, agentChat, sections, unread } = hub
  const { later, every } = usePageTimers()

  /** The tab is in front and its switch is over. */
  const isSettled = ref(false)
  let cancelSettling = () => {}
  let refreshedAt = 0

  onPageShow(() => {
    sections.applyPendingMsgHubSection()
    void openPendingChat(hub)
    if (!viewer.uid) return
    void affiliate.refreshAffiliateCsRole()
    cancelSettling = later(settle, Math.max(SHOW_DELAY_MS, getTabSwitchQuietMs()))
  })

  onPageHide(() => {
    cancelSettling()
    isSettled.value = false
  })

  function settle(): void {
    isSettled.value = true
    void refreshCounts()
    sections.activateDock()
    if (!viewer.isPlatformAgent) userChat.hasPanel.value = true
    if (sections.section.value === 'cs') refreshLists()
  }

  function refreshCounts() {
    return Promise.all([unread.refreshCsUnread(), sections.refreshMdacSubmitPendingCount()])
  }

  /** The threads are one small request, and nothing else tells of a chat that was begun on another page. */
  function refreshLists(): void {
    void threads.refresh()
    if (!isTabShowRefreshDue(refreshedAt, { staleMs: FULL_REFRESH_MS })) return
    refreshedAt = Date.now()
    void Promise.all([inbox.refreshInstitutions(), inbox.refresh()]).then(() => {
      if (inbox.hasFailed.value) refreshedAt = 0
    })
  }

  watch(sections.section, section => {
    if (section !== 'cs') return
    if (viewer.isPlatformAgent) void inbox.refresh()
    else refreshLists()
  })

  // Where no pushes come, only the count tells that somebody has written. Closing a chat loads the threads anyway.
  watch(unread.csUnreadCount, () => {
    if (!isSettled.value) return
    if (!userChat.isShown.value) void threads.refresh()
    const { latest } = readNotificationSummaryCache()
    void inbox.learnInstitution(atLeastZero(firstPresent(latest?.payload, 'institutionId')))
  })

  // --- while an inbox is in sight ------------------------------------------------------------------------------------

  const hasInbox = computed(() => viewer.isPlatformAgent || viewer.isMerchant || affiliate.isAffiliateCsUser.value)

  function refreshInboxes(): void {
    void inbox.refresh()
    void affiliate.refresh()
  }

  function onInboxUpdate(): void {
    refreshInboxes()
    void unread.refreshCsUnread()
    void agentChat.panel.value?.pollNewMessages()
    void agentChat.loadRecentChats()
  }

  watch(
    () => isSettled.value && hasInbox.value,
    (isLive, _, onCleanup) => {
      if (!isLive) return
      const socket = connectAgentInboxSocket({ onInboxUpdate })
      onCleanup(() => socket.close())
      onCleanup(every(refreshInboxes, POLL_MS))
    },
  )

  // --- what the rest of the app tells --------------------------------------------------------------------------------

  onAppEvent('PUSH_MESSAGE_RECEIVED', ({ data }) => {
    if (!viewer.uid) return
    const payload = parsePushPayload(data)
    void unread.refreshCsUnread()
    if (pushKindOf(payload) === 'mdac_admin_submit') return sections.onMdacSubmitPush()
    // The lists are out of date now, however lately they were loaded.
    if (!pageActive.value) return void (refreshedAt = 0)

    const about = atLeastZero(firstPresent(payload, 'conversationId', 'convId'))
    refreshInboxes()
    void threads.refresh()
    if (about && about === agentChat.current.value?.id) void agentChat.panel.value?.pollNewMessages()
    userChat.pollIfAbout(about)
  })

  onAppEvent('TAB_ENTER_MSG_HUB_LIST', () => {
    // The rows of a chat that was left open may still show what has been read since.
    if (agentChat.current.value) refreshedAt = 0
    userChat.collapse()
    agentChat.collapse()
    if (!pageActive.value) return
    // A switch to the tab that is in front already brings no show.
    sections.applyPendingMsgHubSection()
    refreshLists()
  })
  onAppEvent('OPEN_PENDING_PLATFORM_CS', () => (viewer.uid ? void openPendingChat(hub) : goLogin()))
  onAppEvent('OPEN_PENDING_CONVERSATION', () => void openPendingChat(hub))
  // Titles and status labels come from the server in the language of the request.
  onAppEvent('app-locale-changed', () => (refreshedAt = 0))
}
