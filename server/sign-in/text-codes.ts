/** Codes that come by text message and prove whose a phone number is. */
import { createHmac, randomInt, timingSafeEqual } from 'node:crypto'
import type { FastifyRequest } from 'fastify'
import type { CodePurpose } from '@/model/sign-in/calls'
import { isClosedDemo } from '../account/account-states'
import { Users } from '../account/records'
import { addressOf, deviceOf } from '../core/access'
import { defineCollection, type Documents } from '../core/documents'
import { text } from '../core/input'
import { countEvent, DAY_MS, eventsWithin, forgetLatest, HOUR_MS, tooOften, waitFor } from '../core/limits'
import { ApiProblem, forbidden } from '../core/problem'
import { secretFor } from '../core/secrets'
import type { Services } from '../core/services'
import { SystemSettings } from '../system-settings/records'

export const codeInput = text({ min: 4, max: 6 })

interface TextCode {
  phone: string
  purpose: CodePurpose
  /** The device or address that asked for it. Elsewhere it is good for nothing, so nobody can use up another one's tries. */
  askedBy: string
  hash: string
  expiresAt: number
  wrongTries: number
}

const TextCodes = defineCollection<TextCode>('text-codes', ['phone', 'expiresAt'])

const WRONG_TRIES = 5
/** So many strangers at different addresses can use up their codes before a number gets no more for any of them. */
const ADDRESSES_OF_A_NUMBER = 5

/** The new code replaces an earlier one of the same caller for the same purpose. */
export function sendTextCode(services: Services, phone: string, purpose: CodePurpose, request: FastifyRequest): void {
  const { db, development, outbox } = services
  const owner = db.collection(Users).first({ phone })
  if (owner && isClosedDemo(db, development, owner.id, request)) throw forbidden()
  countText(services, phone, purpose, request)
  const code = String(randomInt(1_000_000)).padStart(6, '0')
  const codes = db.collection(TextCodes)
  const asked = { phone, purpose, askedBy: askerOf(request) }
  codes.delete({ expiresAt: { lte: Date.now() } })
  codes.delete(asked)
  const expiresAt = Date.now() + db.read(SystemSettings).smsCodeTtlSec * 1000
  codes.insert({ ...asked, hash: hashOf(db, phone, code), expiresAt, wrongTries: 0 })
  outbox.sendCode(phone, code, purpose)
}

const askerOf = (request: FastifyRequest) => deviceOf(request).id || addressOf(request)

/** Refuses a code that is wrong or too old. A good one stays valid: see `spendTextCode`. */
export function checkTextCode(
  db: Documents,
  phone: string,
  purpose: CodePurpose,
  code: string,
  request: FastifyRequest,
): void {
  const codes = db.collection(TextCodes)
  const asked = { phone, purpose, askedBy: askerOf(request) }
  const sent = codes.first({ ...asked, expiresAt: { gt: Date.now() }, wrongTries: { lt: WRONG_TRIES } })
  if (sent && timingSafeEqual(Buffer.from(sent.hash), Buffer.from(hashOf(db, phone, code)))) return
  if (sent) codes.update(sent.id, each => each.wrongTries++)
  throw new ApiProblem(400, 'WRONG_CODE', ['验证码错误或已过期', 'The code is wrong or has expired'])
}

/** The last step of what the code was for: neither it nor another one for the same purpose can be used again. */
export function spendTextCode(
  db: Documents,
  phone: string,
  purpose: CodePurpose,
  code: string,
  request: FastifyRequest,
): void {
  checkTextCode(db, phone, purpose, code, request)
  db.collection(TextCodes).delete({ phone, purpose })
  // It went to a person who had asked for it. All parents of a school may sign in from one address.
  forgetLatest(db, `text-from ${addressOf(request)}`)
}

export function textsSentWithin(db: Documents, windowMs: number): number {
  return eventsWithin(db, 'text', windowMs)
}

/**
 * Strangers can't use up the codes of an owner: each address has a number's limits for itself, and so has each device that
 * was signed in before.
 */
function countText({ db, sessions }: Services, phone: string, purpose: CodePurpose, request: FastifyRequest): void {
  const { smsRateLimitEnabled, smsCooldownSec, smsPerHour, smsPerDay, smsIpPerHour } = db.read(SystemSettings)
  const owner = db.collection(Users).first({ phone })
  const device = owner ? sessions.knownDevice(owner.id, deviceOf(request)) : ''
  const address = addressOf(request)
  const receiver = `${phone} ${device || address}`
  const waits = [
    // Whoever has signed in by a code may want another one at once, to set a password.
    waitFor(db, `text-for ${purpose} ${receiver}`, 1, smsCooldownSec * 1000),
    waitFor(db, `text-to ${receiver}`, smsPerHour, HOUR_MS),
    waitFor(db, `text-to ${receiver}`, smsPerDay, DAY_MS),
    device ? 0 : waitFor(db, `text-to ${phone}`, smsPerHour * ADDRESSES_OF_A_NUMBER, HOUR_MS),
    device ? 0 : waitFor(db, `text-to ${phone}`, smsPerDay * ADDRESSES_OF_A_NUMBER, DAY_MS),
    waitFor(db, `text-from ${address}`, smsIpPerHour, HOUR_MS),
  ]
  const wait = smsRateLimitEnabled ? Math.max(...waits) : 0
  if (wait > 0) throw tooOften('SMS_RATE_LIMITED', ['验证码发送过于频繁', 'Too many codes were sent'], wait)
  const events = ['text', `text-for ${purpose} ${receiver}`, `text-to ${receiver}`, `text-from ${address}`]
  if (!device) events.push(`text-to ${phone}`)
  for (const event of events) countEvent(db, event, DAY_MS)
}

function hashOf(db: Documents, phone: string, code: string): string {
  return createHmac('sha256', secretFor('text-codes', db)).update(`${phone} ${code}`).digest('base64url')
}
