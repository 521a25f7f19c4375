/** Long videos of a chat go to the server piece by piece. An upload that breaks off goes on where it stopped. */
import { ApiError } from '@/api/api-error'
import { requestOf } from '@/api/calls'
import { toNumber, toRecord, toText, type LooseRecord } from '@/base/fields'
import { fingerprintOf } from '@/base/file-fingerprint'
import { sleepMs } from '@/base/timers'
import { getAppLocale, localText } from '@/locale/lookup'
import { beginVideoUpload, completeVideoUpload, sendVideoPiece } from '@/model/chat/calls'
import { getNetworkType } from '@/phone/network/network'
import { readFile } from '@/phone/storage/files'
import { send } from '@/session/auth-request'
import { getUserOwnerKey } from '@/session/session-store'
import {
  clearChunkUploadSession,
  findChunkUploadSession,
  saveChunkUploadSession,
  type ChunkSession,
} from './chunk-sessions'
import { postFile, risingProgress, type OnProgress } from './upload-core'

/** Shorter ones go in one piece: `uploadChatVideo`. */
export const CHUNKED_VIDEO_MIN_BYTES = 10_485_760

const CHUNK_BYTES = 524_288
const TRIES = 5

export interface UploadFingerprint {
  size: number
  hash: string
}

/** Null for a file that is gone or empty. */
export async function computeFileFingerprint(path: string): Promise<UploadFingerprint | null> {
  const file = await readFile(path).catch(() => null)
  if (!file?.size) return null
  return { size: file.size, hash: await fingerprintOf(file.size, (from, to) => file.slice(from, to).arrayBuffer()) }
}

interface ChunkedVideo {
  /** As `computeFileFingerprint` gives it. */
  contentHash: string
  /** The quoted message. */
  replyToId?: number
  clientMsgId?: string
  onProgress?: OnProgress
  /** The percent from which an earlier upload goes on. */
  onResume?: (percent: number) => void
}

/**
 * Gives the chat's answer to the sent message, or `{ instant: true, mediaKey }` when the server has this video already:
 * then `sendReusedChatMedia` sends it.
 */
export async function uploadVideoInChunks(
  convId: number,
  filePath: string,
  asAgent: boolean,
  { contentHash, replyToId, clientMsgId, onProgress, onResume }: ChunkedVideo,
): Promise<LooseRecord> {
  const video = await readFile(filePath).catch(() => {
    throw new Error(localText(['读取视频分片失败', 'The video could not be read']))
  })
  const fileSize = video.size
  const sender = getUserOwnerKey()
  const form = { id: convId, asAgent: asAgent ? '1' : '0', locale: getAppLocale() } as const
  const report = risingProgress(onProgress)
  const percent = () => Math.min(99, Math.round((session.uploadedBytes / fileSize) * 100))
  const { uploadId = '' } = findChunkUploadSession(convId, contentHash, fileSize) ?? {}
  let session: ChunkSession = { convId, contentHash, fileSize, uploadId, uploadedBytes: 0 }
  let chunkSize = CHUNK_BYTES
  /** The key of the video on the server, once that has received all of it in another way. */
  let mediaKey = ''

  /** An upload takes long enough for another person to sign in. */
  function requireSender(): void {
    if (getUserOwnerKey() === sender) return
    throw new Error(localText(['账号已切换，视频未发送', 'The account has changed. The video was not sent']))
  }

  function keep(change: Partial<ChunkSession>): void {
    session = { ...session, ...change }
    saveChunkUploadSession(session)
    report(percent())
  }

  /** Begins or goes on. Only the server knows how much has reached it. */
  async function begin(): Promise<void> {
    const file = { fileSize, contentHash, ext: '.mp4', replyToId: replyToId ? (`${replyToId}` as const) : undefined }
    const answer = toRecord(await send(beginVideoUpload, { ...file, ...form, uploadId: session.uploadId || undefined }))
    if (answer.busy) throw new ApiError(toText(answer.message), { code: 'AGENT_BUSY' })
    mediaKey = answer.instant ? toText(answer.mediaKey) : ''
    if (mediaKey) return
    if (!toText(answer.uploadId)) throw new Error(localText(['分片上传初始化失败', 'The upload could not be started']))
    chunkSize = toNumber(answer.chunkSize) || CHUNK_BYTES
    keep({ uploadId: toText(answer.uploadId), uploadedBytes: toNumber(answer.uploadedBytes) ?? 0 })
  }

  async function sendChunk(): Promise<void> {
    const { uploadId, uploadedBytes: from } = session
    const piece = video.slice(from, from + chunkSize)
    const { path, data } = requestOf(sendVideoPiece, { uploadId, chunkOffset: `${from}`, ...form })
    const { receivedBytes } = await postFile(path, { filePath, piece, fields: data as Record<string, string> })
    keep({ uploadedBytes: toNumber(receivedBytes) ?? from + piece.size })
  }

  async function sendChunkInSpiteOfFailures(): Promise<void> {
    if (getNetworkType() === 'none') throw offline()
    for (let tries = 1; ; tries++) {
      try {
        requireSender()
        if (tries > 1) await begin()
        if (!mediaKey && session.uploadedBytes < fileSize) await sendChunk()
        return
      } catch (error) {
        if (!isRetryableChunkError(error)) throw error
        if (tries === TRIES) throw getNetworkType() === 'none' ? offline() : error
        await sleepMs(Math.min(4000, 600 * tries))
      }
    }
  }

  await begin()
  if (session.uploadedBytes > 0) onResume?.(percent())
  while (!mediaKey && session.uploadedBytes < fileSize) await sendChunkInSpiteOfFailures()
  if (mediaKey) {
    clearChunkUploadSession(convId, contentHash, fileSize)
    return { instant: true, mediaKey }
  }
  requireSender()
  const answer = await send(completeVideoUpload, { uploadId: session.uploadId, clientMsgId, ...form })
  clearChunkUploadSession(convId, contentHash, fileSize)
  report(100)
  return toRecord(answer)
}

function offline(): Error {
  const words = localText(['网络已断开，请检查网络后重试', 'You are offline. Check your network and try again'])
  return new ApiError(words, { code: 'NETWORK_OFFLINE' })
}

/** No answer, a server in trouble, or an upload that is not where the phone thought it was. */
function isRetryableChunkError(error: unknown): boolean {
  if (!(error instanceof ApiError)) return false
  const { code = '', statusCode = 0 } = error
  if (code === 'AGENT_BUSY') return false
  return ['CHUNK_ORDER', 'UPLOAD_SESSION'].includes(code) || !statusCode || statusCode >= 500
}
