/*
 * Serves the routes that find, read, manage and delete conversations. A customer reaches a
 * conversation through its desk, which `conversationWith` checks before it finds or begins one.
 * Routes that name an existing conversation by id go through `readerOf` or `writerOf` first, which
 * settle the caller's rights. Agents' actions then store their changes and tell the agents'
 * inboxes. Clearing all chats and deleting an account share `remove`, which also deletes files
 * that no message uses any longer.
 */
import type { FastifyRequest } from 'fastify'
import type { Call, Sent } from '@/base/calls'
import {
  blockConversation,
  clearAllConversations,
  closeConversation,
  findHubConversation,
  findPlatformConversation,
  findPromoterConversation,
  findSchoolConversation,
  markConversationRead,
  readConversation,
  resumeConversation,
  suspendConversation,
  unblockConversation,
} from '@/model/chat/calls'
import type { CsConversationAnswer, CsSocketFrame } from '@/model/chat/chat-answers'
import { PLATFORM_DESK, type Desk } from '@/model/chat/desk'
import { countUnreadChats } from '@/model/notices/calls'
import { unreadInChats } from '@/model/notices/unread'
import { requireUser } from '../core/access'
import { on } from '../core/calls'
import type { Stored } from '../core/documents'
import { flag, oneOf, optional, readInput, text, wholeNumber } from '../core/input'
import { DAY_MS, HOUR_MS } from '../core/limits'
import { ApiProblem, localeOf, textFor } from '../core/problem'
import type { Routes } from '../core/services'
import { unreadChatsOf } from '../notices/unread'
import {
  conversationAnswer,
  conversationView,
  deskClosed,
  findOrBeginConversation,
  readerOf,
  writerOf,
} from './conversations'
import { advisorDeskOf, describeDesk, isAgentOf } from './desks'
import { EVERY_CHAT_SOCKET, publishInboxUpdate } from './live'
import { Conversations, Messages, type Conversation } from './records'

/**
 * The block route looks its duration up here, so the list of accepted durations there and these
 * keys have to stay in step.
 */
const BLOCK_MS = { '15m': HOUR_MS / 4, '30m': HOUR_MS / 2, '1h': HOUR_MS, '1d': DAY_MS }

const routes: Routes = (app, services) => {
  const { db, media, sockets, deletion } = services
  const conversations = db.collection(Conversations)
  const messages = db.collection(Messages)

  // --- finding one ---------------------------------------------------------------------------------------------------

  function conversationWith(request: FastifyRequest, desk: Desk): CsConversationAnswer {
    const { id: uid } = requireUser(request)
    // The check comes before the search, so asking at a closed desk leaves no empty conversation
    // behind. It also refuses customers who already have one there; they can still read it by its
    // id.
    if (!describeDesk(db, desk).isOpen) throw deskClosed(desk)
    return conversationAnswer(db, findOrBeginConversation(db, uid, desk), localeOf(request))
  }

  on(app, findPlatformConversation, async request => conversationWith(request, PLATFORM_DESK))

  for (const [kind, find] of [
    ['institution', findSchoolConversation],
    ['hub', findHubConversation],
  ] as const) {
    on(app, find, async request => {
      // This id names the school or hub item that the desk belongs to, not a conversation.
      const { id } = readInput(request.params, { id: wholeNumber() })
      return conversationWith(request, { kind, subjectId: id })
    })
  }

  on(app, findPromoterConversation, async request => {
    const desk = advisorDeskOf(db, requireUser(request).id)
    // Having no advisor is a normal case, so the answer is an empty conversation and not an error.
    if (!desk) return { conversation: null }
    return {
      ...conversationWith(request, desk),
      agentDisplay: { nickName: textFor(request, describeDesk(db, desk).name) },
    }
  })

  on(app, readConversation, async request => {
    const { asAgent } = readInput(request.query, { asAgent: optional(flag()) })
    return conversationAnswer(db, readerOf(db, request, asAgent).conversation, localeOf(request))
  })

  // --- reading -------------------------------------------------------------------------------------------------------

  on(app, markConversationRead, async request => {
    const { asAgent, lastMessageId } = readInput(request.body, {
      asAgent: optional(flag()),
      lastMessageId: wholeNumber(),
    })
    const { conversation, user, role } = readerOf(db, request, asAgent)
    // What an administrator has looked at still waits for those whose inbox it is in.
    if (role === 'agent' && !isAgentOf(db, user, conversation)) return { ok: true }
    // Gives `userLastReadMsgId` or `agentLastReadMsgId`, so each side keeps a mark of its own.
    const mark = `${role}LastReadMsgId` as const
    // With 40 as the newest message, a request for 1000 is stored as 40. Otherwise messages 41 to
    // 1000 would count as read before they were written. The comparison below lets the mark only
    // move forward, so late or repeated requests do no harm.
    const readUpTo = Math.min(lastMessageId, conversation.lastMessageId)
    if (readUpTo > conversation[mark]) {
      conversations.update(conversation.id, each => (each[mark] = readUpTo))
      if (asAgent) publishInboxUpdate(services, conversation)
    }
    return { ok: true }
  })

  on(app, countUnreadChats, async request => {
    const { counts } = unreadChatsOf(db, requireUser(request))
    // `counts` also covers the chats that the caller answers as an agent: with 5 unread in all and
    // 2 in their own chats, 3 are left for the agent.
    return { userUnread: counts.own, agentUnread: unreadInChats(counts) - counts.own }
  })

  // --- what agents do with one ---------------------------------------------------------------------------------------

  function agentAction<Fields extends { id: number }>(
    action: Call<Fields, CsConversationAnswer>,
    changesOf: (conversation: Conversation, body: Sent<Fields>) => Partial<Conversation>,
  ) {
    on(app, action, async request => {
      const { conversation } = writerOf(db, request, true)
      const changes = changesOf(conversation, request.body)
      const changed = conversations.update(conversation.id, each => Object.assign(each, changes))!
      publishInboxUpdate(services, changed)
      return { conversation: conversationView(db, changed) }
    })
  }

  agentAction(closeConversation, (_, body) => {
    const { note } = readInput(body, { note: optional(text({ max: 500 })) })
    return { status: 'closed', closeNote: note ?? '' }
  })
  agentAction(suspendConversation, () => ({ status: 'suspended' }))
  // Equal times mean that the customer wrote last and still waits, so the status becomes `new`; an
  // agent's later message makes it `replied`. With no messages both times are 0, which gives `new`
  // as well. A conversation that is not suspended keeps its status, so resuming cannot reopen a
  // closed one.
  agentAction(resumeConversation, ({ status, lastUserMsgAt, lastMessageAt }) =>
    status === 'suspended' ? { status: lastUserMsgAt === lastMessageAt ? 'new' : 'replied' } : {},
  )
  agentAction(blockConversation, (_, body) => {
    const { duration } = readInput(body, { duration: oneOf(['15m', '30m', '1h', '1d']) })
    // The end is stored as a point in time and counted from now, so a second block replaces the
    // first and does not add to it.
    return { blockedUntil: Date.now() + BLOCK_MS[duration] }
  })
  agentAction(unblockConversation, () => ({ blockedUntil: null }))

  // --- deleting ------------------------------------------------------------------------------------------------------

  function remove(removed: readonly Stored<Conversation>[]) {
    const ids = removed.map(({ id }) => id)
    // The keys have to be collected before the messages are deleted, since nothing else here tells
    // which files they used. The set keeps a file sent twice from being deleted and counted twice.
    const keys = new Set(messages.find({ conversationId: ids }).map(({ mediaKey }) => mediaKey))
    const counts = {
      messages: messages.delete({ conversationId: ids }),
      conversations: conversations.delete({ id: ids }),
    }
    // An agent may have sent a file on to another family, and demo files are shown elsewhere too.
    const files = [...keys].filter(mediaKey => mediaKey.startsWith('chat/') && !messages.first({ mediaKey }))
    for (const key of files) media.delete(key)
    return { ...counts, ossObjects: 0, localCsFiles: files.length }
  }

  on(app, clearAllConversations, async request => {
    const { confirm } = readInput(request.body, { confirm: flag() })
    if (!confirm) throw new ApiProblem(400, 'CONFIRM_REQUIRED', ['请先确认', 'Please confirm first'])
    const counts = remove(conversations.find())
    // Sent after the removal, so an app that loads its chats again on this frame no longer finds
    // the old ones.
    sockets.publish(EVERY_CHAT_SOCKET, { type: 'chat_cleared' } satisfies CsSocketFrame)
    return { counts }
  })

  // This covers the conversations in which the deleted user was the customer. Messages they wrote
  // as an agent in other people's chats stay.
  deletion.cleanUpBy(userUid => void remove(conversations.find({ userUid })))
}

export default routes
