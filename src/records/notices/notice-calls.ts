import { requestOf } from '@/api/calls'
import { apiRequest } from '@/api/request'
import { malaysiaDateKey } from '@/base/dates'
import { markSystemMessages, remindOfStay } from '@/model/notices/calls'
import { storage } from '@/phone/storage/storage'

export function markSystemMessagesRead(ids: readonly number[], all = false) {
  return apiRequest(requestOf(markSystemMessages, all ? { all } : { ids }))
}

const syncMdacStayReminder = () => apiRequest(requestOf(remindOfStay))

const REMINDED_DAY_KEY = 'mdac_stay_remind_sent_ymd'
let isAskingForReminder = false

/** Asks until the server has settled the reminder of this day, by default in UTC. True for a new one. Never rejects. */
export async function maybeSyncMdacStayReminder(today = malaysiaDateKey()): Promise<boolean> {
  if (isAskingForReminder || storage.get(REMINDED_DAY_KEY) === today) return false
  isAskingForReminder = true
  const { created, skipped, day } = (await syncMdacStayReminder().catch(() => null)) ?? {}
  isAskingForReminder = false
  if (created || skipped === 'ALREADY_TODAY' || skipped === 'NO_ARRIVAL') storage.set(REMINDED_DAY_KEY, day || today)
  return created === true
}
