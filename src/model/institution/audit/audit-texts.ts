/** Who handed in what is waiting for a review, and when. */
import { calendarDateKey } from '@/base/dates'
import { firstPresent, isRecord, scalarTextOrEmpty, toNumber } from '@/base/fields'
import { formatPhoneWithDialCode } from '../../countries/phone-numbers'

/** The moment that a stored time stands for: milliseconds, a date, its text, or a record that holds one of these. */
export function coerceTimestampMs(value: unknown): number | null {
  // Text that is no date parses to NaN and ends as null.
  if (typeof value === 'string') return finiteOrNull(Date.parse(scalarTextOrEmpty(value)))
  if (typeof value === 'number' || value instanceof Date) return finiteOrNull(Number(value))
  if (!isRecord(value)) return null
  const { iso, value: inner, date, time } = value
  // The first field that yields a moment wins, so `{ date: 'soon', time: '2026-07-01T00:00:00Z' }`
  // falls through to `time`. Because `??` passes over null only, a moment of 0 is kept.
  return [iso, inner, date, time].reduce<number | null>((found, field) => found ?? coerceTimestampMs(field), null)
}

const finiteOrNull = (moment: number) => (Number.isFinite(moment) ? moment : null)

/** "2026-07-01 09:05:00", local time. */
export function formatAuditTimestamp(value: unknown, fallback = '—'): string {
  const moment = coerceTimestampMs(value)
  const day = moment === null ? '' : calendarDateKey(moment)
  // Null is tested by name because 0 is a valid moment. The day can be empty for a finite number
  // outside the range of dates, such as 1e300.
  if (moment === null || !day) return fallback
  const date = new Date(moment)
  const time = [date.getHours(), date.getMinutes(), date.getSeconds()].map(part => String(part).padStart(2, '0'))
  return `${day} ${time.join(':')}`
}

function auditSubmitterNick(item: unknown): string {
  return scalarTextOrEmpty(
    firstPresent(
      item,
      'submitterNick',
      'submitter_nick',
      'userNick',
      'userNickName',
      'nickname',
      'merchantNick',
      'merchant_nick',
      'reporterNickname',
    ),
  )
}

function auditSubmitterPhone(item: unknown): string {
  return formatPhoneWithDialCode(
    firstPresent(item, 'submitterPhone', 'submitter_phone', 'userPhone', 'phone', 'merchantPhone', 'merchant_phone'),
  )
}

/**
 * Names in a row are spellings of one id; the rows go from the submitter down to the reporter.
 */
const UID_FIELDS = [
  ['submitterUid', 'submitter_uid'],
  ['userUid', 'userId', 'user_id'],
  ['merchantUid', 'merchant_uid'],
  ['reporterUid', 'reporter_uid'],
]

/** "UID#12 · Aisha" */
export function formatAuditSubmitter(item: unknown): string {
  // A uid of 0 counts as none: `{ submitterUid: 0, user_id: '7' }` passes over the first row and
  // gives 7.
  const uid = UID_FIELDS.map(names => toNumber(firstPresent(item, ...names))).find(Boolean)
  return [uid ? `UID#${uid}` : '', auditSubmitterNick(item)].filter(Boolean).join(' · ') || '—'
}

/** "Aisha · +60 123456789" */
export function auditSubmitterLine(item: unknown): string {
  // The uid appears only when neither a nickname nor a phone number is known.
  const known = [auditSubmitterNick(item), auditSubmitterPhone(item)].filter(Boolean)
  return known.join(' · ') || formatAuditSubmitter(item)
}
