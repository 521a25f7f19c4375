import { calendarDateKey, daysOfMonth, daysSinceMonday } from '@/base/dates'
import { toList, toText } from '@/base/fields'
import type { AppLocale } from '@/locale/lookup'
import { resolveInstitutionRegion, type InstitutionRecord } from '../institution/institution'
import { pickByLocale } from '../text/bilingual'
import { applyCalendarMarkToDayCell, NO_MARKING, type DayMarking } from './day-marking'
import type { EnrollmentCalendar } from './special-dates'

/** One place in the calendar's weeks. A blank one has no date, no flag and no text. */
export interface SchoolDayCell extends DayMarking {
  isEmpty: boolean
  /** "2026-07-01"; for a blank cell a key of its own. */
  dateKey: string
  year: number
  /** 1 to 12 */
  month: number
  day: number
  isWeekend: boolean
  holidayZh: string
  holidayEn: string
  isSelected: boolean
  isToday: boolean
}

/** The fields of an institution that its calendar is read from. */
export interface SchoolCalendarFields extends Pick<InstitutionRecord, 'regionKey' | 'region' | 'regionDisplay'> {
  enrollmentCalendar?: EnrollmentCalendar
  /** First days of new classes ("03-09"). */
  birthdayDates?: unknown
}

interface Holiday {
  zh: string
  en: string
  /** Lessons go on elsewhere. */
  onlyInFederalTerritories?: true
}

/** The Islamic feasts of 2027 stand on the days that are expected for Malaysia. */
const PUBLIC_HOLIDAYS: Readonly<Record<string, Holiday>> = {
  '2026-01-01': { zh: '元旦', en: "New Year's Day" },
  '2026-02-01': { zh: '联邦直辖区日 / 大宝森节', en: 'Federal Territory Day / Thaipusam' },
  '2026-02-02': { zh: '大宝森节次日', en: 'Thaipusam Holiday' },
  '2026-02-17': { zh: '农历新年', en: 'Chinese New Year' },
  '2026-02-18': { zh: '农历新年第二天', en: 'Chinese New Year Holiday' },
  '2026-03-20': { zh: '开斋节', en: 'Eid al-Fitr' },
  '2026-03-21': { zh: '开斋节第二天', en: 'Eid al-Fitr Holiday' },
  '2026-03-23': { zh: '开斋节补假', en: 'Eid al-Fitr Additional Holiday' },
  '2026-05-01': { zh: '劳动节', en: 'Labour Day' },
  '2026-05-27': { zh: '宰牲节', en: 'Eid al-Adha' },
  '2026-05-28': { zh: '宰牲节第二天', en: 'Eid al-Adha Holiday' },
  '2026-05-31': { zh: '卫塞节', en: 'Wesak Day' },
  '2026-06-01': { zh: '国家元首诞辰', en: "King's Birthday" },
  '2026-06-17': { zh: '回历新年', en: 'Awal Muharram' },
  '2026-08-25': { zh: '先知穆罕默德诞辰', en: "Prophet Muhammad's Birthday" },
  '2026-08-31': { zh: '国庆日', en: 'National Day' },
  '2026-09-16': { zh: '马来西亚日', en: 'Malaysia Day' },
  '2026-11-08': { zh: '屠妖节', en: 'Deepavali' },
  '2026-11-09': { zh: '屠妖节次日', en: 'Deepavali Holiday' },
  '2026-12-25': { zh: '圣诞节', en: 'Christmas Day' },
  '2027-01-01': { zh: '元旦', en: "New Year's Day" },
  '2027-01-22': { zh: '大宝森节', en: 'Thaipusam' },
  '2027-02-01': { zh: '联邦直辖区日', en: 'Federal Territory Day', onlyInFederalTerritories: true },
  '2027-02-06': { zh: '农历新年', en: 'Chinese New Year' },
  '2027-02-07': { zh: '农历新年第二天', en: 'Chinese New Year Holiday' },
  '2027-02-08': { zh: '农历新年补假', en: 'Chinese New Year Additional Holiday' },
  '2027-03-10': { zh: '开斋节', en: 'Eid al-Fitr' },
  '2027-03-11': { zh: '开斋节第二天', en: 'Eid al-Fitr Holiday' },
  '2027-05-01': { zh: '劳动节', en: 'Labour Day' },
  '2027-05-17': { zh: '宰牲节', en: 'Eid al-Adha' },
  '2027-05-20': { zh: '卫塞节', en: 'Wesak Day' },
  '2027-06-06': { zh: '回历新年', en: 'Awal Muharram' },
  '2027-06-07': { zh: '国家元首诞辰', en: "King's Birthday" },
  '2027-06-08': { zh: '回历新年补假', en: 'Awal Muharram Additional Holiday' },
  '2027-08-15': { zh: '先知穆罕默德诞辰', en: "Prophet Muhammad's Birthday" },
  '2027-08-16': { zh: '先知穆罕默德诞辰补假', en: "Prophet Muhammad's Birthday Additional Holiday" },
  '2027-08-31': { zh: '国庆日', en: 'National Day' },
  '2027-09-16': { zh: '马来西亚日', en: 'Malaysia Day' },
  '2027-10-28': { zh: '屠妖节', en: 'Deepavali' },
  '2027-12-25': { zh: '圣诞节', en: 'Christmas Day' },
}

// School-year days by month and day, the same every year
const NON_TEACHING_DAYS = '03-06 06-29 08-24 08-25 08-26 08-27 08-28'.split(' ')
const YEAR_END_HOLIDAYS = '12-21 12-22 12-23 12-24 12-26 12-27 12-28 12-29 12-30 12-31'.split(' ')
const GRADUATION_ASSESSMENT_DAYS = [
  '01-29 01-30 03-04 03-05 04-02 04-03 04-29 04-30 05-28 05-29 06-25 06-26',
  '07-23 07-24 08-20 08-21 09-24 09-25 10-22 10-23 11-19 11-20 12-17 12-18',
].flatMap(half => half.split(' '))
const NEW_CLASS_DAYS = '01-05 02-03 03-09 04-06 05-04 06-02 06-30 07-27 09-01 10-26 11-23'.split(' ')

/** First and last day of each camp by month and day, the same every year. Those of winter cross New Year's Day. */
const WINTER_CAMPS = ['12-29 01-23', '01-26 02-20']
const SUMMER_CAMPS = ['06-01 06-26', '07-06 07-31', '08-03 08-28']

/** The camps of this or the coming season: winter ones from October to February. */
export function campPeriods(now: Date): { season: 'winter' | 'summer'; periods: { start: Date; end: Date }[] } {
  const [year, month] = [now.getFullYear(), now.getMonth()]
  const isWinter = month >= 9 || month <= 1
  const newYear = month >= 9 ? year + 1 : year
  const dayOf = (monthDay: string) => {
    const [campMonth = 0, day] = monthDay.split('-').map(Number)
    return new Date(campMonth === 12 ? newYear - 1 : newYear, campMonth - 1, day)
  }
  return {
    season: isWinter ? 'winter' : 'summer',
    periods: (isWinter ? WINTER_CAMPS : SUMMER_CAMPS).map(camp => {
      const [start = '', end = ''] = camp.split(' ')
      return { start: dayOf(start), end: dayOf(end) }
    }),
  }
}

/** "12月29日" or "Dec 29" */
export function monthDayText(month: number, day: number, locale: AppLocale): string {
  return new Date(2000, month - 1, day).toLocaleDateString(locale, { month: 'short', day: 'numeric' })
}

/** "12月29日 - 1月23日" */
export function daySpanText(start: Date, end: Date, locale: AppLocale): string {
  return [start, end].map(date => monthDayText(date.getMonth() + 1, date.getDate(), locale)).join(' - ')
}

/** "03-09" */
function monthDayKey(month: number, day: number): string {
  return [month, day].map(part => String(part).padStart(2, '0')).join('-')
}

export function getPublicHoliday(dateKey: string): Holiday | null {
  return PUBLIC_HOLIDAYS[dateKey] ?? null
}

const FEDERAL_TERRITORIES = /吉隆坡|布城|纳闽|Kuala Lumpur|Putrajaya|Labuan/i

function isFederalTerritory(institution: SchoolCalendarFields): boolean {
  const region = resolveInstitutionRegion(institution)
  return !region || FEDERAL_TERRITORIES.test(region)
}

export function isNonTeachingDay(month: number, day: number): boolean {
  return NON_TEACHING_DAYS.includes(monthDayKey(month, day))
}

export function isYearEndHoliday(month: number, day: number): boolean {
  return YEAR_END_HOLIDAYS.includes(monthDayKey(month, day))
}

function isGraduationAssessmentDay(month: number, day: number): boolean {
  return GRADUATION_ASSESSMENT_DAYS.includes(monthDayKey(month, day))
}

/** The days on which new classes begin, as "03-09": the institution's own, else the usual ones. */
export function newClassMonthDays(institution: SchoolCalendarFields | null | undefined): Set<string> {
  const own = toList(institution?.birthdayDates)
  return new Set((own.length ? own : NEW_CLASS_DAYS).map(toText).filter(key => /^\d{2}-\d{2}$/.test(key)))
}

const BLANK_CELL: Omit<SchoolDayCell, 'dateKey'> = {
  ...NO_MARKING,
  isEmpty: true,
  year: 0,
  month: 0,
  day: 0,
  isWeekend: false,
  holidayZh: '',
  holidayEn: '',
  isSelected: false,
  isToday: false,
}

function padCells(cells: SchoolDayCell[], length: number, keyPrefix: string): void {
  while (cells.length < length) cells.push({ ...BLANK_CELL, dateKey: keyPrefix + cells.length })
}

const wholeWeeks = (cells: SchoolDayCell[]) => Math.ceil(cells.length / 7) * 7

/** Makes the cells of one calendar view. */
function dayCellBuilder(
  institution: SchoolCalendarFields | null | undefined,
  selectedDateKey: string | null | undefined,
  now: Date | number,
  locale: AppLocale,
): (date: Date) => SchoolDayCell {
  const today = calendarDateKey(now)
  const newClassDays = newClassMonthDays(institution)
  const hasTerritoryDays = isFederalTerritory(institution ?? {})
  const say = (chinese = '', english = '') => pickByLocale(chinese, english, locale)
  return date => {
    const dateKey = calendarDateKey(date)
    const month = date.getMonth() + 1
    const day = date.getDate()
    const isWeekend = daysSinceMonday(date) >= 5
    const listed = getPublicHoliday(dateKey)
    const holiday = listed?.onlyInFederalTerritories && !hasTerritoryDays ? null : listed
    const flags = {
      isHoliday: holiday !== null,
      isHolidayWeekend: holiday !== null && isWeekend,
      isNonTeachingDay: isNonTeachingDay(month, day),
      isYearEndHoliday: isYearEndHoliday(month, day),
      isGraduationAssessment: isGraduationAssessmentDay(month, day),
      isBirthday: newClassDays.has(monthDayKey(month, day)),
    }
    const cell: SchoolDayCell = {
      ...BLANK_CELL,
      ...flags,
      isEmpty: false,
      dateKey,
      year: date.getFullYear(),
      month,
      day,
      isWeekend,
      holidayZh: holiday?.zh ?? '',
      holidayEn: holiday?.en ?? '',
      labelText:
        (flags.isYearEndHoliday && say('年底假期', 'Year-end holiday')) ||
        (flags.isGraduationAssessment && say('结业测评', 'End of Intake')) ||
        (flags.isNonTeachingDay && say('非教学日', 'Non Teaching Day')) ||
        (flags.isBirthday && say('新开课程', 'New Intake')) ||
        say(holiday?.zh, holiday?.en),
      isSelected: dateKey === selectedDateKey,
      isToday: dateKey === today,
    }
    return applyCalendarMarkToDayCell(cell, institution, locale)
  }
}

/** Today and the 30 days after it, in whole weeks. */
export function buildSchoolCalendarRange(
  selectedDateKey: string | null | undefined,
  institution: SchoolCalendarFields | null | undefined,
  now: Date | number,
  locale: AppLocale,
): { cells: SchoolDayCell[]; rangeTitle: string } {
  const today = new Date(now)
  const dates = Array.from({ length: 31 }, (_, i) => {
    return new Date(today.getFullYear(), today.getMonth(), today.getDate() + i)
  })
  const cells: SchoolDayCell[] = []
  padCells(cells, daysSinceMonday(today), 'empty_')
  cells.push(...dates.map(dayCellBuilder(institution, selectedDateKey, now, locale)))
  padCells(cells, wholeWeeks(cells), 'empty_t_')
  return { cells, rangeTitle: daySpanText(dates[0]!, dates.at(-1)!, locale) }
}

/** A month in six weeks; 14 is February of the next year. */
export function buildSchoolCalendarMonth(
  year: number,
  month: number,
  selectedDateKey: string | null | undefined,
  institution: SchoolCalendarFields | null | undefined,
  now: Date | number,
  locale: AppLocale,
): { cells: SchoolDayCell[]; title: string } {
  const dates = daysOfMonth(year, month)
  const cells: SchoolDayCell[] = []
  padCells(cells, daysSinceMonday(new Date(year, month - 1, 1)), `m_empty_${year}_${month}_`)
  cells.push(...dates.map(dayCellBuilder(institution, selectedDateKey, now, locale)))
  padCells(cells, wholeWeeks(cells), `m_empty_t_${year}_${month}_`)
  padCells(cells, 42, `m_empty_42_${year}_${month}_`)
  return { cells, title: dates[0]!.toLocaleDateString(locale, { year: 'numeric', month: 'long' }) }
}
