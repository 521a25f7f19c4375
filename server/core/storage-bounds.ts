/**
 * Bounds what one account keeps of one kind. The size of a request alone does not: syncs add up.
 *
 *     const sent = readInput(request.body, { forms: list(record({ maxBytes: 20_000 })) })
 *     const forms = merge(stored.forms, sent.forms)
 *     requireRoom(forms)
 *
 * With one document for each thing, write and then call `requireRoom(orders.find({ uid }))` in one transaction.
 */
import { ApiProblem } from './problem'

export const MEGABYTE = 1_048_576

export function jsonBytes(value: unknown): number {
  return Buffer.byteLength(JSON.stringify(value))
}

/** Call it with all that the account would keep after this request. */
export function requireRoom(kept: object, maxBytes = 2 * MEGABYTE): void {
  if (jsonBytes(kept) > maxBytes) throw storageFull()
}

/** The start of a list, for what may be forgotten without telling anybody, such as old marks of removal. */
export function keepWhatFits<T>(newestFirst: readonly T[], maxBytes: number): T[] {
  let bytes = 0
  const firstOver = newestFirst.findIndex(item => (bytes += jsonBytes(item)) > maxBytes)
  return newestFirst.slice(0, firstOver < 0 ? undefined : firstOver)
}

export function storageFull(): ApiProblem {
  return new ApiProblem(413, 'STORAGE_FULL', [
    '账号的存储空间已满，请先删除一些内容',
    'Your account has no room left. Please remove something first',
  ])
}
