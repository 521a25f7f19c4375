/** How long a traveler may stay: 30 days, the day of arrival being the first, or as long as their visa runs. */
import { addDaysYmd, calendarDateKey, daysBetweenYmd } from '@/base/dates'
import type { MdacForm } from './form'

export interface MdacStayItem {
  /** Marked as holding a long-term visa, which can be renewed. */
  hasLongVisa: boolean
  /** The last day of the stay. */
  singleDeadline: string
  /** Negative once it has passed. */
  daysUntilDeadline: number
}

/** Null without a date of arrival, and for somebody who has left. */
export function stayItemForTrip(trip: MdacForm, asOf = calendarDateKey()): MdacStayItem | null {
  const status = trip.stayStatus.trim()
  const visaFreeDeadline = addDaysYmd(trip.arrivalDate, 29)
  if (!visaFreeDeadline || status === 'departed') return null
  const hasLongVisa = status === 'long_visa'
  const singleDeadline = (hasLongVisa && addDaysYmd(trip.longVisaExpiry, 0)) || visaFreeDeadline
  const daysUntilDeadline = daysBetweenYmd(asOf, singleDeadline)
  return daysUntilDeadline === null ? null : { hasLongVisa, singleDeadline, daysUntilDeadline }
}

export function leaveLevel({ daysUntilDeadline: days }: MdacStayItem): 'info' | 'warn' | 'danger' {
  return days < 0 ? 'danger' : days <= 3 ? 'warn' : 'info'
}
