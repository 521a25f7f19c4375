import { describe, expect, it } from 'vitest'
import { calendarDateKey } from '@/base/dates'
import { buildMapSearchUrl, mapAddressOf } from '../institution/map-links'
import { withoutChineseInEnglish } from '../text/bilingual'
import { normalizeBusinessHours } from './business-hours'
import {
  buildSchoolCalendarMonth,
  buildSchoolCalendarRange,
  campPeriods,
  daySpanText,
  newClassMonthDays,
} from './school-calendar'
import {
  buildCalendarLegendItems,
  buildEnrollmentCalendarMonth,
  deriveBusinessHoursFromCalendar,
  filterCalendarMarks,
  mergeClosedDatesIntoCalendar,
  normalizeEnrollmentCalendar,
  parseCalendarMark,
} from './special-dates'

const marks = {
  '2026-05-01': 'public_holiday',
  '2026-06-01': 'custom:Open day',
  ' 2026-06-02 ': 'nonsense',
  soon: 'year_end',
}

describe('special dates', () => {
  it('always have the day off among their tags', () => {
    const tags = (value: object) => normalizeEnrollmentCalendar(value).activeTags
    expect(tags({})).toEqual(['year_end'])
    expect(tags({ enabled: true, activeTags: ['end_intake', 'x'] })).toEqual(['year_end', 'end_intake'])
    expect(tags({ activeTags: ['end_intake', 'year_end'] })).toEqual(['end_intake', 'year_end'])
  })

  it('read their own result unchanged, and share nothing with what was read', () => {
    const stored = {
      enabled: 1,
      marks,
      tagLabels: { year_end: { zh: '年底假期', en: 'Holidays' }, new_intake: '开班' },
      tagBusinessStatus: { new_intake: ' closed ', year_end: 'maybe' },
    }
    const calendar = normalizeEnrollmentCalendar(stored)
    expect(calendar).toMatchObject({
      enabled: false,
      marks: { '2026-05-01': 'public_holiday', '2026-06-01': 'custom:Open day', '2026-06-02': 'nonsense' },
      tagLabels: { year_end: { zh: '休息日', en: 'Holidays' }, new_intake: { zh: '新开课程', en: 'New Intake' } },
      tagBusinessStatus: { new_intake: 'closed', year_end: 'closed', end_intake: 'open' },
    })
    const again = normalizeEnrollmentCalendar(calendar)
    expect(again).toEqual(calendar)
    again.tagLabels.year_end.zh = 'x'
    expect(calendar.tagLabels.year_end.zh).toBe('休息日')
  })

  it('decide which dates are closed or open out of turn', () => {
    const dates = (calendar: object) => {
      const hours = deriveBusinessHoursFromCalendar(
        normalizeEnrollmentCalendar(calendar),
        normalizeBusinessHours({ closedDates: ['2020-01-01'] }),
      )
      return [hours.closedDates, hours.openOverrideDates]
    }
    expect(dates({ marks })).toEqual([['2026-05-01'], []])
    expect(dates({ marks, tagBusinessStatus: { public_holiday: 'open' } })).toEqual([[], ['2026-05-01']])
    const sundays = { '2026-05-03': 'non_teaching', '2026-05-10': 'new_intake' }
    expect(dates({ marks: sundays })).toEqual([[], ['2026-05-10']])
  })

  it('take in the closed dates of older records', () => {
    const merge = (hours: object, calendar: unknown) =>
      mergeClosedDatesIntoCalendar(normalizeBusinessHours(hours), normalizeEnrollmentCalendar(calendar))
    const hours = { closedDates: ['2026-05-01', '2026-05-02'] }
    expect(merge(hours, { marks })).toMatchObject({
      enabled: true,
      marks: { '2026-05-01': 'public_holiday', '2026-05-02': 'year_end' },
    })
    expect(merge({}, { marks }).enabled).toBe(false)
    expect(merge(hours, null).activeTags).toEqual(['year_end'])
  })

  it('are marked by a tag or by words of their own', () => {
    const inEnglish = ['开放日 Open day', '泳池Pool', '初级班A', '停课'].map(text =>
      withoutChineseInEnglish(text, 'en'),
    )
    expect(inEnglish).toEqual(['Open day', 'Pool', '初级班A', '停课'])
    expect(withoutChineseInEnglish('林老师 Amy', 'zh-Hans')).toBe('林老师 Amy')
    expect(parseCalendarMark('custom: Open day')).toEqual({ type: 'custom', label: 'Open day' })
    expect(['custom: ', 'x'].map(parseCalendarMark)).toEqual([null, null])
    expect(Object.keys(filterCalendarMarks(marks, ['year_end']))).toEqual(['2026-06-01', 'soon'])
    const legend = buildCalendarLegendItems(
      ['end_intake'],
      normalizeEnrollmentCalendar({ tagLabels: { end_intake: { zh: '考试' } } }).tagLabels,
    )
    expect(legend).toMatchObject([
      { labelZh: '考试', labelEn: 'End of Intake', legendClass: 'calendar-legend-graduation' },
    ])
  })

  it('stand in a month of Monday weeks', () => {
    const calendar = normalizeEnrollmentCalendar({ marks: { '2026-03-31': 'custom:x' } })
    const cells = buildEnrollmentCalendarMonth(2026, 3, calendar, new Date(2026, 2, 2))
    expect([cells.length, cells.filter(cell => cell.empty).length, cells[0]!.key]).toEqual([37, 6, 'pad-2026-2-0'])
    expect(cells.find(cell => cell.today)?.day).toBe(2)
    expect(cells.at(-1)).toMatchObject({ dateKey: '2026-03-31', markClass: 'custom-mark', hasMark: true })
  })
})

describe('the school calendar', () => {
  it.each([
    [2026, '2026-12-25', '圣诞节'],
    [2026, '2026-12-24', '年底假期'],
    [2026, '2026-12-17', '结业测评'],
    [2027, '2027-02-06', '农历新年'],
    [2028, '2028-12-25', ''],
    [2026, '2026-06-29', '非教学日'],
    [2026, '2026-06-30', '新开课程'],
    [2026, '2026-06-01', '国家元首诞辰'],
  ])('labels a day of %d: %s %s', (year, dateKey, label) => {
    const { cells } = buildSchoolCalendarMonth(year, Number(dateKey.slice(5, 7)), dateKey, null, 0, 'zh-Hans')
    expect(cells.find(cell => cell.isSelected)).toMatchObject({ dateKey, labelText: label })
  })

  it.each([
    ['满家乐', true],
    ['槟城', false],
  ])('in %s Federal Territory Day is a holiday: %s', (region, isHoliday) => {
    const { cells } = buildSchoolCalendarMonth(2027, 2, '2027-02-01', { region }, 0, 'zh-Hans')
    expect(cells.find(cell => cell.isSelected)?.isHoliday).toBe(isHoliday)
  })

  it('shows a month in six weeks and a range from today in whole ones', () => {
    for (const [month, days] of [
      [2, 28],
      [3, 31],
    ] as const) {
      const { cells } = buildSchoolCalendarMonth(2026, month, '', null, 0, 'zh-Hans')
      expect([cells.findIndex(cell => !cell.isEmpty), cells.filter(cell => !cell.isEmpty).length]).toEqual([6, days])
      expect([cells.length, new Set(cells.map(cell => cell.dateKey)).size]).toEqual([42, 42])
    }
    const range = (now: Date) => buildSchoolCalendarRange('2026-03-02', null, now, 'zh-Hans')
    expect(range(new Date(2026, 2, 1, 23)).cells.findIndex(cell => cell.isToday)).toBe(6)
    const monday = range(new Date(2026, 2, 2))
    expect(monday.cells[0]).toMatchObject({ isToday: true, isSelected: true, dateKey: '2026-03-02' })
    expect([monday.cells.length, monday.rangeTitle]).toEqual([35, '3月2日 - 4月1日'])
    expect(buildSchoolCalendarRange('', null, new Date(2026, 2, 2), 'en').rangeTitle).toBe('Mar 2 - Apr 1')
  })

  it('has the same camps every year', () => {
    const camps = (now: Date) =>
      campPeriods(now).periods.map(({ start, end }) => `${calendarDateKey(start)} ${daySpanText(start, end, 'en')}`)
    expect(camps(new Date(2026, 1, 28))).toEqual(['2025-12-29 Dec 29 - Jan 23', '2026-01-26 Jan 26 - Feb 20'])
    expect(camps(new Date(2026, 2, 1))).toEqual([
      '2026-06-01 Jun 1 - Jun 26',
      '2026-07-06 Jul 6 - Jul 31',
      '2026-08-03 Aug 3 - Aug 28',
    ])
    expect(camps(new Date(2026, 11, 27))).toEqual(['2026-12-29 Dec 29 - Jan 23', '2027-01-26 Jan 26 - Feb 20'])
  })

  it("gives way to the institution's own calendar", () => {
    const institution = {
      enrollmentCalendar: normalizeEnrollmentCalendar({ enabled: true, marks }),
      birthdayDates: ['3-9', ' 03-10 '],
    }
    const day = (month: number, dateKey: string) =>
      buildSchoolCalendarMonth(2026, month, dateKey, institution, 0, 'zh-Hans').cells.find(cell => cell.isSelected)
    expect(day(5, '2026-05-01')).toMatchObject({
      isHoliday: true,
      labelText: '公共节假日',
      enrollmentMarkClass: 'holiday',
    })
    expect(day(6, '2026-06-01')).toMatchObject({ isHoliday: false, isCustomMark: true, labelText: 'Open day' })
    expect(day(12, '2026-12-24')).toMatchObject({ isYearEndHoliday: false, labelText: '' })
    expect(day(14, '2027-02-06')).toMatchObject({ isHoliday: false, labelText: '' })
    expect([...newClassMonthDays(institution)]).toEqual(['03-10'])
  })
})

it('links an address to a map app', () => {
  expect(buildMapSearchUrl(2, '满家乐 & KL')).toMatch(/baidu.*=%E6%BB%A1%E5%AE%B6%E4%B9%90%20%26%20KL$/)
  expect(buildMapSearchUrl(7, 'KL\ud83d')).toBe(buildMapSearchUrl(0, 'KL'))
  const at = (address: string) => mapAddressOf({ address, region: '吉隆坡满家乐' })
  expect([at('8 Jalan Kiara'), at('8 Jalan Kiara, KUALA LUMPUR'), at('')]).toEqual([
    '8 Jalan Kiara, Kuala Lumpur',
    '8 Jalan Kiara, KUALA LUMPUR',
    '吉隆坡满家乐',
  ])
})
