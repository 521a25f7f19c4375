/** Works out how much waits to be read, for every answer that tells it. */
import type { ConversationKind } from '@/model/chat/chat-answers'
import type { Unread } from '@/model/notices/unread'
import type { User } from '../account/records'
import { unreadBy, unreadCountOf } from '../chat/conversations'
import { isPlatformAgent } from '../chat/desks'
import { waitingForAgent } from '../chat/inboxes'
import { noticeOf } from '../chat/message-views'
import { Conversations, Messages } from '../chat/records'
import type { Documents, Stored } from '../core/documents'
import { SystemMessages } from './records'

/** The newest come first. Nobody needs to be told of the sign-in that they have just done on this device. */
export function unreadNoticesOf(db: Documents, uid: number, deviceId: string) {
  return db
    .collection(SystemMessages)
    .find({ uid, isRead: false }, { order: '-id' })
    .filter(({ payload }) => !deviceId || payload.excludeDeviceId !== deviceId)
}

/** What a person has not read as a customer and as an agent, and the notice of the newest message. */
export function unreadChatsOf(db: Documents, user: Stored<User>) {
  const conversations = db.collection(Conversations)
  // Only what the messages tab lists, or its badge could never be cleared.
  const own = (isPlatformAgent(user) ? [] : conversations.find({ userUid: user.id }))
    .map(each => ({ id: each.id, lastMessageId: each.lastMessageId, count: unreadCountOf(db, 'user', each) }))
    .filter(({ count }) => count > 0)
  const desks = waitingForAgent(db, user)
  const countAt = (kind: ConversationKind) =>
    totalOf(desks.flatMap(({ desk, waiting }) => (desk.kind === kind ? waiting : [])))
  const schools = desks.filter(({ desk }) => desk.kind === 'institution')
  const counts: Omit<Unread, 'notices'> = {
    own: totalOf(own),
    schools: Object.fromEntries(schools.map(({ desk, waiting }) => [desk.subjectId, totalOf(waiting)])),
    promoter: countAt('affiliate'),
    platform: countAt('platform'),
  }

  const waiting = [
    ...own.map(each => ({ ...each, role: 'user' as const })),
    ...desks.flatMap(desk => desk.waiting).map(each => ({ ...each, role: 'agent' as const })),
  ]
  if (!waiting.length) return { counts }
  const { id, role } = waiting.reduce((newest, each) => (each.lastMessageId > newest.lastMessageId ? each : newest))
  const conversation = conversations.get(id)!
  const message = db.collection(Messages).first(unreadBy(role, conversation), '-id')!
  return { counts, newest: { ...noticeOf(db, conversation, message), createdAt: message.createdAt } }
}

const totalOf = (waiting: readonly { readonly count: number }[]) =>
  waiting.reduce((total, { count }) => total + count, 0)
