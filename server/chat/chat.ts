/** Who may write into a conversation, and what the app gets to see of a message. */
import type { FastifyRequest } from 'fastify'
import { Users, type User } from '../account/records'
import { requireUser } from '../core/access'
import type { Documents, Stored } from '../core/documents'
import { readInput, wholeNumber } from '../core/input'
import { forbidden, notFound, textFor, type Texts } from '../core/problem'
import { AgentDefaults, AgentProfiles, Conversations, Messages, type Message } from './records'

export interface Sender {
  readonly conversationId: number
  readonly user: Stored<User>
  readonly role: 'user' | 'agent'
}

/** The caller, in the conversation that the address names. */
export function senderOf(db: Documents, request: FastifyRequest, asAgent: boolean): Sender {
  const user = requireUser(request)
  const { id } = readInput(request.params, { id: wholeNumber() })
  const conversation = db.collection(Conversations).get(id)
  if (!conversation) throw notFound()
  // As an agent, a user with `isCsAgent` gets into any conversation. An agent who asks as a
  // customer must own it like everyone else.
  if (asAgent ? !user.isCsAgent : conversation.userUid !== user.id) throw forbidden()
  return { conversationId: id, user, role: asAgent ? 'agent' : 'user' }
}

export function addMessage(
  db: Documents,
  { conversationId, user, role }: Sender,
  content: Pick<Message, 'type' | 'mediaKey'> & Partial<Message>,
): Stored<Message> {
  const messages = db.collection(Messages)
  const { replyToId = null } = content
  // A quote of a message that is missing or stands in another conversation is dropped silently, so
  // a reply cannot show text from a chat its readers have no access to.
  const isQuoteOfHere = replyToId !== null && messages.get(replyToId)?.conversationId === conversationId
  // The order of the fields matters: the empty defaults give way to `content`, while conversation,
  // sender, role and time come last so that `content` cannot replace them.
  return messages.insert({
    content: '',
    contentHash: '',
    ...content,
    replyToId: isQuoteOfHere ? replyToId : null,
    conversationId,
    senderUid: user.id,
    senderRole: role,
    createdAt: Date.now(),
  })
}

/** Whether a message with this file stands in a conversation that the user can read. */
export function canSeeMedia(db: Documents, user: Stored<User>, mediaKey: string): boolean {
  const conversations = db.collection(Conversations)
  return db
    .collection(Messages)
    .find({ mediaKey })
    .some(({ conversationId }) => user.isCsAgent || conversations.get(conversationId)?.userUid === user.id)
}

/** What the app expects after sending. */
export function sentAnswer(db: Documents, request: FastifyRequest, message: Stored<Message>) {
  const { id, senderUid, senderRole, type, content, mediaKey, replyToId, createdAt } = message
  // Without a quote, or when the quoted message is gone, `replyTo` stays undefined and JSON leaves
  // it out.
  const quoted = replyToId === null ? undefined : db.collection(Messages).get(replyToId)
  return {
    busy: false,
    message: {
      id,
      senderUid,
      senderRole,
      ...faceOf(db, message),
      type,
      content,
      imageUrl: { key: mediaKey, updatedAt: createdAt },
      replyTo: quoted && {
        id: quoted.id,
        type: quoted.type,
        preview: textFor(request, previews[quoted.type]),
        senderRole: quoted.senderRole,
        senderNick: faceOf(db, quoted).senderNick,
      },
      createdAt: new Date(createdAt).toISOString(),
    },
  }
}

/**
 * The `Record` type demands a preview for each message type, so adding a type without one fails to
 * compile.
 */
const previews: Readonly<Record<Message['type'], Texts>> = {
  image: ['[图片]', '[Picture]'],
  audio: ['[语音]', '[Voice]'],
  video: ['[视频]', '[Video]'],
}

/**
 * A sender whose account is gone gets an empty name. Agents appear with their profile's picture or
 * else the desk's default, never with the avatar of their personal account.
 */
function faceOf(db: Documents, { senderUid, senderRole }: Message) {
  const user = db.collection(Users).get(senderUid)
  const senderNick = user?.nickName ?? ''
  if (senderRole === 'user') return { senderNick, senderAvatar: user?.avatarUrl ?? '' }
  const own = db.collection(AgentProfiles).get(senderUid)?.displayAvatarUrl
  return { senderNick, senderAvatar: own ?? db.read(AgentDefaults).defaultAgentAvatarUrl }
}
