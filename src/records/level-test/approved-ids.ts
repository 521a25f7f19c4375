/** The questions that the server last called approved, so that a built-in bank can be tested without it. */
import { toList, toRecord, toText } from '@/base/fields'
import { CEFR_BAND_TABLE } from '@/model/level-test/bands'
import { filledTexts } from '@/model/level-test/questions'
import { storage } from '@/phone/storage/storage'
import { readStoredRecord } from '../stored-record'
import { resolveCefrBankKey } from './bands'
import { fetchApprovedBankPool } from './public-reads'

const STORAGE_KEY = 'cefr_exam_approved_cache_v1'

export function readApprovedPoolIds(bankKey: string): ReadonlySet<string> {
  return new Set(toList(toRecord(readStoredRecord(STORAGE_KEY)[bankKey]).poolIds).map(toText))
}

/** Without any id the entry stays as it was. */
export function cacheApprovedPoolIds(bankKey: string, ids: readonly string[]): void {
  const key = bankKey.trim()
  const poolIds = [...new Set(filledTexts(ids))]
  if (key && poolIds.length)
    storage.set(STORAGE_KEY, { ...readStoredRecord(STORAGE_KEY), [key]: { at: Date.now(), poolIds } })
}

/** Ahead of a test. Never rejects, and does not load the built-in banks. */
export async function prefetchApprovedPoolIds(ageKey: string, cefrLevel = ''): Promise<void> {
  const bankKey = resolveCefrBankKey(ageKey, cefrLevel)
  if (!CEFR_BAND_TABLE.some(band => band.bankKey === bankKey)) return
  const { list } = await fetchApprovedBankPool(bankKey)
  cacheApprovedPoolIds(
    bankKey,
    list.map(question => question.poolId),
  )
}
