/*
 * Signs claims with HMAC-SHA256 as three base64url parts joined by dots, and reads them back only
 * if the signature matches.
 */
import { createHmac, timingSafeEqual } from 'node:crypto'
import { toRecord, type LooseRecord } from '@/base/fields'

const HEADER = encode({ alg: 'HS256', typ: 'JWT' })

/** `exp`: unix seconds. */
export function signJwt(claims: { readonly exp: number; readonly [name: string]: unknown }, secret: string): string {
  const content = `${HEADER}.${encode(claims)}`
  return `${content}.${signatureOf(content, secret).toString('base64url')}`
}

/** The claims, expired or not; null when the text is no token of ours. */
export function readJwt(token: string, secret: string): LooseRecord | null {
  const [header, payload, signature] = token.split('.')
  const given = Buffer.from(signature ?? '', 'base64url')
  const expected = signatureOf(`${header}.${payload}`, secret)
  // `timingSafeEqual` throws for buffers of different lengths, so the lengths are compared first;
  // a missing signature counts as empty and fails there. Parsing waits until the signature has
  // matched.
  if (given.length !== expected.length || !timingSafeEqual(given, expected)) return null
  return toRecord(JSON.parse(Buffer.from(payload!, 'base64url').toString()))
}

function encode(part: object): string {
  return Buffer.from(JSON.stringify(part)).toString('base64url')
}

function signatureOf(content: string, secret: string): Buffer {
  return createHmac('sha256', secret).update(content).digest()
}
