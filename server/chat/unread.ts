import type { CsUnreadCounts } from '@/model/chat/chat-answers'
import type { User } from '../account/records'
import type { Documents, Stored } from '../core/documents'
import { unreadBy, unreadCountOf } from './conversations'
import { isPlatformAgent } from './desks'
import { waitingForAgent } from './inboxes'
import { noticeOf } from './message-views'
import { Conversations, Messages } from './records'

/** How many messages wait for a person, as a customer and as an agent, and the notice of the newest one. */
export function unreadChatsOf(db: Documents, user: Stored<User>) {
  const conversations = db.collection(Conversations)
  // Only what the messages tab lists, or its badge could never be cleared.
  const own = isPlatformAgent(user) ? [] : conversations.find({ userUid: user.id })
  const asCustomer = own
    .map(each => ({ id: each.id, lastMessageId: each.lastMessageId, count: unreadCountOf(db, 'user', each) }))
    .filter(({ count }) => count > 0)
  const waiting = [
    ...asCustomer.map(each => ({ ...each, role: 'user' as const })),
    ...waitingForAgent(db, user).map(each => ({ ...each, role: 'agent' as const })),
  ]

  const counts: CsUnreadCounts = { userUnread: 0, agentUnread: 0 }
  for (const { role, count } of waiting) counts[`${role}Unread`] += count
  if (!waiting.length) return { counts }
  const { id, role } = waiting.reduce((newest, each) => (each.lastMessageId > newest.lastMessageId ? each : newest))
  const conversation = conversations.get(id)!
  const message = db.collection(Messages).first(unreadBy(role, conversation), '-id')!
  return { counts, newest: { ...noticeOf(db, conversation, message), createdAt: message.createdAt } }
}
