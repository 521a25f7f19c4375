import { isRecord, readGivenFields, toText, type LooseRecord } from '@/base/fields'
import type { InstitutionRecord } from '../institution/institution'
import { normalizeBusinessHours } from './business-hours'
import { normalizeEnrollmentCalendar } from './special-dates'

export function readCalendarFields(stored: LooseRecord): Partial<InstitutionRecord> {
  const { businessHours, businessHoursSchedule } = stored
  // Older records tell their hours only in words.
  const hasHours = isRecord(businessHoursSchedule) || toText(businessHours) !== ''
  return {
    ...readGivenFields<InstitutionRecord>(stored, { enrollmentCalendar: normalizeEnrollmentCalendar }),
    ...(hasHours && { businessHoursSchedule: normalizeBusinessHours(businessHoursSchedule, businessHours) }),
  }
}
