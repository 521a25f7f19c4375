/*
 * Brings pictures, voice messages and videos into a conversation by three ways that all end in
 * `sendMessage`. A file can arrive whole, be sent again from what is already stored, or, for
 * videos, come in pieces. The last way needs its calls in order: begin answers with an upload id
 * and the bytes already received, pieces are appended to that upload, and completing it makes the
 * message. Fingerprints tie the ways together, as a video that the caller has sent before is
 * answered with its stored key instead of a new upload.
 */
import type { FastifyReply, FastifyRequest } from 'fastify'
import {
  beginVideoUpload,
  completeVideoUpload,
  findSentFile,
  sendFile,
  sendFileAgain,
  sendPictureAsText,
  sendVideoPiece,
} from '@/model/chat/calls'
import {
  FILE_MESSAGE_TYPES,
  type CsSendResult,
  type FileMessageType,
  type VideoUploadAnswer,
} from '@/model/chat/chat-answers'
import { callerOf, requireUser } from '../core/access'
import { on } from '../core/calls'
import { oneOf, optional, readInput, text, wholeNumber } from '../core/input'
import { ApiProblem, localeOf } from '../core/problem'
import type { Routes } from '../core/services'
import { MEGABYTE } from '../core/storage-bounds'
import { cleanFile, extensionOfFile } from '../media/file-kinds'
import { CHUNK_BYTES, fingerprintOfFile, uploadLost, VideoUploads } from '../media/video-uploads'
import { requireWithinLimit } from '../system-settings/usage'
import { findReadableFile, writerOf, type ConversationRequest } from './conversations'
import { messageViewer } from './message-views'
import { Messages } from './records'
import { refusalOf, senderInput, sendMessage } from './sending'

/**
 * Bounds for a file sent whole. The one for video is also checked against the announced size when
 * an upload in pieces begins.
 */
const LIMITS: Readonly<Record<FileMessageType, number>> = {
  image: 10 * MEGABYTE,
  audio: 10 * MEGABYTE,
  video: 50 * MEGABYTE,
}

const routes: Routes = (app, services) => {
  const { db, media } = services
  const messages = db.collection(Messages)
  const uploads = new VideoUploads(db, media)

  // --- in one piece --------------------------------------------------------------------------------------------------

  async function receiveAndSend(type: FileMessageType, request: ConversationRequest, reply: FastifyReply) {
    // The form has to be received first, since its fields arrive together with the file.
    const { path, fields } = await media.receive(request, reply, { maxBytes: LIMITS[type] })
    const { durationSec, ...sending } = readInput(fields, {
      ...senderInput,
      durationSec: optional(wholeNumber({ max: 3600 })),
    })
    // As its phone knows it.
    const contentHash = type === 'video' ? await fingerprintOfFile(path) : ''
    // The kind and the extension found by `cleanFile` become part of the new key. The fingerprint
    // above is taken before this step.
    const mediaKey = media.newKey('chat', `${type}${await cleanFile(path, type, callerOf(request))}`)
    // A voice message carries its length in seconds as its text: 12 seconds give "12", and a
    // missing length gives "1".
    const content = type === 'audio' ? String(durationSec ?? 1) : ''
    // Handed to `sendMessage` instead of being run here, so the received file is not moved to its
    // key before sending has got that far.
    const keep = (uid: number) => media.take(mediaKey, path, uid)
    return sendMessage(services, request, sending, { type, mediaKey, content, contentHash }, keep)
  }

  for (const type of FILE_MESSAGE_TYPES) on(app, sendFile[type], (...call) => receiveAndSend(type, ...call))

  /** For networks that let no form through. */
  const asText = { bodyLimit: LIMITS.image * 1.4, onRequest: media.admitText }
  // The body may have 14 megabytes where the picture itself may have 10, because a file grows when
  // written as text. `receive` still applies the picture's own limit.
  on(app, sendPictureAsText, asText, (...call) => receiveAndSend('image', ...call))

  // --- what the server has already -----------------------------------------------------------------------------------

  function findSent(request: FastifyRequest, contentHash: string): string | undefined {
    // Without the check for an empty fingerprint, any picture or voice message of the caller would
    // match, as those are stored with an empty one. The search covers the caller's own messages
    // alone.
    return contentHash ? messages.first({ contentHash, senderUid: requireUser(request).id })?.mediaKey : undefined
  }

  on(app, findSentFile, async request => {
    const { contentHash } = readInput(request.body, { contentHash: text({ max: 100 }) })
    const mediaKey = findSent(request, contentHash)
    return { exists: mediaKey !== undefined, mediaKey }
  })

  on(app, sendFileAgain, async request => {
    const { type, mediaKey, ...sending } = readInput(request.body, {
      ...senderInput,
      type: oneOf(FILE_MESSAGE_TYPES),
      mediaKey: text({ min: 1 }),
    })
    const { user } = writerOf(db, request, sending.asAgent)
    // Knowing a key is not enough: the file must be in a message that this user can read, and of
    // the same type.
    const seen = findReadableFile(db, user, { mediaKey, type })
    if (!seen) {
      throw new ApiProblem(410, 'MEDIA_REUSE_STALE', [
        '文件已失效，请重新上传',
        'This file is gone. Please upload it again',
      ])
    }
    // Text, fingerprint and thumbnail are copied from the earlier message and not taken from the
    // request. Nothing is passed for keeping, since the file is already stored.
    const { content, contentHash, videoThumb } = seen
    return sendMessage(services, request, sending, { type, mediaKey, content, contentHash, videoThumb })
  })

  // --- piece by piece ------------------------------------------------------------------------------------------------

  on(app, beginVideoUpload, async (request): Promise<VideoUploadAnswer> => {
    const { asAgent, uploadId, ...video } = readInput(request.body, {
      asAgent: senderInput.asAgent,
      replyToId: senderInput.replyToId,
      fileSize: wholeNumber({ min: 1 }),
      contentHash: text({ max: 100 }),
      uploadId: optional(wholeNumber()),
    })
    const sender = writerOf(db, request, asAgent)
    const {
      user,
      conversation: { id: conversationId },
    } = sender
    // A refusal is returned as a normal answer, not thrown. Together with the limits below it
    // comes before `begin`, so a turned-down video leaves no upload record.
    const refusal = refusalOf(db, request, sender)
    if (refusal) return refusal
    requireWithinLimit(db, request, 'video')
    if (video.fileSize > LIMITS.video) {
      throw new ApiProblem(413, 'FILE_TOO_LARGE', ['视频不能超过 50MB', 'Video must be 50MB or smaller'])
    }
    const begun = uploadId === null ? undefined : uploads.find(uploadId, user.id)
    // An upload is resumed only for the same conversation, fingerprint and size. With any
    // difference, or an unknown id, the request is handled as a new one.
    const isSame =
      begun?.conversationId === conversationId &&
      begun.contentHash === video.contentHash &&
      begun.fileSize === video.fileSize
    // Skipped when resuming. Otherwise a video sent before needs no bytes at all: the answer
    // carries its key, which can be passed to `sendFileAgain`.
    const mediaKey = isSame ? undefined : findSent(request, video.contentHash)
    if (mediaKey) return { instant: true, mediaKey }
    const upload = isSame ? begun : uploads.begin({ ...video, conversationId, uid: user.id })
    return { uploadId: String(upload.id), chunkSize: CHUNK_BYTES, uploadedBytes: uploads.receivedBytes(upload) }
  })

  on(app, sendVideoPiece, async (request, reply) => {
    const { path, fields } = await media.receive(request, reply, { maxBytes: CHUNK_BYTES })
    const { uploadId, chunkOffset } = readInput(fields, { uploadId: wholeNumber(), chunkOffset: wholeNumber() })
    const upload = uploads.find(uploadId, requireUser(request).id)
    if (!upload) throw uploadLost()
    // The type is looked at in the first piece, where the file begins. The extension it returns is
    // not used here; the call matters because it can throw before anything is appended.
    if (chunkOffset === 0) await extensionOfFile(path, 'video')
    return { receivedBytes: uploads.append(upload, chunkOffset, path) }
  })

  on(app, completeVideoUpload, async (request): Promise<CsSendResult> => {
    const { asAgent, clientMsgId } = senderInput
    // `replyToId` is not asked for again; it was stored when the upload began and is read from
    // there.
    const { uploadId, ...sending } = readInput(request.body, { asAgent, clientMsgId, uploadId: wholeNumber() })
    const { user, conversation } = writerOf(db, request, sending.asAgent)
    const upload = uploads.find(uploadId, user.id)
    // One comparison covers both an upload that isn't found and one that belongs to another
    // conversation.
    if (upload?.conversationId !== conversation.id) throw uploadLost()
    // Completing twice, for instance after a lost answer, returns the message already made instead
    // of sending a second one.
    const sent = upload.messageId === null ? undefined : messages.get(upload.messageId)
    if (sent) return { busy: false, message: messageViewer(db, conversation, localeOf(request))(sent) }
    const { path, extension } = await uploads.complete(upload, callerOf(request))
    const mediaKey = media.newKey('chat', `video${extension}`)
    const { contentHash, replyToId } = upload
    const keep = (uid: number) => media.take(mediaKey, path, uid)
    const answer = sendMessage(
      services,
      request,
      { ...sending, replyToId },
      { type: 'video', mediaKey, contentHash },
      keep,
    )
    // Remembered only once a message exists. After a busy answer the upload has no message id, so
    // a repeated call doesn't take the shortcut above.
    if (!answer.busy) uploads.remember(upload, answer.message.id)
    return answer
  })
}

export default routes
