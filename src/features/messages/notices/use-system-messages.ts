import { ref } from 'vue'
import { requestOf } from '@/api/calls'
import { getDeviceId } from '@/api/device'
import { apiRequest } from '@/api/request'
import { appEventBus } from '@/base/event-bus'
import { t } from '@/locale/lookup'
import { clearSystemMessages, listSystemMessages } from '@/model/notices/calls'
import { isOwnSignInNotice, unreadInList, type SystemMessage } from '@/model/notices/system-messages'
import { showToast } from '@/phone/layers/feedback'
import { markSystemMessagesRead } from '@/records/notices/notice-calls'
import { patchUnreadCache, refreshNotificationSummary } from '@/shell/push/notices'
import { parsePushPayload, pushKindOf } from '@/shell/push/push-payload'
import { routePushPayload } from '@/shell/push/push-routing'
import { useAction } from '@/ui/use-action'
import { usePagedLoader } from '@/ui/use-paged-loader'

const PAGE_SIZE = 30

export function useSystemMessages() {
  const unreadCount = ref(0)
  const { act } = useAction()

  /** The last notice fetched, hidden or not. */
  let oldestId: number | undefined

  const list = usePagedLoader<SystemMessage>(
    async ({ page }) => {
      if (page === 1) oldestId = undefined
      const items: SystemMessage[] = []
      let hasMore = true
      // Pages of which nothing is shown don't end the list.
      while (hasMore && !items.length) {
        const answer = await apiRequest(requestOf(listSystemMessages, { limit: PAGE_SIZE, beforeId: oldestId }))
        const fetched = answer.list
        const hidden = fetched.filter(message => isOwnSignInNotice(message, getDeviceId().trim()))
        if (hidden.length) await markSystemMessagesRead(hidden.map(({ id }) => id)).catch(() => {})
        unreadCount.value = unreadInList(answer, hidden)
        items.push(...fetched.filter(message => !hidden.includes(message)))
        hasMore = fetched.length >= PAGE_SIZE
        oldestId = fetched.at(-1)?.id ?? oldestId
      }
      return { items, hasMore }
    },
    { idOf: ({ id }) => id },
  )

  function startOver(): void {
    list.data.value = undefined
    void list.load()
  }

  /** For the bell, the cached summary and the tab's badge. */
  async function announceUnread(count: number): Promise<void> {
    unreadCount.value = Math.max(0, count)
    patchUnreadCache(unreadCount.value)
    appEventBus.emit('SYSTEM_UNREAD_UPDATED', { systemUnread: unreadCount.value })
    await refreshNotificationSummary()
  }

  const isUnread = (id: number) => list.items.value.some(message => message.id === id && !message.isRead)

  /** One about a school leads to it. True when it has led away from the list. */
  function openItem(message: SystemMessage): boolean {
    void markRead(message)
    const isAboutSchool = pushKindOf(parsePushPayload(message)) === 'institution_audit'
    if (isAboutSchool) routePushPayload(message)
    return isAboutSchool
  }

  /** A failure is silent: the notice stays unread. */
  async function markRead({ id }: SystemMessage): Promise<void> {
    const isMarked =
      isUnread(id) &&
      (await markSystemMessagesRead([id]).then(
        () => true,
        () => false,
      ))
    // Asked again, since a second tap may have been answered first.
    if (!isMarked || !isUnread(id)) return
    list.setItems(list.items.value.map(message => (message.id === id ? { ...message, isRead: true } : message)))
    await announceUnread(unreadCount.value - 1)
  }

  function markAllRead(): void {
    void act(async () => {
      await markSystemMessagesRead([], true)
      list.setItems(list.items.value.map(message => ({ ...message, isRead: true })))
      await announceUnread(0)
      showToast(t('msg.allMarkedAsRead'))
    })
  }

  function clearAll(): void {
    const confirm = {
      title: t('msg.clearAllNotices'),
      text: t('msg.deleteAllSystemNotices'),
      confirmText: t('msg.clear'),
      isHarmful: true,
    }
    void act(
      async () => {
        await apiRequest(requestOf(clearSystemMessages))
        list.cancel()
        list.data.value = { items: [], hasMore: false }
        await announceUnread(0)
        showToast(t('msg.cleared'))
      },
      { confirm },
    )
  }

  return { list, unreadCount, startOver, openItem, markAllRead, clearAll }
}
