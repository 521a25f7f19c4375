/** Notices to a person. A refused token here is no reason to end the session, so these go by the plain request. */
import { appendQueryParams } from '@/api/query'
import { apiRequest } from '@/api/request'
import { malaysiaDateKey } from '@/base/dates'
import type { StayReminderAnswer } from '@/model/arrival-card/answers'
import type { SystemMessagesAnswer } from '@/model/notices/system-messages'
import { storage } from '@/phone/storage/storage'

export function fetchSystemMessages(limit: number, beforeId?: number) {
  const path = appendQueryParams('/user/notifications/system-messages', { limit, beforeId })
  return apiRequest<SystemMessagesAnswer>({ path })
}

export function clearSystemMessages() {
  return apiRequest<unknown>({ path: '/user/notifications/system-messages/clear', method: 'POST', data: {} })
}

export function markSystemMessagesRead(ids: readonly (number | string)[], all = false) {
  return apiRequest<unknown>({
    path: '/user/notifications/system-messages/read',
    method: 'POST',
    data: all ? { all: true } : { ids },
  })
}

function syncMdacStayReminder() {
  return apiRequest<StayReminderAnswer>({ path: '/user/notifications/mdac-stay-reminder', method: 'POST' })
}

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
