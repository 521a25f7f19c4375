/**
 * Secrets at rest. Encrypted with a key that the phone keeps apart from the storage, so that a copy of the storage
 * alone reveals nothing; a text that was changed, or that belongs to another phone, doesn't open.
 */
import { xchacha20poly1305 } from '@noble/ciphers/chacha.js'
import { managedNonce } from '@noble/ciphers/utils.js'
import { protectedKey } from '@/phone/storage/protected-key'

const MARKER = 'enc:v1:'

const cipher = managedNonce(xchacha20poly1305)

/** The form in which a secret may be stored; "" stays "". */
export function scrambleForStorage(value: string): string {
  if (!value) return ''
  const sealed = cipher(protectedKey()).encrypt(new TextEncoder().encode(value))
  return MARKER + btoa(Array.from(sealed, byte => String.fromCharCode(byte)).join(''))
}

/** "" for what doesn't open. A text that was never scrambled comes back as it is. */
export function unscrambleStoredValue(text: string): string {
  if (!isScrambledValue(text)) return text
  try {
    const sealed = Uint8Array.from(atob(text.slice(MARKER.length)), char => char.charCodeAt(0))
    return new TextDecoder('utf-8', { fatal: true }).decode(cipher(protectedKey()).decrypt(sealed))
  } catch {
    return ''
  }
}

export function isScrambledValue(text: string): boolean {
  return text.startsWith(MARKER)
}
