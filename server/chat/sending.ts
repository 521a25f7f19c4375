/** The one way by which a message gets into a conversation, and from there to all who should hear of it. */
import type { FastifyRequest } from 'fastify'
import type { CsBusy, CsSendResult } from '@/model/chat/chat-answers'
import { isFileMessageType, pickLocalizedReplyText } from '@/model/chat/chat-messages'
import type { Documents, Stored } from '../core/documents'
import { flag, optional, text, wholeNumber } from '../core/input'
import { countEvent, DAY_MS, tooOften, waitFor } from '../core/limits'
import { localeOf, textFor } from '../core/problem'
import type { Services } from '../core/services'
import { countAgainstLimit } from '../system-settings/usage'
import { deskClosed, isBlocked, statusOf, writerOf, type ConversationRequest, type Participant } from './conversations'
import { agentsOf, describeDesk } from './desks'
import { publishInboxUpdate, publishMessage } from './live'
import { messageViewer, noticeOf } from './message-views'
import { Conversations, Messages, type Conversation, type Message } from './records'

const PER_MINUTE = 60
const PER_DAY = { user: 1000, agent: 10_000 }

/** What every way of sending takes. */
export const senderInput = {
  asAgent: optional(flag()),
  replyToId: optional(wholeNumber()),
  clientMsgId: optional(text({ max: 64 })),
}

type Sending = { asAgent: boolean | null; replyToId?: number | null; clientMsgId?: string | null }
type Content = Pick<Message, 'type'> & Partial<Pick<Message, 'content' | 'mediaKey' | 'videoThumb' | 'contentHash'>>

/** Stores a message and moves its conversation on. Nobody is told yet. */
export function storeMessage(
  db: Documents,
  fields: Pick<Message, 'conversationId' | 'senderUid' | 'senderRole'> & Partial<Message>,
): Stored<Message> {
  const message = db.collection(Messages).insert({
    clientMsgId: '',
    type: 'text',
    content: '',
    mediaKey: '',
    videoThumb: '',
    contentHash: '',
    replyToId: null,
    createdAt: Date.now(),
    ...fields,
  })
  db.collection(Conversations).update(message.conversationId, conversation => {
    if (statusOf(db, conversation) === 'closed') Object.assign(conversation, { status: 'new', isWelcomed: false })
    conversation.lastMessageId = message.id
    conversation.lastMessageAt = message.createdAt
    if (message.senderRole === 'user') {
      conversation.lastUserMsgAt = message.createdAt
      // An agent has put it aside on purpose.
      if (conversation.status !== 'suspended') conversation.status = 'new'
    } else if (message.senderUid) Object.assign(conversation, { status: 'replied', isWelcomed: true })
  })
  return message
}

/** Throws for a desk that is closed. For a blocked family it gives the answer: they are not told of the block. */
export function refusalOf(db: Documents, request: FastifyRequest, { conversation, role }: Participant): CsBusy | null {
  if (role === 'agent') return null
  if (!describeDesk(db, conversation).isOpen) throw deskClosed(conversation)
  if (!isBlocked(conversation)) return null
  return { busy: true, message: textFor(request, ['客服正忙，请稍后再进行咨询', 'Support is busy — try again later']) }
}

export function countSending(db: Documents, { user, role }: Participant): void {
  const event = `chat-message ${user.id}`
  const wait = Math.max(waitFor(db, event, PER_MINUTE, 60_000), waitFor(db, event, PER_DAY[role], DAY_MS))
  if (wait > 0) throw tooOften('RATE_LIMITED', ['发送过于频繁', 'You are sending too much'], wait)
  countEvent(db, event, DAY_MS)
}

/** Tells the sockets of stored messages, and gives them as the caller sees them. */
export function announce(
  services: Services,
  request: FastifyRequest,
  conversation: Stored<Conversation>,
  messages: readonly Stored<Message>[],
) {
  const views = messages.map(messageViewer(services.db, conversation, localeOf(request)))
  for (const view of views) publishMessage(services, conversation, view)
  publishInboxUpdate(services, conversation)
  return views
}

/**
 * `keep` runs only when the message is really stored: it may take over an uploaded file. A message that comes again,
 * because its phone never got the answer, is answered as the first time.
 */
export function sendMessage(
  services: Services,
  request: ConversationRequest,
  { asAgent, replyToId, clientMsgId }: Sending,
  content: Content,
  keep?: (senderUid: number) => void,
): CsSendResult {
  const { db, notices } = services
  const sender = writerOf(db, request, asAgent)
  const { conversation, user, role } = sender
  const messages = db.collection(Messages)
  const from = { conversationId: conversation.id, senderUid: user.id }
  const earlier = clientMsgId && messages.first({ ...from, clientMsgId })
  if (earlier) return { busy: false, message: messageViewer(db, conversation, localeOf(request))(earlier) }
  const refusal = refusalOf(db, request, sender)
  if (refusal) return refusal
  countSending(db, sender)
  const { type } = content
  if (isFileMessageType(type)) countAgainstLimit(db, request, type === 'image' ? 'img' : type)
  keep?.(user.id)

  const quoted = replyToId ? messages.first({ id: replyToId, conversationId: conversation.id }) : undefined
  const stored = db.transaction(() => [
    storeMessage(db, {
      ...from,
      ...content,
      senderRole: role,
      clientMsgId: clientMsgId ?? '',
      replyToId: quoted?.id ?? null,
    }),
    ...(role === 'user' ? storeWelcome(db, request, conversation.id) : []),
  ])
  const [message, welcome] = announce(services, request, conversation, stored)
  const { title, body, payload } = noticeOf(db, conversation, stored[0]!)
  const receivers = role === 'user' ? agentsOf(db, conversation).map(({ id }) => id) : [conversation.userUid]
  for (const uid of receivers) if (uid !== user.id) notices.push({ uid }, title, body, payload)
  return { busy: false, message: message!, welcome }
}

function storeWelcome(db: Documents, request: FastifyRequest, conversationId: number): Stored<Message>[] {
  const conversations = db.collection(Conversations)
  const conversation = conversations.get(conversationId)!
  if (conversation.isWelcomed) return []
  conversations.update(conversationId, each => (each.isWelcomed = true))
  const content = pickLocalizedReplyText(...describeDesk(db, conversation).welcome, localeOf(request))
  return content ? [storeMessage(db, { conversationId, senderUid: 0, senderRole: 'agent', content })] : []
}
