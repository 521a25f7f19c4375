/** How much waits to be read, on the messages tab and on the app's icon, and a notice when it has become more. */
import { requestOf } from '@/api/calls'
import { apiRequest } from '@/api/request'
import { appEventBus } from '@/base/event-bus'
import { atLeastZero, firstText, toRecord, type LooseRecord } from '@/base/fields'
import { firstCodePoints } from '@/base/text'
import { countUnreadChats, readNotificationSummary } from '@/model/notices/calls'
import { pickCsUnreadCount, readUnread, unreadInChats, type UnreadAnswer } from '@/model/notices/unread'
import { countWaiting } from '@/model/reviews/calls'
import { setIconBadge } from '@/phone/device/device'
import { storage } from '@/phone/storage/storage'
import { maybeSyncMdacStayReminder } from '@/records/notices/notice-calls'
import { send } from '@/session/auth-request'
import {
  clearAllUnreadBadges,
  MESSAGES_TAB,
  readLastUnreadTotal,
  setTabBadgeCount,
  storeLastUnreadTotal,
} from '@/session/badges'
import { isAdmin } from '@/session/current-role'
import { notificationPoll } from '@/session/polls'
import { getCurrentUser } from '@/session/session-store'
import { shouldSuppressPushBanner, showLocalPushNotification, showSecurityLoginAlert } from './push-notices'

const SUMMARY_KEY = 'notification_summary_cache'
const CHATS_KEY = 'cs_unread_summary'
const AUDITS_KEY = 'admin_audit_pending_counts'
const LAST_NOTICE_KEY = 'app_last_notify_msg_id_v1'

const POLL_MS = 30_000
const SHORTEST_POLL_MS = 15_000

interface NotificationSummary extends Partial<UnreadAnswer> {
  totalUnread?: number
  /** The newest unread item: type, title, body, messageId, conversationId, payload. */
  latest?: LooseRecord | null
}

interface UnreadTotals {
  csTotal: number
  systemTotal: number
  /** What waits for an administrator's decision. */
  auditTotal: number
  total: number
  summary: NotificationSummary | null
}

export function readNotificationSummaryCache(): NotificationSummary {
  return toRecord(storage.get(SUMMARY_KEY))
}

/** For when system notices have been read on this phone, before the server is asked again. */
export function patchUnreadCache(systemUnread: number): void {
  const summary = readNotificationSummaryCache()
  const unread = summary.unread && { ...summary.unread, notices: systemUnread }
  const totalUnread = atLeastZero(summary.csUnread) + systemUnread
  storage.set(SUMMARY_KEY, { ...summary, systemUnread, totalUnread, ...(unread && { unread }) })
}

/** Never rejects. Without an answer the last known numbers stay. `notify` shows a notice when the total has grown. */
export async function refreshNotificationSummary({ notify = false } = {}): Promise<UnreadTotals> {
  const nothing = { csTotal: 0, systemTotal: 0, auditTotal: 0, total: 0, summary: null }
  const user = getCurrentUser()
  if (!user) {
    clearAllUnreadBadges()
    return nothing
  }
  const answer: NotificationSummary | null = await orNull(apiRequest(requestOf(readNotificationSummary)))
  const chats = answer ? null : await orNull(send(countUnreadChats))
  const audits = isAdmin() ? await orNull(send(countWaiting)) : null
  // Another account has signed in meanwhile, and must not see these numbers.
  if (getCurrentUser()?.uid !== user.uid) return nothing

  if (chats) storage.set(CHATS_KEY, chats)
  if (audits) {
    storage.set(AUDITS_KEY, audits)
    appEventBus.emit('ADMIN_AUDIT_COUNTS_UPDATED', { ...audits })
  }
  const known = answer ?? {
    ...readNotificationSummaryCache(),
    ...(chats && { csUnread: pickCsUnreadCount(chats, user), unread: undefined }),
  }
  const unread = readUnread(known)
  const csTotal = unreadInChats(unread)
  const systemTotal = unread.notices
  const auditTotal = isAdmin() ? atLeastZero(toRecord(storage.get(AUDITS_KEY)).total) : 0
  const total = csTotal + systemTotal + auditTotal
  const summary = { ...known, csUnread: csTotal, systemUnread: systemTotal, totalUnread: csTotal + systemTotal }

  storage.set(SUMMARY_KEY, summary)
  setTabBadgeCount(MESSAGES_TAB, total)
  setIconBadge(total)
  if (notify) notifyUnreadSummary({ totalUnread: total, latest: summary.latest })
  else storeLastUnreadTotal(total)
  return { csTotal, systemTotal, auditTotal, total, summary }
}

const orNull = <T>(request: Promise<T>) => request.catch(() => null)

/** Announces the newest item when there is more to read than before. True when it did. */
function notifyUnreadSummary({ totalUnread, latest }: Pick<NotificationSummary, 'totalUnread' | 'latest'>): boolean {
  const total = atLeastZero(totalUnread)
  const hasGrown = total > readLastUnreadTotal()
  storeLastUnreadTotal(total)
  const payload = { type: latest?.type, conversationId: latest?.conversationId, ...toRecord(latest?.payload) }
  const title = firstText(latest, 'title')
  if (payload.type === 'security_login' || title.includes('其他设备登录')) {
    return showSecurityLoginAlert({ ...latest, payload: { ...payload, type: 'security_login' } })
  }
  if (!hasGrown || !latest || shouldSuppressPushBanner(payload)) return false
  const content = firstText(latest, 'body')
  const key = [firstText(latest, 'type'), title, firstCodePoints(content, 40), total].join(':')
  if (storage.get(LAST_NOTICE_KEY) === key) return false
  storage.set(LAST_NOTICE_KEY, key)
  showLocalPushNotification({ title, content, payload: { ...payload, type: payload.type || 'cs' } })
  return true
}

/** Runs in the foreground. Stop it with `stopNotificationSummaryPolling` of session/polls.ts. */
export function startNotificationSummaryPolling(intervalMs = POLL_MS): void {
  const look = () => void refreshNotificationSummary({ notify: true })
  notificationPoll.start(look, Math.max(SHORTEST_POLL_MS, intervalMs))
  look()
  // A family in Malaysia may open neither its messages nor its travelers for weeks.
  void maybeSyncMdacStayReminder().then(isNew => isNew && look())
}
