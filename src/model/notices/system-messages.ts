import { atLeastZero, firstText, toRecord } from '@/base/fields'
import type { Unread } from './unread'

/** What the platform has told one person, as opposed to a chat message. */
export interface SystemMessage {
  id: number
  title: string
  body: string
  /** ISO text or milliseconds. */
  createdAt: string | number
  isRead: boolean
  payload?: unknown
}

export interface SystemMessagesAnswer {
  /** The newest first. */
  list: SystemMessage[]
  systemUnread: number
  /** Without those that this phone doesn't show. */
  unread?: Pick<Unread, 'notices'>
}

/** The notice of a sign-in that was made on this very phone. */
export function isOwnSignInNotice({ payload }: Pick<SystemMessage, 'payload'>, deviceId: string): boolean {
  if (!deviceId || deviceId === 'unknown') return false
  return toRecord(payload).type === 'security_login' && firstText(payload, 'excludeDeviceId') === deviceId
}

/** Other servers count those that this phone hides, too. */
export function unreadInList({ systemUnread, unread }: SystemMessagesAnswer, hidden: readonly SystemMessage[]): number {
  return unread?.notices ?? atLeastZero(systemUnread - hidden.filter(({ isRead }) => !isRead).length)
}
