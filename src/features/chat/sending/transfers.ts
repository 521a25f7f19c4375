/**
 * How each kind of message gets to the server. A transfer takes all that it needs from the message in the list, so that
 * a later try, also after a restart, is like the first.
 */
import { ApiError, errorCodeOf } from '@/api/api-error'
import { toRecord, toText, type LooseRecord } from '@/base/fields'
import { mediaRefKey } from '@/base/media-ref'
import { getAppLocale, t } from '@/locale/lookup'
import { removeTempFile } from '@/media/cache/local-files'
import { sendReusedChatMedia, uploadChatImage, uploadChatMediaFile, uploadChatVideo } from '@/media/upload/chat-uploads'
import { CHUNKED_VIDEO_MIN_BYTES, computeFileFingerprint, uploadVideoInChunks } from '@/media/upload/chunked-video'
import { compressImageToLimit } from '@/media/upload/image-size'
import { FILE_GONE, tellingWhich } from '@/media/upload/upload-core'
import { sendTextOrCard, type FileFields, type SentCard } from '@/model/chat/calls'
import type { ChatMessageType, CsSendResult } from '@/model/chat/chat-answers'
import type { ChatMessageView } from '@/model/chat/chat-messages'
import { showToast } from '@/phone/layers/feedback'
import type { ConversationStore } from '@/records/chat/conversation-store'
import { findReusableMedia, forgetSentMedia, persistChatSentMedia, rememberSentMedia } from '@/records/chat/sent-media'
import { send } from '@/session/auth-request'

type Transfer = (store: ConversationStore, message: ChatMessageView) => Promise<CsSendResult | LooseRecord>

function optionsFor(store: ConversationStore, { clientMsgId, replyTo }: ChatMessageView) {
  const onProgress = (percent: number) =>
    void store.uploads.set(clientMsgId, {
      percent: Math.min(99, Math.round(percent)),
      isResumed: store.uploads.get(clientMsgId)?.isResumed ?? false,
    })
  return { clientMsgId, replyToId: replyTo?.id, onProgress }
}

const isByAgent = ({ senderRole }: ChatMessageView) => senderRole === 'agent'

function sendWords(
  { id }: ConversationStore,
  message: ChatMessageView,
  words: { content: string } | ({ type: 'card' } & SentCard),
) {
  const { clientMsgId, replyTo } = message
  const asAgent = isByAgent(message)
  return send(sendTextOrCard, { id, ...words, asAgent, clientMsgId, replyToId: replyTo?.id, locale: getAppLocale() })
}

/** The smaller copy takes the place of the picture that was chosen. */
async function sendPicture(store: ConversationStore, message: ChatMessageView) {
  const { clientMsgId, localPreview } = message
  const smaller = await compressImageToLimit(localPreview)
  const kept = await persistChatSentMedia(clientMsgId, smaller, 'image')
  if (kept !== localPreview) store.patchSentMessage(clientMsgId, { localPreview: kept })
  for (const path of new Set([localPreview, smaller])) if (path !== kept) void removeTempFile(path)
  return uploadChatImage(store.id, kept, isByAgent(message), optionsFor(store, message))
}

function sendVoice(store: ConversationStore, message: ChatMessageView) {
  const fields: FileFields = { durationSec: message.content as `${number}`, audioFormat: 'wav' }
  return tellingWhich('audio', () =>
    uploadChatMediaFile(
      store.id,
      message.localPreview,
      isByAgent(message),
      'audio',
      fields,
      optionsFor(store, message),
    ),
  )
}

/** What the server has already is only referred to; long videos go in pieces and go on where they broke off. */
async function sendVideo(store: ConversationStore, message: ChatMessageView): Promise<CsSendResult | LooseRecord> {
  const asAgent = isByAgent(message)
  const path = message.localVideoPath
  const options = optionsFor(store, message)
  const file = await computeFileFingerprint(path)
  if (!file)
    throw new ApiError(t('chat.fileIsGone'), {
      code: FILE_GONE,
    })
  const refer = (mediaKey: string) => sendReusedChatMedia(store.id, { ...options, type: 'video', mediaKey }, asAgent)

  const reusable = await findReusableMedia('video', file)
  try {
    if (reusable) return await refer(reusable)
  } catch (error) {
    const isGone = error instanceof ApiError && error.statusCode === 410
    if (!isGone && errorCodeOf(error) !== 'MEDIA_REUSE_STALE') throw error
    forgetSentMedia('video', file)
  }
  function onResume(percent: number): void {
    store.uploads.set(message.clientMsgId, { percent, isResumed: true })
    showToast(t('chat.videoUploadResume', { percent }), { duration: 2200 })
  }
  const video = { ...options, contentHash: file.hash }
  const answer =
    file.size < CHUNKED_VIDEO_MIN_BYTES
      ? await uploadChatVideo(store.id, path, asAgent, { ...video, fileSize: file.size })
      : await uploadVideoInChunks(store.id, path, asAgent, { ...video, onResume })
  if (answer.instant) return refer(toText(answer.mediaKey))
  if (store.isLive()) rememberSentMedia('video', file, mediaRefKey(toRecord(answer.message).imageUrl))
  return answer
}

export const transfers: Readonly<Record<ChatMessageType, Transfer>> = {
  text: (store, message) => sendWords(store, message, { content: message.content }),
  card: (store, message) => sendWords(store, message, { type: 'card', ...(JSON.parse(message.content) as SentCard) }),
  image: sendPicture,
  audio: sendVoice,
  video: sendVideo,
}
