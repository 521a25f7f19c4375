/**
 * Where the values of the storage lie, for the page and for the worker. Large ones rest as files of text, which are read
 * when the app asks for them: so a start reads little, however much is stored.
 */
import { tableNamed, type Row } from './database'

export type StoredValue = Row & ({ value: unknown } | { packed: Blob })

/** Values that were written together. */
export interface StorageChange {
  rows: readonly StoredValue[]
  removed: readonly string[]
}

export const valueTable = tableNamed<StoredValue>('tarnwell-storage')

export const LARGE = 80_000

/** The row that takes the place of this one, if it should rest packed. */
export function pack(row: StoredValue): StoredValue | undefined {
  if ('packed' in row || !isPlain(row.value)) return undefined
  const text = JSON.stringify(row.value)
  return text.length > LARGE ? { key: row.key, packed: fileOf(text) } : undefined
}

/** Without a type, Firefox would read it as XML. */
export const fileOf = (...pieces: BlobPart[]) => new Blob(pieces, { type: 'text/plain' })

/** Reads at once what a page can otherwise only wait for. */
export function unpack(packed: Blob): unknown {
  const url = URL.createObjectURL(packed)
  const request = new XMLHttpRequest()
  request.open('GET', url, false)
  request.send()
  URL.revokeObjectURL(url)
  return JSON.parse(request.responseText)
}

/** Whether JSON gives back the same value. */
export function isPlain(value: unknown): boolean {
  if (typeof value === 'string' || typeof value === 'boolean' || value === null) return true
  if (typeof value !== 'object') return Number.isFinite(value)
  if (Array.isArray(value)) return value.every(isPlain)
  return Object.prototype.toString.call(value) === '[object Object]' && Object.values(value).every(isPlain)
}
