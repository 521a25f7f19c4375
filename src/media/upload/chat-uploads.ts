/** Pictures, voices and videos for a conversation. Each gives the chat's answer to the sent message. */
import type { LooseRecord } from '@/base/fields'
import { getAppLocale, localText } from '@/locale/lookup'
import { readFileBase64 } from '@/phone/storage/files'
import { authApiRequest } from '@/session/auth-request'
import { isConnectionFailure, postFile, type OnProgress } from './upload-core'

type Id = number | string

interface ChatUpload {
  onProgress?: OnProgress
  /** The quoted message. */
  replyToId?: Id
  /** With it, a second try can't make a second message. */
  clientMsgId?: string
}

export async function uploadChatImage(convId: Id, path: string, asAgent = false, options: ChatUpload = {}) {
  if (!path) throw new Error(localText(['未选择图片', 'No picture chosen']))
  try {
    return await sendFile('image', 60_000, convId, path, asAgent, {}, options)
  } catch (error) {
    if (!isConnectionFailure(error)) throw error
    return uploadChatImageBase64(convId, path, asAgent, options)
  }
}

/** For networks that let no form through. */
async function uploadChatImageBase64(convId: Id, path: string, asAgent: boolean, options: ChatUpload) {
  const { onProgress, replyToId, clientMsgId } = options
  const imageBase64 = await readFileBase64(path).catch(() => '')
  if (!imageBase64)
    throw new Error(localText(['读取图片失败，请重新选择', 'The picture could not be read. Please choose it again']))
  const answer = await authApiRequest<LooseRecord>({
    path: `/cs/conversations/${convId}/messages/image-json`,
    method: 'POST',
    data: { imageBase64, asAgent: asAgent ? '1' : '0', locale: getAppLocale(), replyToId, clientMsgId },
  })
  onProgress?.(100)
  return answer
}

/** A voice comes with `durationSec` and `audioFormat`. */
export function uploadChatMediaFile(
  convId: Id,
  path: string,
  asAgent: boolean,
  kind: 'audio' | 'video',
  extraFields: Readonly<Record<string, string>> = {},
  options: ChatUpload = {},
) {
  return sendFile(kind, 300_000, convId, path, asAgent, extraFields, options)
}

/** In one piece. The server knows the video again by its fingerprint. */
export async function uploadChatVideo(
  convId: Id,
  path: string,
  asAgent = false,
  { contentHash, fileSize = 0, ...options }: ChatUpload & { contentHash?: string; fileSize?: number } = {},
) {
  if (!path) throw new Error(localText(['未选择视频', 'No video chosen']))
  const fingerprint = { ...(contentHash && { contentHash }), ...(fileSize > 0 && { fileSize: String(fileSize) }) }
  return uploadChatMediaFile(convId, path, asAgent, 'video', fingerprint, options)
}

function sendFile(
  kind: 'image' | 'audio' | 'video',
  timeout: number,
  convId: Id,
  filePath: string,
  asAgent: boolean,
  extraFields: Readonly<Record<string, string>>,
  { onProgress, replyToId, clientMsgId }: ChatUpload,
): Promise<LooseRecord> {
  const fields = {
    asAgent: asAgent ? '1' : '0',
    locale: getAppLocale(),
    ...extraFields,
    ...(replyToId && { replyToId: String(replyToId) }),
    ...(clientMsgId && { clientMsgId }),
  }
  return postFile(`/cs/conversations/${convId}/messages/${kind}`, { filePath, fields, timeout, onProgress })
}

interface SentMedia {
  type?: 'image' | 'audio' | 'video'
  mediaKey: string
  content?: string
  replyToId?: Id
  clientMsgId?: string
}

/** Sends again what the server has. The code "MEDIA_REUSE_STALE" says that it has it no more. */
export function sendReusedChatMedia(convId: Id, media: SentMedia, asAgent = false): Promise<LooseRecord> {
  const { type = 'video', mediaKey, content, replyToId, clientMsgId } = media
  return authApiRequest<LooseRecord>({
    path: `/cs/conversations/${convId}/messages/media-reuse`,
    method: 'POST',
    data: { type, mediaKey, asAgent, locale: getAppLocale(), content, replyToId: replyToId || undefined, clientMsgId },
  })
}

/** The picture of one agent, "agents/<uid>/avatar", or of all who have none, "defaults/avatar". */
export async function uploadCsAdminImage<Answer>(path: string, subPath: string) {
  if (!path) throw new Error(localText(['未选择图片', 'No picture chosen']))
  return (await postFile(`/admin/cs/${subPath}`, { filePath: path, timeout: 60_000 })) as Answer
}
