/**
 * The front door of a school's record: whoever gets one from the server, a cache or a link reads it here, once. Older
 * forms of its fields are settled here and nowhere else, so what lies behind takes and gives the types of
 * `InstitutionRecord`.
 */
import { toRecord, type LooseRecord } from '@/base/fields'
import { readCalendarFields } from '../calendar/read-calendar'
import type { InstitutionRecord } from './institution'

/** One for each subject. Gives the fields that it has read anew; a field that the record leaves out stays out. */
const FIELD_READERS: readonly ((stored: LooseRecord) => Partial<InstitutionRecord>)[] = [readCalendarFields]

export function readInstitution(value: unknown): InstitutionRecord {
  const stored = toRecord(value)
  return Object.assign({}, stored, ...FIELD_READERS.map(read => read(stored)))
}
