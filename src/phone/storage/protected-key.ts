/**
 * The installation's own secret, made at its first start. It lies apart from the storage, sealed by a key that the
 * browser uses but never shows, so that a copy of what the app has stored does not open what was encrypted with it.
 */
import { writeLogLine } from '@/base/log'
import { tableNamed, type Row } from './database'

interface SealedKey extends Row {
  seal: CryptoKey
  nonce: Uint8Array<ArrayBuffer>
  sealed: ArrayBuffer
}

const keyTable = tableNamed<SealedKey>('tarnwell-key')
const ROW = 'installation'

let key: Uint8Array | undefined

/** Runs at the start, before anything asks for the key. Where the key can't be kept, it lasts for this run. */
export async function openProtectedKey(): Promise<void> {
  try {
    // Two pages that start at the same time must end up with one key.
    key = await navigator.locks.request('tarnwell-key', readOrMakeKey)
  } catch (error) {
    writeLogLine('warn', 'protected-key', 'the key lasts for this run only', error)
    key = crypto.getRandomValues(new Uint8Array(32))
  }
}

/** 32 bytes, the same at every start. */
export function protectedKey(): Uint8Array {
  if (!key) throw new Error('protectedKey() before openProtectedKey()')
  return key
}

async function readOrMakeKey(): Promise<Uint8Array> {
  const kept = await unseal(await keyTable.get(ROW))
  if (kept) return kept
  const fresh = crypto.getRandomValues(new Uint8Array(32))
  const nonce = crypto.getRandomValues(new Uint8Array(12))
  const seal = await crypto.subtle.generateKey({ name: 'AES-GCM', length: 256 }, false, ['encrypt', 'decrypt'])
  const sealed = await crypto.subtle.encrypt({ name: 'AES-GCM', iv: nonce }, seal, fresh)
  await keyTable.change([{ key: ROW, seal, nonce, sealed }])
  return fresh
}

/** Nothing for a key that is missing or spoilt: only a new one helps then. */
async function unseal(row: SealedKey | undefined): Promise<Uint8Array | undefined> {
  if (!row) return undefined
  try {
    return new Uint8Array(await crypto.subtle.decrypt({ name: 'AES-GCM', iv: row.nonce }, row.seal, row.sealed))
  } catch {
    return undefined
  }
}
