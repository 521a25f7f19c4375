/** What the page of comparisons shows next, and whether the wish list was opened to add to it. */
import { toList, toRecord } from '@/base/fields'
import { storage } from '@/phone/storage/storage'
import type { RecordCardItem } from '../enrollment/enrollment-item'
import { normalizeContentRecord, type ContentRecord } from './content-record'

/** From the wish list an entry brings the chosen class and its price; from the search it doesn't. */
export type CompareEntry = ContentRecord & Partial<RecordCardItem>

export const MIN_COMPARE = 2
export const MAX_COMPARE = 3

const ITEMS_KEY = 'favorites_compare_items_v1'
const ADD_MODE_KEY = 'favorites_compare_add_mode_v1'

export function loadCompareItems(): CompareEntry[] {
  const entries = toList(storage.get(ITEMS_KEY)).flatMap(stored => {
    const record = normalizeContentRecord(stored)
    return record ? { ...toRecord(stored), ...record } : []
  })
  return entries.slice(0, MAX_COMPARE)
}

export function saveCompareItems(items: readonly CompareEntry[]): void {
  storage.set(ITEMS_KEY, items)
}

export function saveCompareAddMode(on: boolean): void {
  storage.set(ADD_MODE_KEY, on)
}

/** True once after it was set. */
export function takeCompareAddMode(): boolean {
  const on = Boolean(storage.get(ADD_MODE_KEY))
  if (on) saveCompareAddMode(false)
  return on
}
