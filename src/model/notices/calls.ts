/**
 * What phones ask about notices to a person, and about how much waits to be read. That a token is refused here is no
 * reason to end the session, so they go by `apiRequest`.
 */
import { call, type NoFields } from '@/base/calls'
import type { LooseRecord } from '@/base/fields'
import type { PushSelfTestAnswer } from '../account/account-answers'
import type { StayReminderAnswer } from '../arrival-card/answers'
import type { CsUnreadCounts } from '../chat/chat-answers'
import type { SystemMessagesAnswer } from './system-messages'
import type { UnreadAnswer } from './unread'

interface NotificationSummaryAnswer extends UnreadAnswer {
  /** The newest unread item. */
  latest?: {
    type: string
    title: string
    body: string
    /** Of a notice. */
    messageId?: number
    payload: LooseRecord
  }
}

export const readNotificationSummary = call<NoFields, NotificationSummaryAnswer>('GET', '/user/notifications/summary')
/** For when there is no summary; sent as all others are. */
export const countUnreadChats = call<NoFields, CsUnreadCounts>('GET', '/cs/unread-count')

export const listSystemMessages = call<{ limit: number; beforeId?: number }, SystemMessagesAnswer>(
  'GET',
  '/user/notifications/system-messages',
)
export const markSystemMessages = call<{ ids?: readonly number[]; all?: boolean }>(
  'POST',
  '/user/notifications/system-messages/read',
)
export const clearSystemMessages = call('POST', '/user/notifications/system-messages/clear')

/** Pushes for the signed-in person come to this phone from then on. */
export const registerPushPhone = call<{ clientId: string; platform: string; deviceModel: string; deviceId: string }>(
  'POST',
  '/user/notifications/push/register',
)
/** For administrators. */
export const testPushes = call<NoFields, PushSelfTestAnswer>('POST', '/user/notifications/push/self-test')

/** Has the server look whether somebody's stay in Malaysia ends soon. */
export const remindOfStay = call<NoFields, StayReminderAnswer>('POST', '/user/notifications/mdac-stay-reminder')
