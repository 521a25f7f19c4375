/** Whether the platform takes orders at the moment. Without an answer it does. */
import { readPublicly } from '@/api/calls'
import { toNumber } from '@/base/fields'
import { t } from '@/locale/lookup'
import { readAppConfig } from '@/model/system-settings/calls'
import { storage } from '@/phone/storage/storage'
import { readStoredRecord } from '../stored-record'

const KEY = 'enrollment_order_enabled_v1'
const FRESH_MS = 30_000

/** What is known, without asking. */
function isEnrollmentOrderEnabledCached(): boolean {
  return readStoredRecord(KEY).enabled !== false
}

async function fetchEnrollmentOrderEnabled({ force = false } = {}): Promise<boolean> {
  const age = Date.now() - (toNumber(readStoredRecord(KEY).at) ?? 0)
  if (!force && age < FRESH_MS) return isEnrollmentOrderEnabledCached()
  try {
    const { enrollmentOrderEnabled } = await readPublicly(readAppConfig)
    storage.set(KEY, { enabled: enrollmentOrderEnabled !== false, at: Date.now() })
  } catch {
    // What was known last still holds.
  }
  return isEnrollmentOrderEnabledCached()
}

/** To be asked before every order: what to tell the person when there can be none now. */
export async function ensureEnrollmentOrderEnabled(): Promise<{ ok: false; message: string } | undefined> {
  if (await fetchEnrollmentOrderEnabled({ force: true })) return undefined
  return { ok: false, message: t('cart.orderSubmitDisabled') }
}
