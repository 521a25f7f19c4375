import { shallowRef } from 'vue'
import { formatBusinessHoursText, normalizeBusinessHours } from '@/model/calendar/business-hours'
import {
  deriveBusinessHoursFromCalendar,
  mergeClosedDatesIntoCalendar,
  normalizeEnrollmentCalendar,
} from '@/model/calendar/special-dates'
import type { InstitutionRecord } from '@/model/institution/institution'
import type { EditorCore } from '../core/editor-core'
import type { EditorStore } from '../core/editor-store'

function readHours({
  businessHoursSchedule: hours = normalizeBusinessHours(null),
  enrollmentCalendar: calendar = normalizeEnrollmentCalendar(null),
}: InstitutionRecord) {
  const enrollmentCalendar = { ...mergeClosedDatesIntoCalendar(hours, calendar), enabled: true }
  return { businessHoursSchedule: deriveBusinessHoursFromCalendar(enrollmentCalendar, hours), enrollmentCalendar }
}

/** The weekly hours and the special dates change as one: the closed days of the hours come from the calendar. */
export function createHoursStore({ editable }: EditorCore) {
  const hours = shallowRef(readHours({}))

  const store = {
    load(content: InstitutionRecord) {
      hours.value = readHours(content)
    },
    content() {
      const saved = readHours(hours.value)
      return { ...saved, businessHours: formatBusinessHoursText(saved.businessHoursSchedule, 'zh-Hans') }
    },
    // The times can't be blank: they have defaults, and their pickers give no empty value.
    isEmpty: { hours: () => hours.value.businessHoursSchedule.workDays.length === 0 },
  } satisfies EditorStore

  return { ...store, hours: editable('edit-anchor-bh', hours) }
}
