import { randomBytes, scrypt, scryptSync, timingSafeEqual } from 'node:crypto'
import { promisify } from 'node:util'

const KEY_BYTES = 32

const deriveKey = promisify<string, Buffer, number, Buffer>(scrypt)

export async function hashPassword(password: string): Promise<string> {
  const salt = randomBytes(16)
  return joinHash(salt, await deriveKey(password, salt, KEY_BYTES))
}

/** Holds up the whole server, so it is only for filling a database before the start. */
export function hashPasswordSync(password: string): string {
  const salt = randomBytes(16)
  return joinHash(salt, scryptSync(password, salt, KEY_BYTES))
}

export async function isPassword(password: string, hash: string): Promise<boolean> {
  const [salt, key] = hash.split('.').map(part => Buffer.from(part, 'base64url'))
  return timingSafeEqual(await deriveKey(password, salt!, KEY_BYTES), key!)
}

function joinHash(salt: Buffer, key: Buffer): string {
  return `${salt.toString('base64url')}.${key.toString('base64url')}`
}
