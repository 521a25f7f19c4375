import { randomUUID } from 'node:crypto'
import type { FastifyReply, FastifyRequest } from 'fastify'
import { firstText, toNumber } from '@/base/fields'
import { evaluateWord, requestGuestTicket, speakText } from '@/model/level-test/calls'
import { LONGEST_RECORDING_MS, PCM_BYTES_PER_MS } from '@/model/level-test/results/loudness'
import { addressOf, openToAnyone, requireUser } from '../core/access'
import { Allowance } from '../core/allowance'
import type { Caller } from '../core/background'
import { on } from '../core/calls'
import { oneOf, optional, readInput, text } from '../core/input'
import { readJwt, signJwt } from '../core/jwt'
import { HOUR_MS, tooOften } from '../core/limits'
import { textFor } from '../core/problem'
import { secretFor } from '../core/secrets'
import type { Routes } from '../core/services'
import { isDevelopmentCall } from '../core/web/development'
import { MAX_QUESTION_TEXT } from './bank-records'
import { judgePronunciation } from './pronunciation-judge'
import { synthesizer } from './synthesizer'

const TICKET_LIFE_SEC = 7200
/** An hour. A test takes about 60 calls and 1000 characters, and a whole class may share one address. */
const CHARACTERS = 100_000
/** A short word costs some work too. */
const LEAST_CHARACTERS = 30
/** The longest recording as base64, with a little time for the phone to stop it. */
const MAX_AUDIO_CHARACTERS = ((LONGEST_RECORDING_MS + 3000) * PCM_BYTES_PER_MS * 4) / 3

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

const routes: Routes = (app, { db, development }) => {
  const secret = secretFor('guest-tickets', db)

  const allowance = new Allowance(CHARACTERS, HOUR_MS)

  /** Whose turn it is: that of an account, or of a guest with a ticket that is still good. Nobody else is let in. */
  function speakerOf(request: FastifyRequest): Caller {
    const ticket = firstText(request.headers, 'x-cefr-guest-ticket') || firstText(request.query, 'guestTicket')
    const isGuest = (toNumber(readJwt(ticket, secret)?.exp) ?? 0) * 1000 > Date.now()
    return [addressOf(request), isGuest ? ticket : String(requireUser(request).id)]
  }

  function countCharacters(request: FastifyRequest, { length }: string): void {
    const speaker = request.user ? String(request.user.id) : addressOf(request)
    const waitMs = allowance.take(speaker, Math.max(length, LEAST_CHARACTERS))
    if (waitMs) throw tooOften('TOO_MANY_REQUESTS', ['语音使用过于频繁', 'Speech was used too often'], waitMs)
  }

  on(app, requestGuestTicket, openToAnyone, async () => {
    // A class begins in the same second, and each of its children has a turn.
    const ticket = signJwt({ exp: Math.floor(Date.now() / 1000) + TICKET_LIFE_SEC, id: randomUUID() }, secret)
    return { ticket, expiresInSec: TICKET_LIFE_SEC }
  })

  const admit = { ...openToAnyone, onRequest: async (request: FastifyRequest) => void speakerOf(request) }

  on(app, speakText, admit, async (request, reply) => {
    const asked = readInput(request.query, {
      text: text({ min: 1, max: MAX_QUESTION_TEXT }),
      lang: optional(oneOf(['en', 'zh'])),
    })
    countCharacters(request, asked.text)
    const sound = await synthesizer.run(speakerOf(request), 'speak', asked.text, asked.lang ?? 'en')
    return sendSound(request, reply, Buffer.from(sound))
  })

  on(app, evaluateWord, { ...admit, bodyLimit: MAX_AUDIO_CHARACTERS + 1000 }, async (request, reply) => {
    // The stand-in passes any voice, and a family would take the level for its child's.
    if (!isDevelopmentCall(development, request)) {
      const message = textFor(request, ['口语评测服务未配置', 'This server has nobody who judges spoken words'])
      // Not thrown: the log would call each spoken word a failure of the server.
      return reply.code(503).send({ error: 'NOT_CONFIGURED', message })
    }
    const { refText, audioBase64 } = readInput(request.body, {
      refText: text({ min: 1 }),
      audioBase64: text({ min: 1, max: MAX_AUDIO_CHARACTERS }),
      audioFormat: oneOf(['pcm']),
    })
    countCharacters(request, refText)
    const phonemes = await synthesizer.run(speakerOf(request), 'phonemesOf', refText)
    return judgePronunciation(phonemes, Buffer.from(audioBase64, 'base64'))
  })
}

export default routes
