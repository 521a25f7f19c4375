/** Notices to a person. A refused token here is no reason to end the session, so these go by the plain request. */
import { apiRequest } from '@/api/request'
import type { StayReminderAnswer } from '@/model/arrival-card/answers'

export function markSystemMessagesRead(ids: readonly (number | string)[], all = false) {
  return apiRequest<unknown>({
    path: '/user/notifications/system-messages/read',
    method: 'POST',
    data: all ? { all: true } : { ids },
  })
}

export function syncMdacStayReminder() {
  return apiRequest<StayReminderAnswer>({ path: '/user/notifications/mdac-stay-reminder', method: 'POST' })
}
