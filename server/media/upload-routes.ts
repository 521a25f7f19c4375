/** Files for records: the app uploads them first, and saves their address with the record. */
import { randomUUID } from 'node:crypto'
import type { FastifyReply, FastifyRequest } from 'fastify'
import {
  announceUpload,
  sendReviewFile,
  sendReviewVoice,
  sendSchoolPicture,
  sendSchoolVoice,
  sendServicePicture,
  sendSportAgentPicture,
  type MediaUploadKind,
} from '@/model/media/calls'
import { REVIEW_MAX_VIDEO_MEGABYTES } from '@/model/reviews/review-form'
import type { UserRole } from '@/model/account/roles'
import { recogniseSpeech } from '../chat/speech'
import { type Access, addressOf, openToAnyone, requireRole, requireUser, staffRoles } from '../core/access'
import { on } from '../core/calls'
import { oneOf, readInput, text } from '../core/input'
import { readJwt, signJwt } from '../core/jwt'
import { isFirstUse } from '../core/limits'
import { forbidden, localeOf, textFor, type Texts } from '../core/problem'
import { secretFor } from '../core/secrets'
import type { Routes } from '../core/services'
import { MEGABYTE } from '../core/storage-bounds'
import { isDevelopmentCall } from '../core/web/development'
import { cleanFile, extensionOfName, type FileKind } from './file-kinds'

const TICKET_MS = 10 * 60_000

interface Place {
  readonly folder: string
  readonly holds: FileKind
  readonly megabytes: number
  /** Everybody who is signed in, when it is left out. */
  readonly roles?: readonly UserRole[]
}

const editors: readonly UserRole[] = ['merchant', 'supervisor', 'admin']
const institutionImage: Place = { folder: 'institutions', holds: 'image', megabytes: 15, roles: editors }
const places = {
  'inst-list-cover': institutionImage,
  'inst-gallery': institutionImage,
  'inst-intro': institutionImage,
  'faculty-avatar': { ...institutionImage, folder: 'teachers' },
  'teaching-level': { ...institutionImage, folder: 'materials', roles: ['merchant', ...staffRoles] },
  'institution-audio': { folder: 'teachers', holds: 'audio', megabytes: 20, roles: editors },
  'faculty-video': { folder: 'teachers', holds: 'video', megabytes: 50, roles: editors },
  'hub-image': { folder: 'hub', holds: 'image', megabytes: 15, roles: staffRoles },
  'review-image': { folder: 'reviews', holds: 'image', megabytes: 15 },
  'review-video': { folder: 'reviews', holds: 'video', megabytes: REVIEW_MAX_VIDEO_MEGABYTES },
  'review-audio': { folder: 'reviews', holds: 'audio', megabytes: 10 },
} as const satisfies Readonly<Record<MediaUploadKind, Place>>

const notHeard: Texts = [
  '语音转文字暂未开放，请直接发送语音',
  'Voices are not turned into text yet. Please send the voice itself',
]

const routes: Routes = (app, { db, media, development }) => {
  const secret = secretFor('upload-tickets', db)

  async function receiveFor(
    place: MediaUploadKind,
    request: FastifyRequest,
    reply: FastifyReply,
    uid = requireUser(request).id,
  ) {
    const { holds, megabytes }: Place = places[place]
    const { path } = await media.receive(request, reply, { maxBytes: megabytes * MEGABYTE, uid })
    return { path, extension: await cleanFile(path, holds, [addressOf(request), String(uid)]) }
  }

  // --- with a ticket, as into a media store of its own ---------------------------------------------------------------

  on(app, announceUpload, async request => {
    const { id: uid, role } = requireUser(request)
    const { kind, ext } = readInput(request.body, {
      kind: oneOf(Object.keys(places) as MediaUploadKind[]),
      ext: text({ max: 10 }),
    })
    const { folder, holds, roles }: Place = places[kind]
    if (roles && !roles.includes(role)) throw forbidden()
    const key = media.newKey(folder, `file${extensionOfName(ext, holds)}`)
    const ticket = signJwt(
      { id: randomUUID(), uid, kind, key, exp: Math.ceil((Date.now() + TICKET_MS) / 1000) },
      secret,
    )
    return {
      uploadUrl: `${request.protocol}://${request.host}/media/store?ticket=${ticket}&locale=${localeOf(request)}`,
      formData: {},
      url: media.sign(key, request).url,
      objectKey: key,
    }
  })

  /** The ticket speaks for the caller, who sends no token along. It is good for one file. */
  app.post('/media/store', openToAnyone, async (request, reply) => {
    const { ticket } = readInput(request.query, { ticket: text({ max: 2000 }) })
    const claims = readJwt(ticket, secret)
    if (!claims || Number(claims.exp) * 1000 < Date.now()) throw forbidden()
    const { path } = await receiveFor(claims.kind as MediaUploadKind, request, reply, Number(claims.uid))
    if (!isFirstUse(db, String(claims.id), TICKET_MS)) throw forbidden()
    media.take(String(claims.key), path, Number(claims.uid))
    return {}
  })

  // --- in a form to the API --------------------------------------------------------------------------------------------

  async function keepFor(place: MediaUploadKind, request: FastifyRequest, reply: FastifyReply) {
    const { path, extension } = await receiveFor(place, request, reply)
    const key = media.newKey(places[place].folder, `file${extension}`)
    media.take(key, path, requireUser(request).id)
    return { url: media.sign(key, request).url, key }
  }

  const forms: readonly [form: typeof sendServicePicture, place: MediaUploadKind, access: Access][] = [
    [sendSchoolPicture.admin, 'inst-gallery', staffRoles],
    [sendSchoolPicture.merchant, 'inst-gallery', editors],
    [sendSchoolVoice.admin, 'institution-audio', ['supervisor', 'admin']],
    [sendSchoolVoice.merchant, 'institution-audio', editors],
    [sendServicePicture, 'hub-image', staffRoles],
    [sendReviewFile.image, 'review-image', 'user'],
    [sendReviewFile.video, 'review-video', 'user'],
  ]
  for (const [form, place, access] of forms) {
    on(app, form, { config: { access } }, (...call) => keepFor(place, ...call))
  }

  /** Answers what is said in the voice, too. It is invented, so families get none, and send the voice itself. */
  on(app, sendReviewVoice, async (request, reply) => {
    const answer = await keepFor('review-audio', request, reply)
    if (!isDevelopmentCall(development, request)) return { ...answer, text: '', asrError: textFor(request, notHeard) }
    return { ...answer, text: textFor(request, recogniseSpeech(media.prepare(answer.key))) }
  })

  on(app, sendSportAgentPicture, async (request, reply) => {
    if (!requireUser(request).isSportCsAgent) requireRole(request, ...staffRoles)
    return keepFor('faculty-avatar', request, reply)
  })
}

export default routes
