/** What goes out over the chat's sockets. Each listener has a topic of their own, since a right can end while they listen. */
import type { ChatMessage, ChatRole, CsSocketFrame } from '@/model/chat/chat-answers'
import { Users } from '../account/records'
import type { Stored } from '../core/documents'
import type { Services } from '../core/services'
import { mayRead } from './conversations'
import type { Conversation } from './records'

export const EVERY_CHAT_SOCKET = 'chat-sockets'
const INBOX_PREFIX = 'chat-inbox:'
/**
 * The closing colon ends the role, so what follows is just the listener's id. The colon after the
 * conversation's id keeps `chat:1:` from also matching `chat:12:`.
 */
const conversationPrefix = (id: number, role: ChatRole) => `chat:${id}:${role}:`

export const inboxTopic = (uid: number) => INBOX_PREFIX + uid
export const conversationTopic = (id: number, role: ChatRole, uid: number) => conversationPrefix(id, role) + uid

function publishToReaders(
  { db, sockets }: Services,
  conversation: Stored<Conversation>,
  role: ChatRole,
  prefix: string,
  frame: CsSocketFrame,
): void {
  // The listener's id is read back from the end of the topic, and the right to read is checked
  // anew for each frame. Somebody who lost it, or whose account is gone, gets nothing even while
  // their socket is open.
  for (const uid of sockets.topicsAfter(prefix)) {
    const user = db.collection(Users).get(Number(uid))
    if (user && mayRead(db, { conversation, user, role })) sockets.publish(prefix + uid, frame)
  }
}

export function publishMessage(services: Services, conversation: Stored<Conversation>, message: ChatMessage): void {
  // Each side has its own topics, and the right is checked for the role in which somebody listens.
  for (const role of ['user', 'agent'] as const) {
    const prefix = conversationPrefix(conversation.id, role)
    publishToReaders(services, conversation, role, prefix, { type: 'message', message })
  }
}

/** After every change that an inbox shows. */
export function publishInboxUpdate(services: Services, conversation: Stored<Conversation>): void {
  // Goes to whoever listens to an inbox and may read this conversation as an agent. It carries no
  // content, just the id.
  const frame = { type: 'inbox_update', conversationId: conversation.id } as const
  publishToReaders(services, conversation, 'agent', INBOX_PREFIX, frame)
}
