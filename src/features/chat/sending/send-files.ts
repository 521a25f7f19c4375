/** Pictures, voices and videos. Each stands in the list at once, and the server's message then takes its place. */
import { errorCodeOf } from '@/api/api-error'
import { toRecord, toText, type LooseRecord } from '@/base/fields'
import { mediaRefKey } from '@/base/media-ref'
import { translateMessage } from '@/locale/lookup'
import { removeTempFile } from '@/media/cache/local-files'
import { sendReusedChatMedia, uploadChatImage, uploadChatMediaFile, uploadChatVideo } from '@/media/upload/chat-uploads'
import { CHUNKED_VIDEO_MIN_BYTES, computeFileFingerprint, uploadVideoInChunks } from '@/media/upload/chunked-video'
import { CHAT_IMAGE_MAX_BYTES, checkImageFileSize, compressImageToLimit } from '@/media/upload/image-size'
import { tellingWhich } from '@/media/upload/upload-core'
import { isPending, newClientMsgId, type ChatMessageView } from '@/model/chat/chat-messages'
import { showToast } from '@/phone/layers/feedback'
import { fileSize } from '@/phone/storage/files'
import { findReusableMedia, forgetSentMedia, persistChatSentMedia, rememberSentMedia } from '@/records/chat/sent-media'
import { getCurrentUser } from '@/session/session-store'
import { wordsOf } from '@/ui/use-action'
import { applySendResponse, hasArrived, replyToIdOf, type Outgoing } from './outgoing'

const CS_VIDEO_MAX_BYTES = 52_428_800

type Upload = ReturnType<typeof beginUpload>

const tellFailure = (error: unknown) => showToast(wordsOf(error) || translateMessage('chat.uploadFailed'))

/** Puts the pending message into the list, with its ring. */
function beginUpload(outgoing: Outgoing, fields: Partial<ChatMessageView>, id = newClientMsgId()) {
  const { store, asAgent } = outgoing
  const senderRole = asAgent ? 'agent' : 'user'
  const { uid, nickName, avatarUrl } = getCurrentUser() ?? {}
  const earlier = store.cache.messages.findLast(message => message.senderUid === Number(uid) && !isPending(message))
  const face = asAgent
    ? { senderNick: earlier?.senderNick, senderAvatar: earlier?.senderAvatar }
    : { senderNick: nickName, senderAvatar: avatarUrl }
  store.applyMessages([
    { ...fields, ...face, id, clientMsgId: id, senderUid: uid, senderRole, createdAt: new Date().toISOString() },
  ])

  let isResumed = false
  const onProgress = (percent: number) =>
    void store.uploads.set(id, { percent: Math.min(99, Math.round(percent)), isResumed })
  onProgress(0)
  return {
    id,
    options: { clientMsgId: id, replyToId: replyToIdOf(outgoing), onProgress },
    onResume(percent: number) {
      isResumed = true
      onProgress(percent)
      showToast(translateMessage('chat.videoUploadResume', { percent }), { duration: 2200 })
    },
    /** From then on the message shows a copy that outlasts a restart. */
    async keep(path: string, slot: 'image' | 'audio' | 'video' | 'thumb'): Promise<string> {
      const kept = await persistChatSentMedia(id, path, slot)
      store.patchSentMessage(id, slot === 'video' ? { localVideoPath: kept } : { localPreview: kept })
      return kept
    },
  }
}

/**
 * What fails stays in the list, from where it can be sent again under the same name. Only what the desk refuses goes.
 * Never rejects.
 */
async function finishUpload(
  outgoing: Outgoing,
  upload: Upload,
  copies: Promise<readonly string[]>,
  send: (paths: readonly string[]) => Promise<LooseRecord>,
): Promise<void> {
  const { store } = outgoing
  let isRefused = false
  try {
    const paths = await copies
    // Another account may have signed in while the file was made smaller.
    isRefused = !store.isLive() || !applySendResponse(outgoing, await send(paths))
  } catch (error) {
    if (hasArrived(outgoing, upload.id)) return
    isRefused = errorCodeOf(error) === 'AGENT_BUSY'
    store.patchSentMessage(upload.id, { uploadFailed: true })
    tellFailure(error)
  } finally {
    store.uploads.delete(upload.id)
  }
  if (!isRefused) return
  store.dropPending(upload.id)
  for (const copy of await copies) void removeTempFile(copy)
}

/** `retriedId` sends a picture that has failed again. */
export async function uploadAndSend(outgoing: Outgoing, path: string, retriedId?: string): Promise<void> {
  const { store, asAgent } = outgoing
  try {
    await checkImageFileSize(path, CHAT_IMAGE_MAX_BYTES)
  } catch (error) {
    return tellFailure(error)
  }
  const upload = beginUpload(outgoing, { type: 'image', localPreview: path }, retriedId)
  const copies = compressImageToLimit(path).then(async smaller => [await upload.keep(smaller, 'image')])
  await finishUpload(outgoing, upload, copies, ([kept]) => uploadChatImage(store.id, kept!, asAgent, upload.options))
}

export async function csVoiceUploadAndSend(
  outgoing: Outgoing,
  path: string,
  durationSec: number,
  retriedId?: string,
): Promise<void> {
  const { store, asAgent } = outgoing
  const content = String(Math.max(1, Math.round(durationSec)))
  const upload = beginUpload(outgoing, { type: 'audio', content, localPreview: path }, retriedId)
  const fields = { durationSec: content, audioFormat: 'wav' }
  await finishUpload(outgoing, upload, Promise.all([upload.keep(path, 'audio')]), ([kept]) =>
    tellingWhich('audio', () => uploadChatMediaFile(store.id, kept!, asAgent, 'audio', fields, upload.options)),
  )
}

/** What the server has already is only referred to; long videos go in pieces and go on where they broke off. */
async function transferVideo({ store, asAgent }: Outgoing, upload: Upload, path: string): Promise<LooseRecord> {
  const { options, onResume } = upload
  const file = await computeFileFingerprint(path)
  if (!file) throw new Error('')
  const refer = (mediaKey: string) => sendReusedChatMedia(store.id, { ...options, type: 'video', mediaKey }, asAgent)

  const reusable = await findReusableMedia('video', file)
  try {
    if (reusable) return await refer(reusable)
  } catch (error) {
    if (errorCodeOf(error) !== 'MEDIA_REUSE_STALE') throw error
    forgetSentMedia('video', file)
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

export async function uploadAndSendVideo(
  outgoing: Outgoing,
  path: string,
  thumb: string,
  retriedId?: string,
): Promise<void> {
  const { store } = outgoing
  if ((await fileSize(path)) > CS_VIDEO_MAX_BYTES) return showToast(translateMessage('chat.videoSizeLimit'))
  if (!store.isLive()) return
  const upload = beginUpload(outgoing, { type: 'video', localVideoPath: path, localPreview: thumb }, retriedId)
  const copies = Promise.all([upload.keep(path, 'video'), upload.keep(thumb, 'thumb')])
  await finishUpload(outgoing, upload, copies, () => transferVideo(outgoing, upload, path))
}

/** One that failed, or that was under way when the app ended. */
export async function sendFileAgain(outgoing: Outgoing, message: ChatMessageView): Promise<void> {
  const { type, content, localPreview, localVideoPath } = message
  const id = String(message.id)
  if (outgoing.store.uploads.has(id)) return
  if (type === 'image') await uploadAndSend(outgoing, localPreview, id)
  else if (type === 'audio') await csVoiceUploadAndSend(outgoing, localPreview, Number(content), id)
  else await uploadAndSendVideo(outgoing, localVideoPath, localPreview, id)
}
