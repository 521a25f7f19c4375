/** Pictures, voices and videos. Each stands in the list at once, and the server's message then takes its place. */
import { errorCodeOf } from '@/api/api-error'
import { toRecord, toText, type LooseRecord } from '@/base/fields'
import { mediaRefKey } from '@/base/media-ref'
import { translateMessage } from '@/locale/lookup'
import { removeTempFile } from '@/media/cache/local-files'
import { sendReusedChatMedia, uploadChatImage, uploadChatMediaFile, uploadChatVideo } from '@/media/upload/chat-uploads'
import { CHUNKED_VIDEO_MIN_BYTES, computeFileFingerprint, uploadVideoInChunks } from '@/media/upload/chunked-video'
import { CHAT_IMAGE_MAX_BYTES, checkImageFileSize, compressImageToLimit } from '@/media/upload/image-size'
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

/** For pictures and voices, of which nothing stays when they fail. Rejects with the failure. */
async function finishOrDrop(
  outgoing: Outgoing,
  upload: Upload,
  file: Promise<string>,
  send: (path: string) => Promise<LooseRecord>,
) {
  const { store } = outgoing
  try {
    const path = await file
    if (store.isLive()) applySendResponse(outgoing, await send(path))
  } catch (error) {
    if (!hasArrived(outgoing, upload.id)) throw error
  } finally {
    store.uploads.delete(upload.id)
    if (!hasArrived(outgoing, upload.id)) {
      store.dropPending(upload.id)
      file.then(removeTempFile, () => {})
    }
  }
}

/** Never rejects. */
export async function uploadAndSend(outgoing: Outgoing, path: string): Promise<void> {
  const { store, asAgent } = outgoing
  try {
    await checkImageFileSize(path, CHAT_IMAGE_MAX_BYTES)
    const upload = beginUpload(outgoing, { type: 'image', localPreview: path })
    const file = compressImageToLimit(path).then(smaller => upload.keep(smaller, 'image'))
    await finishOrDrop(outgoing, upload, file, kept => uploadChatImage(store.id, kept, asAgent, upload.options))
  } catch (error) {
    tellFailure(error)
  }
}

/** Rejects with the failure, which the recorder's overlay tells. */
export function csVoiceUploadAndSend(outgoing: Outgoing, path: string, durationSec: number): Promise<void> {
  const { store, asAgent } = outgoing
  const content = String(Math.max(1, Math.round(durationSec)))
  const upload = beginUpload(outgoing, { type: 'audio', content, localPreview: path })
  return finishOrDrop(outgoing, upload, upload.keep(path, 'audio'), kept =>
    uploadChatMediaFile(store.id, kept, asAgent, 'audio', { durationSec: content, audioFormat: 'wav' }, upload.options),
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

/** Never rejects. A video that fails stays in the list; `retriedId` sends it again under the same name. */
export async function uploadAndSendVideo(
  outgoing: Outgoing,
  path: string,
  thumb: string,
  retriedId?: string,
): Promise<void> {
  const { store } = outgoing
  if ((await fileSize(path)) > CS_VIDEO_MAX_BYTES) return showToast(translateMessage('chat.videoSizeLimit'))
  if (!store.isLive() || (retriedId && store.uploads.has(retriedId))) return
  const upload = beginUpload(outgoing, { type: 'video', localVideoPath: path, localPreview: thumb }, retriedId)
  const copies = Promise.all([upload.keep(path, 'video'), upload.keep(thumb, 'thumb')])
  let isRefused = false
  try {
    isRefused = !applySendResponse(outgoing, await transferVideo(outgoing, upload, path))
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
