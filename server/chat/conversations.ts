/** Finding conversations, who may do what in them, and where they stand. */
import type { FastifyRequest } from 'fastify'
import type { Sent } from '@/base/calls'
import type {
  ChatLocale,
  ChatRole,
  ConversationStatus,
  CsConversation,
  CsConversationAnswer,
} from '@/model/chat/chat-answers'
import type { Desk } from '@/model/chat/desk'
import type { User } from '../account/records'
import { requireUser } from '../core/access'
import type { Documents, Stored } from '../core/documents'
import { readInput, wholeNumber } from '../core/input'
import { DAY_MS } from '../core/limits'
import { ApiProblem } from '../core/problem'
import { HubItems } from '../hub/records'
import { affiliateConfigOf, describeDesk, isAgentOf } from './desks'
import { Conversations, Messages, type Conversation, type Message } from './records'
import { serviceHoursOf } from '../chat-settings/service-hours'
import { AgentDefaults } from '../chat-settings/records'

/** A person on one side of a conversation. */
export interface Participant {
  readonly conversation: Stored<Conversation>
  readonly user: Stored<User>
  /**
   * The side on which the caller asks to act. It proves nothing until `mayRead` has accepted it.
   */
  readonly role: ChatRole
}

/**
 * A customer has one conversation per desk, found by user, kind and subject together. A new one
 * starts with zeros for its marks and times, which other code reads as "no message yet".
 */
export function findOrBeginConversation(db: Documents, userUid: number, desk: Desk): Stored<Conversation> {
  const conversations = db.collection(Conversations)
  const address = { userUid, kind: desk.kind, subjectId: desk.subjectId }
  return (
    conversations.first(address) ??
    conversations.insert({
      ...address,
      status: 'new',
      blockedUntil: null,
      closeNote: '',
      agentLastReadMsgId: 0,
      userLastReadMsgId: 0,
      lastMessageId: 0,
      lastMessageAt: 0,
      lastUserMsgAt: 0,
      isWelcomed: false,
      createdAt: Date.now(),
    })
  )
}

/** Administrators audit every conversation from the agents' side. */
export function mayRead(db: Documents, { conversation, user, role }: Participant): boolean {
  // Asking as a customer needs ownership, even for administrators; their wider access exists only
  // on the agents' side.
  if (role === 'user') return conversation.userUid === user.id
  return user.role === 'admin' || isAgentOf(db, user, conversation)
}

/** A message with this file that the person may read. Its conversation is any of theirs. */
export function findReadableFile(
  db: Documents,
  user: Stored<User>,
  file: Pick<Message, 'mediaKey'> & Partial<Pick<Message, 'type'>>,
): Stored<Message> | undefined {
  return db
    .collection(Messages)
    .find(file)
    .find(({ conversationId }) => {
      // The `!` relies on messages being deleted along with their conversation. A message left
      // behind would make `mayRead` fail on a missing record.
      const conversation = db.collection(Conversations).get(conversationId)!
      // A file request does not say on which side the user stands, so both are tried.
      return (['user', 'agent'] as const).some(role => mayRead(db, { conversation, user, role }))
    })
}

/** Its address names the conversation. */
export type ConversationRequest = FastifyRequest & { readonly params: Sent<{ id: number }> }

/** The caller, in the conversation that the address names. */
export function readerOf(db: Documents, request: ConversationRequest, asAgent: boolean | null): Participant {
  // Checks run from login to address to existence to rights, so a logged-in caller gets 404 for an
  // unknown id and 403 for someone else's conversation. A missing `asAgent` counts as the
  // customer's side.
  const user = requireUser(request)
  const { id } = readInput(request.params, { id: wholeNumber() })
  const conversation = db.collection(Conversations).get(id)
  if (!conversation) throw new ApiProblem(404, 'NOT_FOUND', ['会话不存在', 'This conversation does not exist'])
  const reader: Participant = { conversation, user, role: asAgent ? 'agent' : 'user' }
  if (mayRead(db, reader)) return reader
  throw new ApiProblem(403, 'FORBIDDEN', ['无权访问该会话', 'You have no access to this conversation'])
}

/** An administrator who only audits a conversation may not. */
function mayWrite(db: Documents, { conversation, user, role }: Participant): boolean {
  // Only valid for a participant who has passed `mayRead`. The user role is accepted here without
  // looking at ownership, and whoever is on the agents' side without being an agent of this desk
  // must be an administrator, so the setting alone decides.
  return role === 'user' || isAgentOf(db, user, conversation) || db.read(AgentDefaults).adminCanReply
}

/** Like `readerOf`, for what changes the conversation. */
export function writerOf(db: Documents, request: ConversationRequest, asAgent: boolean | null): Participant {
  const writer = readerOf(db, request, asAgent)
  if (mayWrite(db, writer)) return writer
  throw new ApiProblem(403, 'FORBIDDEN', ['仅可查看会话，管理员回复已关闭', 'View only — admin replies are disabled'])
}

export function deskClosed({ kind }: Desk): ApiProblem {
  return kind === 'institution'
    ? new ApiProblem(409, 'INST_CS_UNAVAILABLE', ['该机构暂未开通客服', 'This school has not enabled support yet'])
    : new ApiProblem(409, 'CS_UNAVAILABLE', ['客服暂不可用', 'This support is not available now'])
}

/**
 * A block runs out by comparison with the clock. No job clears the field, so a time in the past
 * means the same as null.
 */
export const isBlocked = ({ blockedUntil }: Pick<Conversation, 'blockedUntil'>): boolean =>
  blockedUntil !== null && blockedUntil > Date.now()

export function statusOf(
  db: Documents,
  conversation: Pick<Conversation, 'kind' | 'subjectId' | 'status' | 'lastMessageAt' | 'blockedUntil'>,
): ConversationStatus {
  const { kind, subjectId, status, lastMessageAt } = conversation
  // A block hides the stored status without changing it, so the old status shows again once the
  // block ends.
  if (isBlocked(conversation)) return 'blocked'
  // A time of 0 means that nothing has been written yet. Without this test such a conversation
  // would seem idle since 1970 and show as closed at once.
  if (kind !== 'affiliate' || !lastMessageAt) return status
  // Closing after idle days is worked out on reading and not stored. With `idleCloseDays` at 7, a
  // last message 8 days ago gives `closed`, and a new message makes the stored status show again.
  return Date.now() - lastMessageAt > affiliateConfigOf(db, subjectId).idleCloseDays * DAY_MS ? 'closed' : status
}

/**
 * Uses `isBlocked` for the time as well as the status, so the app never gets the end of a block
 * that is already over.
 */
export function conversationView(db: Documents, conversation: Stored<Conversation>): CsConversation {
  const { id, kind, blockedUntil, agentLastReadMsgId, userLastReadMsgId } = conversation
  return {
    id,
    kind,
    status: statusOf(db, conversation),
    blockedUntil: isBlocked(conversation) ? new Date(blockedUntil!).toISOString() : null,
    agentLastReadMsgId,
    userLastReadMsgId,
  }
}

/** The platform's agents answer for every service, so each conversation names its own. */
export function subjectOf(db: Documents, { kind, subjectId }: Conversation, locale: ChatLocale): string {
  const item = kind === 'hub' ? db.collection(HubItems).get(subjectId) : undefined
  // An empty English title falls back to the main one, and a missing item or another kind of desk
  // gives an empty string.
  return (locale === 'en' && item?.title_en) || item?.title || ''
}

export function conversationAnswer(
  db: Documents,
  conversation: Stored<Conversation>,
  locale: ChatLocale,
): CsConversationAnswer {
  // The conversation can stand in for its desk because it carries the same `kind` and `subjectId`.
  // A closed desk still gets an answer, only without hours.
  const { isOpen, shifts } = describeDesk(db, conversation)
  return {
    conversation: conversationView(db, conversation),
    serviceHours: isOpen ? serviceHoursOf(shifts, locale) : null,
    subject: subjectOf(db, conversation, locale),
  }
}

type Read = Pick<Stored<Conversation>, 'id' | 'userLastReadMsgId' | 'agentLastReadMsgId'>

/** For `find` and `count` of the messages: what the other side has written and this one has not read. */
export function unreadBy(role: ChatRole, conversation: Read) {
  return {
    conversationId: conversation.id,
    senderRole: role === 'user' ? 'agent' : 'user',
    id: { gt: role === 'user' ? conversation.userLastReadMsgId : conversation.agentLastReadMsgId },
  } as const
}

export function unreadCountOf(db: Documents, role: ChatRole, conversation: Read): number {
  return db.collection(Messages).count(unreadBy(role, conversation))
}
