import type { FastifyReply, FastifyRequest } from 'fastify'
import { firstText, toNumber } from '@/base/fields'
import type { EvaluationAnswer, GuestTicketAnswer } from '@/model/level-test/results/pronunciation'
import { requireUser } from '../core/access'
import { oneOf, optional, readInput, text } from '../core/input'
import { readJwt, signJwt } from '../core/jwt'
import { countEvent, HOUR_MS, tooOften, waitFor } from '../core/limits'
import { secretFor } from '../core/secrets'
import type { Routes } from '../core/services'
import { judgePronunciation } from './pronunciation-judge'
import { speak } from './synthesizer'

const TICKET_LIFE_SEC = 7200
/** A test takes about 60, and a whole class may share one address. */
const SPEECH_CALLS_PER_HOUR = 3000
/** A little more than a minute of samples. */
const MAX_AUDIO_CHARACTERS = 2_800_000

/** Safari plays only what it can read in parts. */
function sendSound({ headers }: FastifyRequest, reply: FastifyReply, sound: Buffer): FastifyReply {
  reply.type('audio/wav').headers({ 'accept-ranges': 'bytes', 'cache-control': 'private, no-store' })
  const [, from, to] = /^bytes=(\d+)-(\d*)$/.exec(headers.range ?? '') ?? []
  const first = Number(from)
  const last = Math.min(toNumber(to) ?? Infinity, sound.length - 1)
  if (!from || first > last) return reply.send(sound)
  reply.code(206).header('content-range', `bytes ${first}-${last}/${sound.length}`)
  return reply.send(sound.subarray(first, last + 1))
}

const routes: Routes = (app, { db }) => {
  const secret = secretFor('guest-tickets', db)

  /** Lets in an account, or a guest with a ticket that is still good. */
  async function admit(request: FastifyRequest): Promise<void> {
    const ticket = firstText(request.headers, 'x-cefr-guest-ticket') || firstText(request.query, 'guestTicket')
    const isGuest = (toNumber(readJwt(ticket, secret)?.exp) ?? 0) * 1000 > Date.now()
    const event = `speech ${isGuest ? request.ip : requireUser(request).id}`
    const waitMs = waitFor(db, event, SPEECH_CALLS_PER_HOUR, HOUR_MS)
    if (waitMs) throw tooOften('TOO_MANY_REQUESTS', ['语音使用过于频繁', 'Speech was used too often'], waitMs)
    countEvent(db, event, HOUR_MS)
  }

  app.post('/cefr/guest-ticket', async () => {
    const ticket = signJwt({ exp: Math.floor(Date.now() / 1000) + TICKET_LIFE_SEC }, secret)
    return { ticket, expiresInSec: TICKET_LIFE_SEC } satisfies GuestTicketAnswer
  })

  app.get('/cefr/tts', { onRequest: admit }, async (request, reply) => {
    const asked = readInput(request.query, { text: text({ min: 1 }), lang: optional(oneOf(['en', 'zh'])) })
    return sendSound(request, reply, await speak(asked.text, asked.lang ?? 'en'))
  })

  app.post('/cefr/speech/evaluate-word', { onRequest: admit }, async request => {
    const { refText, audioBase64 } = readInput(request.body, {
      refText: text({ min: 1, max: 100 }),
      audioBase64: text({ min: 1, max: MAX_AUDIO_CHARACTERS }),
      audioFormat: oneOf(['pcm']),
    })
    return (await judgePronunciation(refText, Buffer.from(audioBase64, 'base64'))) satisfies EvaluationAnswer
  })
}

export default routes
