/** What the chat app, Apple and the carriers say about a person. */
import { toRecord, toText, type LooseRecord } from '@/base/fields'
import type { Documents } from '../core/documents'
import { isFirstUse } from '../core/limits'

export type Provider = 'carrier' | 'weixin' | 'apple'

export interface Vouched {
  /** The provider's own id of the person. */
  readonly subject: string
  readonly phone: string
  readonly name: string
  readonly email: string
}

/** "expired": its time is over. "stale": it was used before. "invalid": it is none of this provider's. */
type Refusal = 'expired' | 'stale' | 'invalid'

/**
 * Reads a token of the simulated phone. Nobody has signed it, so it must only be accepted while the server runs for
 * development.
 */
export function readSimulatedToken(db: Documents, provider: Provider, token: string): Vouched | Refusal {
  const [, payload = '', mark, ...rest] = token.split('.')
  const { iss, aud, sub, iat, exp, phone, name, email } = claimsOf(payload)
  const subject = toText(sub)
  if (mark !== 'simulated' || rest.length || iss !== 'simulated-phone' || aud !== provider || !subject) return 'invalid'
  const msLeft = Number(exp) * 1000 - Date.now()
  if (!(msLeft > 0)) return 'expired'
  if (!isFirstUse(db, `${provider} ${subject} ${Number(iat)} ${Number(exp)}`, msLeft)) return 'stale'
  return { subject, phone: toText(phone), name: toText(name), email: toText(email) }
}

function claimsOf(payload: string): LooseRecord {
  try {
    return toRecord(JSON.parse(Buffer.from(payload, 'base64url').toString()))
  } catch {
    return {}
  }
}
