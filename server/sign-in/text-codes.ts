/** Codes that come by text message and prove whose a phone number is. */
import { createHmac, randomInt, timingSafeEqual } from 'node:crypto'
import { defineCollection, type Documents } from '../core/documents'
import { text } from '../core/input'
import { countEvent, DAY_MS, eventsWithin, HOUR_MS, tooOften, waitFor } from '../core/limits'
import { ApiProblem } from '../core/problem'
import { secretFor } from '../core/secrets'
import type { Services } from '../core/services'
import { SystemSettings } from '../system-settings/records'

/** A code is good only for what it was asked for. */
export const codePurposes = ['login', 'reset', 'security', 'verify', 'bind'] as const
export type CodePurpose = (typeof codePurposes)[number]

export const codeInput = text({ min: 4, max: 6 })

interface TextCode {
  phone: string
  purpose: CodePurpose
  hash: string
  expiresAt: number
  wrongTries: number
}

const TextCodes = defineCollection<TextCode>('text-codes', ['phone', 'expiresAt'])

const WRONG_TRIES = 5

/** The new code replaces an earlier one for the same purpose. `ip` is the address that asked for it. */
export function sendTextCode({ db, outbox }: Services, phone: string, purpose: CodePurpose, ip: string): void {
  countText(db, phone, purpose, ip)
  const code = String(randomInt(1_000_000)).padStart(6, '0')
  const codes = db.collection(TextCodes)
  codes.delete({ expiresAt: { lte: Date.now() } })
  codes.delete({ phone, purpose })
  const expiresAt = Date.now() + db.read(SystemSettings).smsCodeTtlSec * 1000
  codes.insert({ phone, purpose, hash: hashOf(db, phone, code), expiresAt, wrongTries: 0 })
  outbox.sendCode(phone, code, purpose)
}

/** Refuses a code that is wrong or too old. A good one stays valid: see `useTextCode`. */
export function checkTextCode(db: Documents, phone: string, purpose: CodePurpose, code: string): void {
  const codes = db.collection(TextCodes)
  const sent = codes.first({ phone, purpose, expiresAt: { gt: Date.now() }, wrongTries: { lt: WRONG_TRIES } })
  if (sent && timingSafeEqual(Buffer.from(sent.hash), Buffer.from(hashOf(db, phone, code)))) return
  if (sent) codes.update(sent.id, each => each.wrongTries++)
  throw new ApiProblem(400, 'WRONG_CODE', ['验证码错误或已过期', 'The code is wrong or has expired'])
}

/** The last step of what the code was for: it can't be used again. */
export function useTextCode(db: Documents, phone: string, purpose: CodePurpose, code: string): void {
  checkTextCode(db, phone, purpose, code)
  db.collection(TextCodes).delete({ phone, purpose })
}

export function textsSentWithin(db: Documents, windowMs: number): number {
  return eventsWithin(db, 'text', windowMs)
}

function countText(db: Documents, phone: string, purpose: CodePurpose, ip: string): void {
  const { smsRateLimitEnabled, smsCooldownSec, smsPerHour, smsPerDay, smsIpPerHour } = db.read(SystemSettings)
  const waits = [
    // Whoever has signed in by a code may want another one at once, to set a password.
    waitFor(db, `text-for ${purpose} ${phone}`, 1, smsCooldownSec * 1000),
    waitFor(db, `text-to ${phone}`, smsPerHour, HOUR_MS),
    waitFor(db, `text-to ${phone}`, smsPerDay, DAY_MS),
    waitFor(db, `text-from ${ip}`, smsIpPerHour, HOUR_MS),
  ]
  const wait = smsRateLimitEnabled ? Math.max(...waits) : 0
  if (wait > 0) throw tooOften('SMS_RATE_LIMITED', ['验证码发送过于频繁', 'Too many codes were sent'], wait)
  const events = ['text', `text-for ${purpose} ${phone}`, `text-to ${phone}`, `text-from ${ip}`]
  for (const event of events) countEvent(db, event, DAY_MS)
}

function hashOf(db: Documents, phone: string, code: string): string {
  return createHmac('sha256', secretFor('text-codes', db)).update(`${phone} ${code}`).digest('base64url')
}
