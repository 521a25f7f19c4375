/** Notices to a person. A refused token here is no reason to end the session, so these go by the plain request. */
import { apiRequest } from '@/api/request'

export function markSystemMessagesRead(ids: readonly (number | string)[], all = false) {
  return apiRequest<unknown>({
    path: '/user/notifications/system-messages/read',
    method: 'POST',
    data: all ? { all: true } : { ids },
  })
}

export interface StayReminder {
  day?: number
  created?: boolean
  skipped?: 'ALREADY_TODAY' | 'NO_ARRIVAL'
}

export function syncMdacStayReminder() {
  return apiRequest<StayReminder>({ path: '/user/notifications/mdac-stay-reminder', method: 'POST' })
}
