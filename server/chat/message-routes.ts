import { toRecord, toText } from '@/base/fields'
import { coerceMediaValueOrEmpty } from '@/base/media-ref'
import type { Sent } from '@/base/calls'
import {
  askSmartQuestion,
  listMessageDates,
  listMessages,
  searchAnsweredMessages,
  searchMessages,
  sendTextOrCard,
  type SentCard,
} from '@/model/chat/calls'
import {
  MESSAGE_SEARCH_LENGTH,
  WORD_MESSAGE_TYPES,
  type ChatLocale,
  type CsSearchAnswer,
  type WordMessageType,
} from '@/model/chat/chat-answers'
import { CHAT_TEXT_MAX_LENGTH, messagePreviewText, pickLocalizedReplyText } from '@/model/chat/chat-messages'
import { Users } from '../account/records'
import { requireUser } from '../core/access'
import { on } from '../core/calls'
import { flag, matching, oneOf, optional, readInput, record, text, wholeNumber } from '../core/input'
import { DAY_MS } from '../core/limits'
import { localeOf, notFound, tooLarge } from '../core/problem'
import type { Routes } from '../core/services'
import { conversationAnswer, readerOf, subjectOf, writerOf } from './conversations'
import { conversationIdsOfAgent } from './inboxes'
import { messageViewer } from './message-views'
import { Conversations, Messages } from './records'
import { announce, countSending, refusalOf, senderInput, sendMessage, storeMessage } from './sending'
import { SmartReplies } from '../chat-settings/records'

const PAGE_SIZE = 30
const MOST_HITS = 50
/** The card of a school with many classes takes 3000. */
const CARD_MAX_LENGTH = 8000

const readerInput = { asAgent: optional(flag()) }
/** Days are those of the phone, which tells how many minutes it is ahead of UTC. Without that, of Malaysia and China. */
const dayInput = { ...readerInput, utcOffset: optional(wholeNumber({ min: -840, max: 840 })) }
const offsetMs = (utcOffset: number | null) => (utcOffset ?? 480) * 60_000

function readCard(body: Sent<Partial<SentCard>>): string {
  const card = readInput(body, {
    title: text({ min: 1, max: 200 }),
    priceLine: optional(text({ max: 500 })),
    recordType: oneOf(['institution', 'hub']),
    recordId: optional(wholeNumber()),
    recordSub: optional(text({ max: 64 })),
    card: optional(record()),
  })
  const content = JSON.stringify({ ...card, cover: coerceMediaValueOrEmpty(toRecord(body).cover) })
  if (content.length > CARD_MAX_LENGTH) throw tooLarge()
  return content
}

interface WordMessage {
  /** Gives the content that is stored. */
  read(body: Sent<{ content?: string } & Partial<SentCard>>): string
  /** What of that content is searched. */
  searched(content: string): string
}

const WORD_MESSAGES: Readonly<Record<WordMessageType, WordMessage>> = {
  text: {
    read: body => readInput(body, { content: text({ min: 1, max: CHAT_TEXT_MAX_LENGTH }) }).content,
    searched: content => content,
  },
  card: { read: readCard, searched: content => toText(JSON.parse(content).title) },
}

const routes: Routes = (app, services) => {
  const { db } = services
  const messages = db.collection(Messages)

  on(app, listMessages, async request => {
    const { asAgent, afterId, beforeId, date, utcOffset } = readInput(request.query, {
      ...dayInput,
      afterId: optional(wholeNumber()),
      beforeId: optional(wholeNumber()),
      date: optional(matching(/^\d{4}-\d\d-\d\d$/)),
    })
    const { conversation } = readerOf(db, request, asAgent)
    const here = { conversationId: conversation.id }
    const limit = PAGE_SIZE
    const dayStart = Date.parse(date ?? '') - offsetMs(utcOffset)
    const page = date
      ? messages.find({ ...here, createdAt: { gte: dayStart, lt: dayStart + DAY_MS } }, { limit })
      : afterId
        ? messages.find({ ...here, id: { gt: afterId } }, { limit })
        : messages.find({ ...here, ...(beforeId && { id: { lt: beforeId } }) }, { limit, order: '-id' }).reverse()
    return {
      ...conversationAnswer(db, conversation, localeOf(request)),
      messages: page.map(messageViewer(db, conversation, localeOf(request))),
      hasMore: page.length > 0 && messages.first({ ...here, id: { lt: page[0]!.id } }) !== undefined,
      hasNewer: page.length > 0 && page.at(-1)!.id < conversation.lastMessageId,
    }
  })

  on(app, listMessageDates, async request => {
    const { asAgent, utcOffset } = readInput(request.query, dayInput)
    const firstIds = new Map<string, number>()
    for (const { id, createdAt } of messages.find({ conversationId: readerOf(db, request, asAgent).conversation.id })) {
      const date = new Date(createdAt + offsetMs(utcOffset)).toISOString().slice(0, 10)
      if (!firstIds.has(date)) firstIds.set(date, id)
    }
    return { dates: [...firstIds].map(([date, firstId]) => ({ date, firstId })) }
  })

  // --- searching -----------------------------------------------------------------------------------------------------

  /** The newest first. */
  async function search(conversationId: readonly number[], query: Sent<{ q: string }>, locale: ChatLocale) {
    const words = readInput(query, { q: text({ min: 1, max: 2 * MESSAGE_SEARCH_LENGTH }) }).q.toLowerCase()
    const where = { conversationId, type: WORD_MESSAGE_TYPES }
    const list: CsSearchAnswer['list'] = []
    for await (const message of messages.eachInBackground(where, { order: '-id', containing: { content: words } })) {
      const found = WORD_MESSAGES[message.type as WordMessageType].searched(message.content)
      if (!found.toLowerCase().includes(words)) continue
      // It may have been deleted during the search.
      const conversation = db.collection(Conversations).get(message.conversationId)
      if (!conversation) continue
      const customer = db.collection(Users).get(conversation.userUid)
      list.push({
        ...messageViewer(db, conversation, locale)(message),
        conversationId: conversation.id,
        preview: messagePreviewText({ type: 'text', content: found }, locale),
        subject: subjectOf(db, conversation, locale),
        userNickName: customer?.nickName ?? '',
        userAvatarUrl: customer?.avatarUrl ?? '',
      })
      if (list.length === MOST_HITS) break
    }
    return { list }
  }

  on(app, searchMessages, async request => {
    const { asAgent } = readInput(request.query, readerInput)
    return search([readerOf(db, request, asAgent).conversation.id], request.query, localeOf(request))
  })

  on(app, searchAnsweredMessages, async request =>
    search(conversationIdsOfAgent(db, requireUser(request)), request.query, localeOf(request)),
  )

  // --- sending -------------------------------------------------------------------------------------------------------

  on(app, sendTextOrCard, async request => {
    const { type: given, ...sending } = readInput(request.body, {
      ...senderInput,
      type: optional(oneOf(WORD_MESSAGE_TYPES)),
    })
    const type = given ?? 'text'
    return sendMessage(services, request, sending, { type, content: WORD_MESSAGES[type].read(request.body) })
  })

  on(app, askSmartQuestion, async request => {
    const { smartReplyId } = readInput(request.body, { smartReplyId: wholeNumber() })
    const asker = writerOf(db, request, false)
    const refusal = refusalOf(db, request, asker)
    if (refusal) return refusal
    const reply = db.collection(SmartReplies).get(smartReplyId)
    if (!reply) throw notFound()
    countSending(db, asker)
    const conversationId = asker.conversation.id
    const question = pickLocalizedReplyText(reply.question, reply.questionEn, localeOf(request))
    const answer = pickLocalizedReplyText(reply.answer, reply.answerEn, localeOf(request))
    const stored = db.transaction(() => [
      storeMessage(db, { conversationId, senderUid: asker.user.id, senderRole: 'user', content: question }),
      storeMessage(db, { conversationId, senderUid: 0, senderRole: 'agent', content: answer }),
    ])
    const [userMessage, agentMessage] = announce(services, request, asker.conversation, stored)
    return { busy: false, userMessage: userMessage!, agentMessage: agentMessage! }
  })
}

export default routes
