/**
 * The one way of everything that a person sends. It stands in the list at once, and is stored with the conversation, so
 * that it outlasts the app. There it arrives once, or stays as failed until it is sent again or deleted.
 */
import { ApiError, errorCodeOf } from '@/api/api-error'
import type { LooseRecord } from '@/base/fields'
import { t } from '@/locale/lookup'
import { removeTempFile } from '@/media/cache/local-files'
import { FILE_GONE } from '@/media/upload/upload-core'
import type { CsBusy, CsSendResult } from '@/model/chat/chat-answers'
import { isFileMessageType, isPending, newClientMsgId, placeOf, type ChatMessageView } from '@/model/chat/chat-messages'
import { showToast } from '@/phone/layers/feedback'
import { openConversationStore, type ConversationStore } from '@/records/chat/conversation-store'
import { readUnsentChats } from '@/records/chat/local-chats'
import { persistChatSentMedia } from '@/records/chat/sent-media'
import { getCurrentUser, isLoggedIn } from '@/session/session-store'
import { wordsOf } from '@/ui/use-action'
import { transfers } from './transfers'

const MOST_TRIES = 3
/** Codes of refusals after which the same message may still get through. */
const NOT_FOR_GOOD = ['BROKEN_UPLOAD', 'STORAGE_FULL']

export function tellBusy({ message }: CsBusy, fallback = t('chat.agentBusy')): void {
  showToast(message || fallback)
}

function tellFailure(error: unknown, { type }: ChatMessageView): void {
  showToast(wordsOf(error) || t(isFileMessageType(type) ? 'chat.uploadFailed' : 'chat.sendFailed'))
}

/** True when the server has it. Never rejects. */
export async function setOff(
  store: ConversationStore,
  asAgent: boolean,
  fields: Partial<ChatMessageView>,
): Promise<boolean> {
  const id = newClientMsgId()
  const { uid, nickName, avatarUrl } = getCurrentUser() ?? {}
  const sent = store.cache.messages.filter(message => !isPending(message))
  const earlier = sent.findLast(message => message.senderUid === Number(uid))
  const face = asAgent
    ? { senderNick: earlier?.senderNick, senderAvatar: earlier?.senderAvatar }
    : { senderNick: nickName, senderAvatar: avatarUrl }
  const after = sent.length ? placeOf(sent.at(-1)!) : 0
  const senderRole = asAgent ? 'agent' : 'user'
  store.applyMessages([
    { ...fields, ...face, id, after, clientMsgId: id, senderUid: uid, senderRole, createdAt: new Date().toISOString() },
  ])
  return deliver(store, id)
}

const find = (store: ConversationStore, id: string) => store.cache.messages.find(message => message.clientMsgId === id)

/** Sends what stands in the list: for the first time, again, or on after a restart. True when the server has it. */
export async function deliver(store: ConversationStore, id: string, { isQuiet = false } = {}): Promise<boolean> {
  const message = find(store, id)
  if (!message || !isPending(message) || store.uploads.has(id)) return false
  store.uploads.set(id, { percent: 0, isResumed: false })
  store.patchSentMessage(id, { uploadFailed: false })
  const keeping = keepFiles(store, message)
  async function transfer(): Promise<boolean> {
    await keeping
    const current = find(store, id)
    if (!store.isLive() || !current) return false
    try {
      if (isPending(current))
        await applySendResponse(
          store,
          current,
          // Read anew for each try: the one before may have replaced its picture by a smaller one.
          await throughBadLine(() => transfers[current.type](store, find(store, id) ?? current)),
        )
    } catch (error) {
      // Without a network it stays on its way, until its chat is opened.
      if (!isQuiet || (error instanceof ApiError && error.statusCode)) failed(store, id, error)
    }
    return hasArrived(store, id)
  }
  try {
    // Messages reach the server in the order of sending; only a video, which may take long, holds up nobody.
    if (message.type !== 'video') return await store.inLine(transfer)
    await store.inLine(() => keeping)
    return await transfer()
  } finally {
    store.uploads.delete(id)
  }
}

/** A request that gets no answer is repeated in its place, so that what was sent after it comes after it. */
async function throughBadLine<Answer>(send: () => Promise<Answer>): Promise<Answer> {
  for (let tries = 1; ; tries++) {
    try {
      return await send()
    } catch (error) {
      const isLost = error instanceof ApiError && !error.statusCode && !error.code
      if (!isLost || tries === MOST_TRIES) throw error
    }
  }
}

/** What was on its way when the app ended. */
export function resumeInterrupted(store: ConversationStore, options = {}): void {
  for (const { id, uploadFailed } of store.cache.messages)
    if (typeof id === 'string' && !uploadFailed) void deliver(store, id, options)
}

/** At the start of the app, for chats that nobody may open for long. */
export function resumeUnsentChats(): void {
  if (!isLoggedIn()) return
  for (const id of readUnsentChats()) resumeInterrupted(openConversationStore(id), { isQuiet: true })
}

/** Temporary files don't last. */
async function keepFiles(store: ConversationStore, message: ChatMessageView): Promise<void> {
  const { clientMsgId, type, localPreview, localVideoPath } = message
  if (!isFileMessageType(type)) return
  const [preview, video] = await Promise.all([
    persistChatSentMedia(clientMsgId, localPreview, type === 'video' ? 'thumb' : type),
    persistChatSentMedia(clientMsgId, localVideoPath, 'video'),
  ])
  store.patchSentMessage(clientMsgId, { localPreview: preview, localVideoPath: video })
  // Otherwise they go at a later start, and a page may be open for weeks.
  for (const path of [localPreview, localVideoPath])
    if (path && path !== preview && path !== video) void removeTempFile(path)
  if (!store.isLive()) removeFiles({ localPreview: preview, localVideoPath: video })
}

function removeFiles({ localPreview, localVideoPath }: Pick<ChatMessageView, 'localPreview' | 'localVideoPath'>): void {
  for (const path of [localPreview, localVideoPath]) if (path) void removeTempFile(path)
}

/** Throws for an answer that says neither yes nor no. */
async function applySendResponse(
  store: ConversationStore,
  sent: ChatMessageView,
  response: CsSendResult | LooseRecord,
): Promise<void> {
  const { clientMsgId, senderUid, senderRole } = sent
  const answer = response as CsSendResult
  if (answer.busy) {
    store.patchSentMessage(clientMsgId, { uploadFailed: true })
    return tellBusy(answer)
  }
  if (answer.message?.id) {
    // A server that doesn't know the phone's own name for the message leaves it out.
    store.applyMessages([{ ...answer.message, clientMsgId, senderUid }, answer.welcome].filter(Boolean))
  } else {
    // An older server only names the picture that it has stored.
    if (!(response as LooseRecord).imageUrl) throw new Error('')
    await store.catchUp(senderRole === 'agent').catch(() => {})
    const left = find(store, clientMsgId)
    if (left && isPending(left)) dropUnsent(store, left)
  }
  store.state.isClosed = false
}

/** The socket or a poll may have brought the message, although the answer to its request was lost. */
const hasArrived = (store: ConversationStore, id: string) => typeof find(store, id)?.id === 'number'

function failed(store: ConversationStore, id: string, error: unknown): void {
  const message = find(store, id)
  if (!message || !isPending(message)) return
  tellFailure(error, message)
  if (!isRefusedForGood(error)) return store.patchSentMessage(id, { uploadFailed: true })
  dropUnsent(store, message)
  if (message.type === 'text') store.draft.value = [message.content, store.draft.value].filter(Boolean).join('\n')
}

function isRefusedForGood(error: unknown): boolean {
  const code = errorCodeOf(error)
  if (code === FILE_GONE || code === 'FILE_TOO_LARGE') return true
  return error instanceof ApiError && [400, 413].includes(error.statusCode ?? 0) && !NOT_FOR_GOOD.includes(code)
}

export function dropUnsent(store: ConversationStore, message: ChatMessageView): void {
  store.dropPending(message.clientMsgId)
  removeFiles(message)
}
