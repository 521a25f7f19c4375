/** Reads photos of documents. None of them is kept. */
import { readFile } from 'node:fs/promises'
import type { FastifyReply, FastifyRequest } from 'fastify'
import { RECOGNITION_KINDS, sendPhotoToRead, uploadPhotoToRead, type RecognitionKind } from '@/model/arrival-card/calls'
import { addressOf, callerOf, type Access } from '../core/access'
import { on } from '../core/calls'
import { countEvent, HOUR_MS, tooOften, waitFor } from '../core/limits'
import { ApiProblem } from '../core/problem'
import type { Routes } from '../core/services'
import { MEGABYTE } from '../core/storage-bounds'
import { isDevelopmentCall } from '../core/web/development'
import { cleanFile } from '../media/file-kinds'
import { countAgainstLimit, countPassportRead } from '../system-settings/usage'
import { recognisePhoto } from './recognition-samples'

const MAX_BYTES = 15 * MEGABYTE
const MAX_BASE64_BYTES = 21 * MEGABYTE
/** For the kinds that have no limit in the system settings. */
const MAX_AN_HOUR = 60

/** Guests fill in arrival cards too, for themselves or by invitation. */
const ACCESS: Readonly<Record<RecognitionKind, Access>> = {
  'passport-ocr': 'anyone',
  'address-ocr': 'anyone',
  'flight-ticket-ocr': 'anyone',
  'idcard-ocr': 'user',
  'schedule-ocr': ['merchant', 'supervisor', 'admin'],
}

const notConnected = new ApiProblem(409, 'OCR_DISABLED', [
  '识别暂未开放，请手动填写',
  'Photos are not read yet. Please fill in by hand',
])

const routes: Routes = (app, { db, media, development }) => {
  async function countUse(request: FastifyRequest, kind: RecognitionKind): Promise<void> {
    // The samples are invented people and flights, which a family would take for its own.
    if (!isDevelopmentCall(development, request)) throw notConnected
    if (kind === 'passport-ocr') return countAgainstLimit(db, request, 'passport')
    if (kind === 'idcard-ocr') return countAgainstLimit(db, request, 'idcard')
    const event = `recognition ${request.user?.id ?? addressOf(request)}`
    const wait = waitFor(db, event, MAX_AN_HOUR, HOUR_MS)
    if (wait > 0) throw tooOften('TOO_MANY_SCANS', ['识别次数过多', 'Too many scans'], wait)
    countEvent(db, event, HOUR_MS)
  }

  for (const kind of RECOGNITION_KINDS) {
    const config = { access: ACCESS[kind] }
    const count = (request: FastifyRequest) => countUse(request, kind)
    const recognise = async (request: FastifyRequest, reply: FastifyReply) => {
      const { path } = await media.receive(request, reply, { maxBytes: MAX_BYTES })
      await cleanFile(path, 'image', callerOf(request))
      if (kind === 'passport-ocr') countPassportRead(db)
      return { data: recognisePhoto(kind, await readFile(path)) }
    }
    on(app, uploadPhotoToRead(kind), { config, onRequest: count }, recognise)
    const asText = { config, bodyLimit: MAX_BASE64_BYTES, onRequest: [count, media.admitText] }
    on(app, sendPhotoToRead(kind), asText, recognise)
  }
}

export default routes
