/** What the page of a service makes of its record, in the language of the moment. */
import { toText } from '@/base/fields'
import { getAppLocale, localText, t } from '@/locale/lookup'
import { scheduleTimeDisplay } from '@/model/calendar/clock-time'
import { COURSE_WEEKDAYS, type SwimContent } from '@/model/hub/sports-class'
import type { HubItem } from '@/model/hub/hub-items'
import { pickByLocale } from '@/model/text/bilingual'

const DAY_NAMES = {
  1: 'hubDetail.monday',
  2: 'hubDetail.tuesday',
  3: 'hubDetail.wednesday',
  4: 'hubDetail.thursday',
  5: 'hubDetail.friday',
  6: 'hubDetail.saturday',
  7: 'hubDetail.sunday',
} as const

export function hubDisplayTitle({ title, title_en }: HubItem): string {
  return pickByLocale(toText(title), toText(title_en), getAppLocale())
}

export function buildSwimFeeItems({ operatingYears, registrationFee, bookFee }: SwimContent) {
  // Typed as "8年"; the English caption says "Years" already.
  const years = localText([operatingYears, operatingYears.replace(/\s*年$/, '')])
  return [
    { icon: '📅', label: t('hubDetail.years'), value: years },
    { icon: '📝', label: t('hubDetail.registrationFee'), value: registrationFee },
    { icon: '📚', label: t('hubDetail.bookFee'), value: bookFee },
  ].filter(({ value }) => value)
}

/** From Monday to Sunday, and within a day in the order of the schedule. */
export function buildSwimScheduleDayRows({ courseSchedule }: SwimContent) {
  return COURSE_WEEKDAYS.flatMap(({ key: day }) =>
    courseSchedule.flatMap(({ time, dayActivities: { [day]: activity } }) =>
      activity ? { dayLabel: t(DAY_NAMES[day]), time: scheduleTimeDisplay(time), activity } : [],
    ),
  )
}

export function reviewScoreLabel(rating: number): string {
  if (rating >= 4.8) return t('hubDetail.scoreExcellent')
  if (rating >= 4.5) return t('hubDetail.scoreGreat')
  if (rating >= 4) return t('hubDetail.scoreGood')
  return t(rating >= 3 ? 'hubDetail.scoreFair' : 'hubDetail.scoreLow')
}
