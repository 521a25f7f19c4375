import type { CsUnreadCounts } from '@/model/chat/chat-answers'
import type { User } from '../account/records'
import type { Documents, Stored } from '../core/documents'
import { conversationsOfAgent, unreadBy, unreadCountOf } from './conversations'
import { isPlatformAgent } from './desks'
import { noticeOf } from './message-views'
import { Conversations, Messages } from './records'

/** How many messages wait for a person, as a customer and as an agent, and the notice of the newest one. */
export function unreadChatsOf(db: Documents, user: Stored<User>) {
  // Only what the messages tab lists, or its badge could never be cleared.
  const own = isPlatformAgent(user) ? [] : db.collection(Conversations).find({ userUid: user.id })
  const waiting = [
    ...own.map(conversation => ({ conversation, role: 'user' as const })),
    ...conversationsOfAgent(db, user).map(conversation => ({ conversation, role: 'agent' as const })),
  ]
    .map(each => ({ ...each, count: unreadCountOf(db, each.role, each.conversation) }))
    .filter(({ count }) => count > 0)
    .sort((a, b) => b.conversation.lastMessageId - a.conversation.lastMessageId)

  const counts: CsUnreadCounts = { userUnread: 0, agentUnread: 0 }
  for (const { role, count } of waiting) counts[`${role}Unread`] += count
  const [first] = waiting
  const message = first && db.collection(Messages).first(unreadBy(first.role, first.conversation), '-id')
  return { counts, newest: message && { ...noticeOf(db, first.conversation, message), createdAt: message.createdAt } }
}
