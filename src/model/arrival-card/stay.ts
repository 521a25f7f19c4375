/** How long a traveler may stay: 30 days, the day of arrival being the first, or as long as their visa runs. */
import { addDaysYmd, daysBetweenYmd, malaysiaDateKey } from '@/base/dates'
import { isMdacArrivalPast, leadingDate, type MdacForm } from './form'

export interface MdacStayItem {
  /** Marked as holding a long-term visa, which can be renewed. */
  hasLongVisa: boolean
  /** The last day of the stay. */
  singleDeadline: string
  /** Negative once it has passed. */
  daysUntilDeadline: number
}

const visaFreeDeadlineOf = (arrivalDate: string) => addDaysYmd(arrivalDate, 29)

/** Null without a date of arrival, and for somebody who has left. */
export function stayItemForTrip(trip: MdacForm, asOf = malaysiaDateKey()): MdacStayItem | null {
  const status = trip.stayStatus.trim()
  const visaFreeDeadline = visaFreeDeadlineOf(trip.arrivalDate)
  if (!visaFreeDeadline || status === 'departed') return null
  const hasLongVisa = status === 'long_visa'
  const singleDeadline = (hasLongVisa && addDaysYmd(trip.longVisaExpiry, 0)) || visaFreeDeadline
  const daysUntilDeadline = daysBetweenYmd(asOf, singleDeadline)
  return daysUntilDeadline === null ? null : { hasLongVisa, singleDeadline, daysUntilDeadline }
}

export function leaveLevel({ daysUntilDeadline: days }: MdacStayItem): 'info' | 'warn' | 'danger' {
  return days < 0 ? 'danger' : days <= 3 ? 'warn' : 'info'
}

/** Nobody is sure to have left on the planned day: this is good for a question, and never for a deletion. */
export function isStayOver(trip: MdacForm, today = malaysiaDateKey()): boolean {
  if (!isMdacArrivalPast(trip, today)) return false
  const stay = stayItemForTrip(trip, today)
  if (!stay || stay.daysUntilDeadline < 0) return true
  return !stay.hasLongVisa && trip.departureDate !== '' && leadingDate(trip.departureDate) < today
}

/** Another arrival begins another stay. Only a visa that outlasts its 30 days goes on. */
export function stayMarkFrom(
  arrivalDate: string,
  { longVisaExpiry }: MdacForm,
): Pick<MdacForm, 'stayStatus' | 'longVisaExpiry'> {
  return leadingDate(longVisaExpiry) > visaFreeDeadlineOf(arrivalDate)
    ? { stayStatus: 'long_visa', longVisaExpiry }
    : { stayStatus: '', longVisaExpiry: '' }
}
