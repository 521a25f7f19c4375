/** What a list hands to the page that it opens, and what it remembers for the way back. Kept for this run only. */
import { atLeastZero, toRecord } from '@/base/fields'
import { rememberRecordSignedUrls } from './record-media'

const seeds = new Map<number, object>()
let hasReturned = false

/** The opened page shows this record at once, before its own request has an answer. */
export function stashInstitutionPageSeed(record: object): void {
  const id = atLeastZero(toRecord(record).id)
  if (!id) return
  rememberRecordSignedUrls(record)
  seeds.set(id, record)
}

/** Gives each record once. */
export function takeInstitutionPageSeed<T extends object>(id: unknown): T | null {
  const seed = seeds.get(atLeastZero(id)) ?? null
  seeds.delete(atLeastZero(id))
  return seed as T | null
}

/** A list calls this just before it opens a detail, since coming back from there is no reason to load anew. */
export function markReturnFromDetail(): void {
  hasReturned = true
}

/** True once after each mark. */
export function consumeReturnFromDetail(): boolean {
  const returned = hasReturned
  hasReturned = false
  return returned
}
