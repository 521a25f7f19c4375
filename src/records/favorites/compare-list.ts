/** What the page of comparisons shows next, and whether the wish list was opened to add to it. */
import { toList } from '@/base/fields'
import { storage } from '@/phone/storage/storage'
import type { RecordCardItem } from '../enrollment/enrollment-item'

const ITEMS_KEY = 'favorites_compare_items_v1'
const ADD_MODE_KEY = 'favorites_compare_add_mode_v1'

export function loadCompareItems(): readonly RecordCardItem[] {
  return toList(storage.get<RecordCardItem[]>(ITEMS_KEY))
}

export function saveCompareItems(items: readonly RecordCardItem[]): void {
  storage.set(ITEMS_KEY, items)
}

export function saveCompareAddMode(on: boolean): void {
  storage.set(ADD_MODE_KEY, on)
}

/** True once after it was set. */
export function consumeCompareAddMode(): boolean {
  const on = Boolean(storage.get(ADD_MODE_KEY))
  if (on) saveCompareAddMode(false)
  return on
}
