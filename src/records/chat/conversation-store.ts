/**
 * What this phone knows of one conversation. There is one store for it however many panels show it, and whatever is
 * fetched or sent ends in the store that it was begun for: so a late answer can't reach another conversation.
 */
import { shallowReactive } from 'vue'
import { invalidateStaleMediaForRecord } from '@/media/cache/prefetch'
import type { CsPageQuery } from '@/model/chat/calls'
import type { CsConversation, CsMessagePage } from '@/model/chat/chat-answers'
import {
  formatOneMessage,
  inDisplayOrder,
  isPending,
  messageKeyOf,
  placeOf,
  type ChatMessageView,
} from '@/model/chat/chat-messages'
import { addSpan } from '@/model/chat/id-spans'
import { onAppHide } from '@/phone/device/app-state'
import { fetchCsMessages } from './chat-calls'
import { openChatDraft } from './chat-draft'
import { chatClearings } from './local-chats'
import { loadCsMessageCache, saveCsMessageCache } from './message-cache'

/** A long conversation takes a while to store, so a new message is drawn first. */
const SAVE_DELAY_MS = 150
/** Older messages are fetched while somebody scrolls. Storing them waits until that is over. */
const HISTORY_SAVE_DELAY_MS = 2000

export interface UploadProgress {
  percent: number
  isResumed: boolean
}

export type ConversationStore = ReturnType<typeof createStore>

const stores = new Map<number, ConversationStore>()

// The app may end there.
onAppHide(() => {
  for (const store of stores.values()) store.saveNow()
})

export function openConversationStore(id: number): ConversationStore {
  for (const store of stores.values()) if (!store.isLive()) stores.delete(store.id)
  const store = stores.get(id) ?? createStore(id)
  stores.set(id, store)
  return store
}

function createStore(id: number) {
  const clearings = chatClearings.value
  /** False once the account has changed or all chats were cleared. */
  const isLive = () => chatClearings.value === clearings
  const cache = shallowReactive({ ...loadCsMessageCache(id) })
  const state = shallowReactive({ isClosed: false })
  /** All that this run of the app is sending, by the id of the pending message. */
  const uploads = shallowReactive(new Map<string | number, UploadProgress>())
  const draft = openChatDraft(id, isLive)
  let saving: ReturnType<typeof setTimeout> | undefined
  let isSavedSoon = false
  let lastInLine: Promise<unknown> = Promise.resolve()

  function saveNow(): void {
    if (saving === undefined) return
    clearTimeout(saving)
    saving = undefined
    isSavedSoon = false
    if (isLive()) saveCsMessageCache(id, { ...cache })
  }

  function saveIn(ms: number): void {
    clearTimeout(saving)
    saving = setTimeout(saveNow, ms)
  }

  function saveSoon(): void {
    if (!isSavedSoon) saveIn(SAVE_DELAY_MS)
    isSavedSoon = true
  }

  /** Gives the messages that are new. */
  function applyMessages(arrived: readonly unknown[]): ChatMessageView[] {
    if (arrived.length) saveSoon()
    return merge(arrived)
  }

  /** All messages pass through here, whether fetched, pushed or sent. The same one may come several times. */
  function merge(arrived: readonly unknown[]): ChatMessageView[] {
    if (!arrived.length) return []
    const byKey = new Map(cache.messages.map(message => [messageKeyOf(message), message]))
    const keyOfId = new Map(cache.messages.map(message => [message.id, messageKeyOf(message)]))
    const added: ChatMessageView[] = []
    for (const raw of arrived) {
      const read = formatOneMessage(raw)
      const keyOfTwin = keyOfId.get(read.id)
      // Not every server repeats the sender's own name for a message.
      const key = (!read.clientMsgId && keyOfTwin) || messageKeyOf(read)
      if (keyOfTwin && keyOfTwin !== key) byKey.delete(keyOfTwin)
      keyOfId.set(read.id, key)
      const known = byKey.get(key)
      const message = formatOneMessage(raw, known)
      if (!message.id || (known && !isPending(known) && isPending(message))) continue
      if (known?.id !== message.id) added.push(message)
      byKey.set(key, message)
    }
    invalidateStaleMediaForRecord(added)
    if (added.some(message => !isPending(message))) keepBehindSent(byKey)
    cache.messages = inDisplayOrder(byKey.values())
    return added
  }

  /** What was set off after a message that the server has now stays behind it. */
  function keepBehindSent(byKey: Map<string, ChatMessageView>): void {
    const wasPending = new Set(cache.messages.filter(isPending).map(messageKeyOf))
    let after = 0
    for (const [key, message] of byKey) {
      if (!isPending(message)) after = wasPending.has(key) ? Math.max(after, placeOf(message)) : after
      else if (placeOf(message) < after) byKey.set(key, { ...message, after })
    }
  }

  function applyConversationState(conversation: CsConversation | undefined): void {
    if (!conversation) return
    state.isClosed = conversation.status === 'closed' && !(Date.parse(conversation.blockedUntil ?? '') > Date.now())
    for (const mark of ['agentLastReadMsgId', 'userLastReadMsgId'] as const) noteRead(mark, conversation[mark])
  }

  function noteRead(mark: 'agentLastReadMsgId' | 'userLastReadMsgId', messageId: number): void {
    if (!(messageId > cache[mark])) return
    cache[mark] = messageId
    saveSoon()
  }

  /** A page has every message between its own ones and the id of the query, so that this span of ids is known from now on. */
  function applyPage({ messages, hasMore, conversation }: CsMessagePage, { afterId, beforeId, date }: CsPageQuery) {
    applyConversationState(conversation)
    if (!messages.length && !beforeId) return []
    const ids = messages.map(message => message.id)
    // Not every server tells what lies before a day.
    const from = afterId ? afterId + 1 : hasMore || date ? Math.min(...ids) : 0
    const to = Math.min(beforeId ? beforeId - 1 : Math.max(...ids), cache.receivedUpTo)
    cache.spans = addSpan(cache.spans, { from, to })
    return merge(messages)
  }

  /** Fetches all that is new. Gives the last page, and the messages that were not known. */
  async function catchUp(asAgent: boolean): Promise<{ page: CsMessagePage; added: ChatMessageView[] }> {
    const added: ChatMessageView[] = []
    for (;;) {
      const query = { afterId: cache.receivedUpTo }
      const page = await fetchCsMessages(id, { asAgent, ...query })
      cache.receivedUpTo = Math.max(cache.receivedUpTo, ...page.messages.map(message => message.id))
      added.push(...applyPage(page, query))
      if (!query.afterId && page.messages.length) placePending()
      if (page.messages.length) saveSoon()
      if (!page.hasNewer || !isLive()) return { page, added }
    }
  }

  /** What was set off before any message was known belongs behind those that were there. */
  function placePending(): void {
    const after = cache.receivedUpTo
    if (!cache.messages.some(message => isPending(message) && !message.after)) return
    cache.messages = inDisplayOrder(
      cache.messages.map(message => (isPending(message) && !message.after ? { ...message, after } : message)),
    )
  }

  /** A page of the past. */
  async function fetchHistory(query: CsPageQuery, asAgent: boolean): Promise<CsMessagePage> {
    if (!cache.receivedUpTo) await catchUp(asAgent)
    const page = await fetchCsMessages(id, { asAgent, ...query })
    applyPage(page, query)
    if (!isSavedSoon) saveIn(HISTORY_SAVE_DELAY_MS)
    return page
  }

  /** Nothing happens when the message is gone. `clientMsgId` finds it before and after the server has taken it. */
  function patchSentMessage(clientMsgId: string, changes: Partial<ChatMessageView>): void {
    cache.messages = cache.messages.map(each => (each.clientMsgId === clientMsgId ? { ...each, ...changes } : each))
    saveSoon()
  }

  function dropPending(pendingId: string): void {
    cache.messages = cache.messages.filter(message => message.id !== pendingId)
    saveSoon()
  }

  /** Runs when all that was put in line before has ended, so that messages reach the server in the order of sending. */
  function inLine<T>(send: () => Promise<T>): Promise<T> {
    const sending = lastInLine.then(send)
    lastInLine = sending.catch(() => {})
    return sending
  }

  return {
    id,
    isLive,
    cache: cache as Readonly<typeof cache>,
    state,
    uploads,
    draft,
    applyMessages,
    applyConversationState,
    noteRead,
    catchUp,
    fetchHistory,
    patchSentMessage,
    dropPending,
    inLine,
    saveNow,
  }
}
