/** The stored copy of a conversation, by which it opens at once and without network. */
import { atLeastZero, toList, toRecord } from '@/base/fields'
import { formatOneMessage, inDisplayOrder, isPending, placeOf, type ChatMessageView } from '@/model/chat/chat-messages'
import { cutSpans, type IdSpan } from '@/model/chat/id-spans'
import { storage } from '@/phone/storage/storage'
import { CS_MSG_CACHE_PREFIX, noteUnsentChat } from './local-chats'

const MOST_MESSAGES = 500
const IDLE_MS = 2_592_000_000
/** A question of last week is no longer sent without asking. */
const RESUMED_WITHIN_MS = 86_400_000

interface CsMessageCache {
  /** In display order. */
  readonly messages: readonly ChatMessageView[]
  readonly spans: readonly IdSpan[]
  /** Polls ask after it. Only their pages move it: a message that came by another way may have skipped some. */
  readonly receivedUpTo: number
  readonly agentLastReadMsgId: number
  readonly userLastReadMsgId: number
}

/** What was on its way when the app ended still is: the chat goes on with it. After a day it counts as failed. */
export function loadCsMessageCache(conversationId: number): CsMessageCache {
  const stored = toRecord(storage.get(CS_MSG_CACHE_PREFIX + conversationId))
  const receivedUpTo = atLeastZero(stored.receivedUpTo)
  const messages = Object.values(toRecord(stored.messages))
    .map(each => formatOneMessage(each))
    .filter(message => message.id)
    .map(message =>
      isPending(message)
        ? { ...message, after: message.after || receivedUpTo, uploadFailed: message.uploadFailed || isOld(message) }
        : message,
    )
  return {
    messages: inDisplayOrder(messages),
    spans: toList(stored.spans).map(span => ({
      from: atLeastZero(toRecord(span).from),
      to: atLeastZero(toRecord(span).to),
    })),
    receivedUpTo,
    agentLastReadMsgId: atLeastZero(stored.agentLastReadMsgId),
    userLastReadMsgId: atLeastZero(stored.userLastReadMsgId),
  }
}

const isOld = ({ createdAt }: ChatMessageView) => !(Date.now() - Date.parse(createdAt) < RESUMED_WITHIN_MS)

/** Only the stored copy is cut to the newest 500 messages. What is not sent yet stays in any case. */
export function saveCsMessageCache(conversationId: number, cache: CsMessageCache): void {
  const sent = cache.messages.filter(message => !isPending(message))
  const surplus = sent.length - MOST_MESSAGES
  const oldest = surplus > 0 ? placeOf(sent[surplus]!) : 0
  const kept = cache.messages.filter(message => isPending(message) || placeOf(message) >= oldest)
  noteUnsentChat(
    conversationId,
    cache.messages.some(message => isPending(message) && !message.uploadFailed),
  )
  storage.set(CS_MSG_CACHE_PREFIX + conversationId, {
    ...cache,
    version: 2,
    messages: Object.fromEntries(kept.map(message => [message.id, message])),
    spans: surplus > 0 ? cutSpans(cache.spans, oldest) : cache.spans,
    updatedAt: Date.now(),
  })
}

let hasSwept = false

/** Once while the app runs, since it reads every conversation. */
export function sweepIdleMessageCaches(): void {
  if (hasSwept) return
  hasSwept = true
  for (const key of storage.keys().filter(each => each.startsWith(CS_MSG_CACHE_PREFIX))) {
    const updatedAt = atLeastZero(toRecord(storage.get(key)).updatedAt)
    if (updatedAt && Date.now() - updatedAt > IDLE_MS) storage.remove(key)
  }
}
