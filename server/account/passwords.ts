/** A hash takes long, so routes have it worked out in a thread of its own: `credentials.ts`. */
import { randomBytes, scryptSync, timingSafeEqual } from 'node:crypto'

const KEY_BYTES = 32

export function hashPassword(password: string): string {
  const salt = randomBytes(16)
  return `${salt.toString('base64url')}.${scryptSync(password, salt, KEY_BYTES).toString('base64url')}`
}

export function isPassword(password: string, hash: string): boolean {
  const [salt, key] = hash.split('.').map(part => Buffer.from(part, 'base64url'))
  return timingSafeEqual(scryptSync(password, salt!, KEY_BYTES), key!)
}
