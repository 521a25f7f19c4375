/** Pictures, voices and videos for a conversation. Each gives the chat's answer to the sent message. */
import { requestOf } from '@/api/calls'
import type { ApiRequest } from '@/api/request'
import type { LooseRecord } from '@/base/fields'
import { getAppLocale, localText } from '@/locale/lookup'
import { sendFile, sendFileAgain, sendPictureAsText, type FileFields } from '@/model/chat/calls'
import type { CsSendResult, FileMessageType } from '@/model/chat/chat-answers'
import { readFileBase64 } from '@/phone/storage/files'
import { send } from '@/session/auth-request'
import { isConnectionFailure, postFile, type OnProgress } from './upload-core'

interface ChatUpload {
  onProgress?: OnProgress
  /** The quoted message. */
  replyToId?: number
  /** With it, a second try can't make a second message. */
  clientMsgId?: string
}

export async function uploadChatImage(convId: number, path: string, asAgent = false, options: ChatUpload = {}) {
  if (!path) throw new Error(localText(['未选择图片', 'No picture chosen']))
  try {
    return await sendForm('image', 60_000, convId, path, asAgent, {}, options)
  } catch (error) {
    if (!isConnectionFailure(error)) throw error
    return uploadChatImageBase64(convId, path, asAgent, options)
  }
}

/** For networks that let no form through. */
async function uploadChatImageBase64(convId: number, path: string, asAgent: boolean, options: ChatUpload) {
  const { onProgress, replyToId, clientMsgId } = options
  const imageBase64 = await readFileBase64(path).catch(() => '')
  if (!imageBase64)
    throw new Error(localText(['读取图片失败，请重新选择', 'The picture could not be read. Please choose it again']))
  const answer = await send(sendPictureAsText, {
    id: convId,
    imageBase64,
    asAgent: asAgent ? '1' : '0',
    locale: getAppLocale(),
    replyToId,
    clientMsgId,
  })
  onProgress?.(100)
  return answer
}

/** A voice comes with `durationSec` and `audioFormat`. */
export function uploadChatMediaFile(
  convId: number,
  path: string,
  asAgent: boolean,
  kind: 'audio' | 'video',
  extraFields: FileFields = {},
  options: ChatUpload = {},
) {
  return sendForm(kind, 300_000, convId, path, asAgent, extraFields, options)
}

/** In one piece. The server knows the video again by its fingerprint. */
export async function uploadChatVideo(
  convId: number,
  path: string,
  asAgent = false,
  { contentHash, fileSize = 0, ...options }: ChatUpload & { contentHash?: string; fileSize?: number } = {},
) {
  if (!path) throw new Error(localText(['未选择视频', 'No video chosen']))
  const fingerprint: FileFields = {
    ...(contentHash && { contentHash }),
    ...(fileSize > 0 && { fileSize: `${fileSize}` }),
  }
  return uploadChatMediaFile(convId, path, asAgent, 'video', fingerprint, options)
}

function sendForm(
  kind: FileMessageType,
  timeout: number,
  convId: number,
  filePath: string,
  asAgent: boolean,
  extraFields: FileFields,
  { onProgress, replyToId, clientMsgId }: ChatUpload,
): Promise<LooseRecord> {
  const { path, data } = requestOf(sendFile[kind], {
    id: convId,
    asAgent: asAgent ? '1' : '0',
    locale: getAppLocale(),
    ...extraFields,
    ...(replyToId && { replyToId: `${replyToId}` }),
    ...(clientMsgId && { clientMsgId }),
  })
  return postFile(path, { filePath, fields: data as Record<string, string>, timeout, onProgress })
}

interface SentMedia {
  type?: FileMessageType
  mediaKey: string
  content?: string
  replyToId?: number
  clientMsgId?: string
}

/** Sends again what the server has. The code "MEDIA_REUSE_STALE" or a 410 says that it has it no more. */
export function sendReusedChatMedia(convId: number, media: SentMedia, asAgent = false): Promise<CsSendResult> {
  const { type = 'video', mediaKey, content, replyToId, clientMsgId } = media
  const message = { content, replyToId: replyToId || undefined, clientMsgId }
  return send(sendFileAgain, { id: convId, type, mediaKey, asAgent, locale: getAppLocale(), ...message })
}

/** The picture of one agent, or of all who have none. */
export async function uploadCsAdminImage<Answer>(filePath: string, { path }: ApiRequest<Answer>): Promise<Answer> {
  if (!filePath) throw new Error(localText(['未选择图片', 'No picture chosen']))
  return (await postFile(path, { filePath, timeout: 60_000 })) as Answer
}
