import { isRecord, toRecord, type LooseRecord } from '@/base/fields'
import { parseMediaJsonText } from '@/base/media-ref'
import { storage } from '@/phone/storage/storage'

/** What the first of these keys that holds a record has; {} for none. Earlier versions stored JSON text. */
export function readStoredRecord(...keys: readonly string[]): LooseRecord {
  return toRecord(keys.map(key => parseMediaJsonText(storage.get(key))).find(isRecord))
}
