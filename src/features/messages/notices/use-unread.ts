import { computed, ref, shallowRef, type Ref } from 'vue'
import { readUnread, unreadInChats, type KnownUnread } from '@/model/notices/unread'
import { notificationState } from '@/phone/device/notifications'
import { onPageShow, usePageTimers } from '@/phone/pages'
import { maybeSyncMdacStayReminder } from '@/records/notices/notice-calls'
import { readNotificationSummaryCache, refreshNotificationSummary } from '@/shell/push/notices'
import { turnOnNotifications } from '@/shell/push/push-permission'
import { onAppEvent } from '../use-app-event'
import { goLogin, type Viewer } from '../viewer'

const PERMISSION_RECHECK_MS = 600

/** The counts in the head, the banner that asks for notifications, and the way to the system notices. */
export function useUnread({ uid }: Viewer, pageActive: Readonly<Ref<boolean>>) {
  const { later } = usePageTimers()
  const counts = shallowRef<KnownUnread>({ own: 0, notices: 0 })
  const csUnreadCount = computed(() => unreadInChats(counts.value))
  const systemUnreadCount = computed(() => counts.value.notices)
  const canTurnOnNotifications = ref(false)
  const systemMessagesOpen = ref(false)

  function hydrateUnreadFromCache(): void {
    if (!uid) return
    counts.value = readUnread(readNotificationSummaryCache())
    readPermission()
  }

  /** A browser that has no notifications has nothing to turn on either. */
  function readPermission(): void {
    canTurnOnNotifications.value = !['granted', 'unsupported'].includes(notificationState())
  }

  /** The summary that it fetches also sets the tab's badge. Never rejects. */
  async function refreshCsUnread(): Promise<void> {
    if (!uid || !pageActive.value) return
    await maybeSyncMdacStayReminder()
    await refreshNotificationSummary()
  }

  async function onNotifyBannerTap(): Promise<void> {
    await turnOnNotifications()
    later(readPermission, PERMISSION_RECHECK_MS)
  }

  function openSystemMessages(): void {
    if (uid) systemMessagesOpen.value = true
    else goLogin()
  }

  onPageShow(hydrateUnreadFromCache)
  // Set anew with each summary, whoever has asked for it.
  onAppEvent('APP_TAB_BAR_BADGES', hydrateUnreadFromCache)
  onAppEvent('OPEN_SYSTEM_MESSAGES', openSystemMessages)
  onAppEvent('SYSTEM_UNREAD_UPDATED', ({ systemUnread }) => (counts.value = { ...counts.value, notices: systemUnread }))

  return {
    counts,
    csUnreadCount,
    systemUnreadCount,
    showNotifyBanner: computed(() => canTurnOnNotifications.value && csUnreadCount.value + systemUnreadCount.value > 0),
    systemMessagesOpen,
    refreshCsUnread,
    onNotifyBannerTap,
    openSystemMessages,
  }
}
