import { firstText, isRecord, toRecord, type LooseRecord } from '@/base/fields'

/** What a push is about. Servers send it as a record or as the JSON text of one, some with another one inside. */
export function parsePushPayload(message: unknown): LooseRecord {
  const record = readRecord(message)
  const payload = readRecord(record.payload ?? record)
  return { ...payload, ...toRecord(payload.payload) }
}

/** "cs", "system", "force_logout", ...; "" when it doesn't say. */
export function pushKindOf(payload: LooseRecord): string {
  return firstText(payload, 'type', 'msgType')
}

function readRecord(value: unknown): LooseRecord {
  if (typeof value !== 'string') return toRecord(value)
  try {
    const parsed: unknown = JSON.parse(value)
    return isRecord(parsed) ? parsed : {}
  } catch {
    return {}
  }
}
