/** Unread marks on the tab bar and on the app's icon. They stand here so that a sign-out can clear them. */
import { appEventBus } from '@/base/event-bus'
import { setIconBadge } from '@/phone/device/device'
import { storage } from '@/phone/storage/storage'

export const MESSAGES_TAB = 1
const TAB_COUNT = 5
const UNREAD_TOTAL_KEY = 'app_last_unread_total_v1'
/** What is remembered of one person's unread messages and must not greet the next. */
const UNREAD_CACHE_KEYS = [
  'app_last_notify_msg_id_v1',
  'notification_summary_cache',
  'cs_unread_summary',
  'admin_audit_pending_counts',
]

/** Only the messages tab carries a count. */
let messagesBadge = ''

export function getTabBadgeTexts(): string[] {
  return Array.from({ length: TAB_COUNT }, (_, index) => (index === MESSAGES_TAB ? messagesBadge : ''))
}

function emitTabBarBadges(): void {
  appEventBus.emit('APP_TAB_BAR_BADGES', getTabBadgeTexts())
}

export function setTabBadgeCount(index: number, count: number): void {
  if (index === MESSAGES_TAB) messagesBadge = count > 99 ? '99+' : count > 0 ? String(count) : ''
  emitTabBarBadges()
}

export function storeLastUnreadTotal(total: number): void {
  storage.set(UNREAD_TOTAL_KEY, Math.max(0, total || 0))
}

export function readLastUnreadTotal(): number {
  return Number(storage.get(UNREAD_TOTAL_KEY)) || 0
}

function resetUnreadBadgeState(): void {
  storeLastUnreadTotal(0)
  setIconBadge(0)
  UNREAD_CACHE_KEYS.forEach(key => storage.remove(key))
}

export function clearAllUnreadBadges(): void {
  setTabBadgeCount(MESSAGES_TAB, 0)
  resetUnreadBadgeState()
}
