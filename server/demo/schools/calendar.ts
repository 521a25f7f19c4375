import { formatBusinessHoursText, normalizeBusinessHours, type Weekday } from '@/model/calendar/business-hours'
import { getPublicHoliday } from '@/model/calendar/school-calendar'
import { deriveBusinessHoursFromCalendar, normalizeEnrollmentCalendar } from '@/model/calendar/special-dates'
import type { InstitutionRecord } from '@/model/institution/institution'
import { day, dayFromMonday } from './days'

interface Opening {
  /** Monday to Friday when it is left out. */
  readonly days?: readonly Weekday[]
  readonly hours: readonly [open: string, close: string]
  readonly friday?: readonly [open: string, close: string]
  /** Weeks from now in which new classes begin, on the Monday or the first day after it that is no holiday. */
  readonly intakes?: readonly number[]
  /** Days on which the school is closed, or has a day of its own: `{ 11: '开放日 Open day' }` is next Friday. */
  readonly closed?: readonly number[]
  readonly special?: Readonly<Record<number, string>>
}

function firstDayOfClasses(weeks: number): string {
  let days = 7 * weeks
  while (getPublicHoliday(dayFromMonday(days))) days++
  return dayFromMonday(days)
}

/** Those of the coming year. */
function publicHolidays(isInFederalTerritory: boolean): string[] {
  return Array.from({ length: 366 }, (_, days) => day(days)).filter(date => {
    const holiday = getPublicHoliday(date)
    return holiday && (isInFederalTerritory || !holiday.onlyInFederalTerritories)
  })
}

const week: readonly Weekday[] = ['mon', 'tue', 'wed', 'thu', 'fri', 'sat', 'sun']

export const openingInKualaLumpur = (times: Opening): InstitutionRecord => opening(times, true)

export function opening(
  { days = week.slice(0, 5), hours, friday, ...dates }: Opening,
  isInFederalTerritory = false,
): InstitutionRecord {
  const { intakes = [], closed = [], special = {} } = dates
  const hasCalendar = [...intakes, ...closed, ...Object.keys(special)].length > 0
  const marks = Object.fromEntries([
    ...closed.map(days => [dayFromMonday(days), 'year_end']),
    ...(hasCalendar ? publicHolidays(isInFederalTerritory) : []).map(date => [date, 'public_holiday']),
    ...intakes.map(weeks => [firstDayOfClasses(weeks), 'new_intake']),
    ...Object.entries(special).map(([days, label]) => [dayFromMonday(Number(days)), `custom:${label}`]),
  ])
  const enrollmentCalendar = normalizeEnrollmentCalendar({
    enabled: hasCalendar,
    marks,
    activeTags: ['new_intake', 'public_holiday'],
  })
  const businessHoursSchedule = deriveBusinessHoursFromCalendar(
    enrollmentCalendar,
    normalizeBusinessHours({
      workDays: days,
      restDays: week.filter(each => !days.includes(each)),
      openTime: hours[0],
      closeTime: hours[1],
      fridayHours: friday && { openTime: friday[0], closeTime: friday[1] },
    }),
  )
  return {
    enrollmentCalendar,
    businessHoursSchedule,
    businessHours: formatBusinessHoursText(businessHoursSchedule, 'zh-Hans'),
  }
}
