/** Files for records: the app uploads them first, and saves their address with the record. */
import { randomUUID } from 'node:crypto'
import type { FastifyRequest } from 'fastify'
import { REVIEW_MAX_VIDEO_MEGABYTES } from '@/model/reviews/review-form'
import type { Role } from '../account/records'
import { recogniseSpeech } from '../chat/speech'
import { type Access, openToAnyone, requireRole, requireUser, staffRoles } from '../core/access'
import { oneOf, readInput, text } from '../core/input'
import { readJwt, signJwt } from '../core/jwt'
import { isFirstUse } from '../core/limits'
import { forbidden, localeOf, textFor } from '../core/problem'
import { secretFor } from '../core/secrets'
import type { Routes } from '../core/services'
import { MEGABYTE } from '../core/storage-bounds'
import { extensionOfFile, extensionOfName, type FileKind } from './file-kinds'

const TICKET_MS = 10 * 60_000

interface Place {
  readonly folder: string
  readonly holds: FileKind
  readonly megabytes: number
  /** Everybody who is signed in, when it is left out. */
  readonly roles?: readonly Role[]
}

const editors: readonly Role[] = ['merchant', 'supervisor', 'admin']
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
} as const satisfies Readonly<Record<string, Place>>

type PlaceName = keyof typeof places

const routes: Routes = (app, { db, media }) => {
  const secret = secretFor('upload-tickets', db)

  async function receiveFor(place: PlaceName, request: FastifyRequest, uid?: number) {
    const { holds, megabytes }: Place = places[place]
    const { path } = await media.receive(request, { maxBytes: megabytes * MEGABYTE, uid })
    return { path, extension: await extensionOfFile(path, holds) }
  }

  // --- with a ticket, as into a media store of its own ---------------------------------------------------------------

  app.post('/media/upload-init', async request => {
    const { id: uid, role } = requireUser(request)
    const { kind, ext } = readInput(request.body, {
      kind: oneOf(Object.keys(places) as PlaceName[]),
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
  app.post('/media/store', openToAnyone, async request => {
    const { ticket } = readInput(request.query, { ticket: text({ max: 2000 }) })
    const claims = readJwt(ticket, secret)
    if (!claims || Number(claims.exp) * 1000 < Date.now()) throw forbidden()
    const { path } = await receiveFor(claims.kind as PlaceName, request, Number(claims.uid))
    if (!isFirstUse(db, String(claims.id), TICKET_MS)) throw forbidden()
    media.take(String(claims.key), path, Number(claims.uid))
    return {}
  })

  // --- in a form to the API --------------------------------------------------------------------------------------------

  async function keepFor(place: PlaceName, request: FastifyRequest) {
    const { path, extension } = await receiveFor(place, request)
    const key = media.newKey(places[place].folder, `file${extension}`)
    media.take(key, path, requireUser(request).id)
    return { url: media.sign(key, request).url, key }
  }

  const forms: readonly [path: string, place: PlaceName, access: Access][] = [
    ['/admin/institutions/image/upload', 'inst-gallery', staffRoles],
    ['/merchant/institutions/image/upload', 'inst-gallery', editors],
    ['/admin/institutions/audio/upload', 'institution-audio', ['supervisor', 'admin']],
    ['/merchant/institutions/audio/upload', 'institution-audio', editors],
    ['/admin/hub/image/upload', 'hub-image', staffRoles],
    ['/institutions/public/review/image/upload', 'review-image', 'user'],
    ['/institutions/public/review/video/upload', 'review-video', 'user'],
  ]
  for (const [path, place, access] of forms) {
    app.post(path, { config: { access } }, request => keepFor(place, request))
  }

  /** Answers what is said in the voice, too. */
  app.post('/institutions/public/review/audio/upload', async request => {
    const answer = await keepFor('review-audio', request)
    return { ...answer, text: textFor(request, recogniseSpeech(media.prepare(answer.key))) }
  })

  app.post('/cs/sport/agent/image/upload', async request => {
    if (!requireUser(request).isSportCsAgent) requireRole(request, ...staffRoles)
    return keepFor('faculty-avatar', request)
  })
}

export default routes
