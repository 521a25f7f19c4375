/** When a desk is staffed. */
import { formatWeekdayRanges, WEEKDAY_TABLE } from '@/model/calendar/business-hours'
import { clockTimeToMinutes } from '@/model/calendar/clock-time'
import type { ChatLocale, CsServiceHours } from '@/model/chat/chat-answers'
import type { CsConfig } from '@/model/chat/cs-config'
import { HOUR_MS } from '../core/limits'
import type { DutySlot } from './records'

export type Shift = Omit<DutySlot, 'agentUid'>

/** Malaysia and China share it, all year. */
const UTC_OFFSET_MS = 8 * HOUR_MS

/**
 * Each online day becomes a shift of its own, and other days yield an empty array, which `flatMap`
 * drops. The table starts on Monday while `Date` counts Sunday as 0, so index 0 becomes 1 and
 * index 6 becomes 0.
 */
export function shiftsOf(days: CsConfig['days']): Shift[] {
  return WEEKDAY_TABLE.flatMap(({ key }, index) => {
    const day = days[key]
    return day.mode === 'online' ? { weekdays: [(index + 1) % 7], startTime: day.startTime, endTime: day.endTime } : []
  })
}

export function isOnDuty({ weekdays, startTime, endTime }: Shift, now = Date.now()): boolean {
  // Moving the instant forward lets the UTC getters read the desk's wall clock, whatever time zone
  // the server runs in.
  const local = new Date(now + UTC_OFFSET_MS)
  const minute = local.getUTCHours() * 60 + local.getUTCMinutes()
  const start = clockTimeToMinutes(startTime)
  const end = clockTimeToMinutes(endTime)
  const beganToday = weekdays.includes(local.getUTCDay()) && minute >= start
  if (start < end) return beganToday && minute < end
  // An end at or before the start runs past midnight. For 22:00–02:00 on weekday 5, Saturday 01:59
  // counts because (6 + 6) % 7 is 5 and 119 < 120. Equal times cover 24 hours.
  return beganToday || (weekdays.includes((local.getUTCDay() + 6) % 7) && minute < end)
}

export function serviceHoursOf(shifts: readonly Shift[], locale: ChatLocale): CsServiceHours {
  const daysByTime = new Map<string, number[]>()
  for (const { weekdays, startTime, endTime } of shifts) {
    const time = `${startTime}–${endTime}`
    // Days with the same hours share one line, in the order in which their times first appear.
    daysByTime.set(time, [...(daysByTime.get(time) ?? []), ...weekdays])
  }
  const lines = [...daysByTime].map(([time, weekdays]) => {
    const keys = weekdays.map(weekday => WEEKDAY_TABLE[(weekday + 6) % 7]!.key)
    return `${formatWeekdayRanges(keys, locale).join(locale === 'en' ? ', ' : '、')} ${time}`
  })
  return {
    isOnlineNow: shifts.some(shift => isOnDuty(shift)),
    summary: lines.join(locale === 'en' ? '; ' : '，'),
    lines,
  }
}
