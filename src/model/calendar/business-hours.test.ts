import { describe, expect, it } from 'vitest'
import { calendarDateKey } from '@/base/dates'
import {
  buildBusinessHoursLines,
  computeBusinessOpenStatus,
  formatBusinessHoursText,
  formatWeekdayRanges,
  normalizeBusinessHours,
  normalizeDateKeyList,
} from './business-hours'
import {
  clockTimeToMinutes,
  joinScheduleTimeRange,
  normalizeClockTime,
  parseScheduleTimeRange,
  scheduleTimeDisplay,
} from './clock-time'

describe('clock times', () => {
  it('are held to a day', () => {
    expect(['9:05', ' 25:70 ', '9.05', '09:5', null].map(normalizeClockTime)).toEqual(['09:05', '23:59', '', '', ''])
    expect([clockTimeToMinutes('10:30'), clockTimeToMinutes('x')]).toEqual([630, 0])
  })

  it.each([
    ['9:05-10:30', '09:05', '10:30', '09.05-10.30'],
    ['09:05 ~ 10:30', '09:05', '10:30', '09.05-10.30'],
    ['9:05至10:30', '09:05', '10:30', '09.05-10.30'],
    ['9:05', '09:05', '', '09.05'],
    ['上午 9:00 起', '', '', '上午 9.00 起'],
  ])('reads the span %s', (text, start, end, shown) => {
    expect(parseScheduleTimeRange(text)).toEqual({ start, end })
    expect(scheduleTimeDisplay(text)).toBe(shown)
    expect(joinScheduleTimeRange(end, start)).toBe([end, start].filter(Boolean).join('-'))
  })
})

describe('business hours', () => {
  it('read a schedule, an old text or nothing, and their own result unchanged', () => {
    expect(normalizeBusinessHours(null)).toEqual({
      workDays: ['mon', 'tue', 'wed', 'thu', 'fri'],
      restDays: ['sat', 'sun'],
      openTime: '09:00',
      closeTime: '18:00',
      fridayHours: { enabled: false, openTime: '09:00', closeTime: '18:00' },
      closedDates: [],
      openOverrideDates: [],
    })
    const stored = { workDays: ['fri', 'x', 'fri'], openTime: '8:00', closedDates: ['2026-05-02', '2026-05-01', 'May'] }
    expect(normalizeBusinessHours(stored)).toMatchObject({
      workDays: ['fri'],
      restDays: [],
      fridayHours: { enabled: true, openTime: '08:00', closeTime: '18:00' },
      closedDates: ['2026-05-01', '2026-05-02'],
    })
    expect(normalizeBusinessHours({ fridayHours: { enabled: false } }).fridayHours.enabled).toBe(true)
    for (const value of [null, stored, [], { workDays: 'mon', fridayHours: 3 }]) {
      const once = normalizeBusinessHours(value, 'daily 10:00 - 20:00')
      expect(normalizeBusinessHours(once)).toEqual(once)
    }
    const dates = Array.from({ length: 130 }, (_, i) => calendarDateKey(new Date(2026, 0, 1 + i)))
    expect(normalizeDateKeyList([...dates].reverse())).toEqual(dates.slice(-120))
  })

  it.each([
    [['mon', 'tue', 'wed', 'thu', 'fri', 'sat', 'sun'], '周一至周日休息'],
    [[], '周一至周五 09:00-18:00'],
  ])('without a working day, and %j at rest, are %s', (restDays, text) => {
    expect(formatBusinessHoursText(normalizeBusinessHours({ workDays: [], restDays }), 'zh-Hans')).toBe(text)
  })

  it('are told in lines', () => {
    expect(formatBusinessHoursText(normalizeBusinessHours(null), 'zh-Hans')).toBe(
      '周一至周五 09:00-18:00 · 周六周日休息',
    )
    expect(formatWeekdayRanges(['sun', 'mon'], 'zh-Hans')).toEqual(['周一', '周日'])
    const hours = {
      workDays: ['sat', 'mon', 'tue', 'wed', 'fri'],
      restDays: ['sun'],
      fridayHours: { closeTime: '17:00' },
      closedDates: ['2020-05-01', '2099-05-01'],
    }
    expect(buildBusinessHoursLines(normalizeBusinessHours(hours), 'zh-Hans')).toEqual([
      '周一至周三、周六 09:00-18:00',
      '周五 09:00-17:00',
      '周日休息',
      '日历休息1天',
    ])
    expect(buildBusinessHoursLines(normalizeBusinessHours({ ...hours, fridayHours: {} }), 'en')).toEqual([
      'Mon-Wed, Fri & Sat 09:00-18:00',
      'Sun closed',
      '1 closed calendar day(s)',
    ])
  })

  // 1 May 2026 is a Friday
  const at = (day: number, time: string) => new Date(`2026-05-${String(day).padStart(2, '0')}T${time}:00+08:00`)
  const night = { openTime: '18:00', closeTime: '02:00' }
  const marked = {
    restDays: ['sat'],
    closedDates: ['2026-05-04', '2026-05-05'],
    openOverrideDates: ['2026-05-02', '2026-05-05'],
  }

  it.each([
    ['the first minute', null, at(4, '09:00'), true],
    ['the last minute', null, at(4, '18:00'), false],
    ['a rest day', null, at(2, '12:00'), false],
    ['an old text', '09:00-21:00', at(4, '20:59'), true],
    ['Friday hours', { fridayHours: { closeTime: '12:00' } }, at(1, '13:00'), false],
    ['late at night', night, at(5, '23:00'), true],
    ['after midnight', night, at(5, '01:30'), true],
    ['the end of the night', night, at(5, '02:00'), false],
    ['before the night', night, at(5, '17:59'), false],
    ['all day', { openTime: '08:00', closeTime: '08:00' }, at(5, '03:00'), true],
    ['a closed date', marked, at(4, '12:00'), false],
    ['a closed date that is open after all', marked, at(5, '12:00'), true],
    ['a rest day that is open after all', marked, at(2, '12:00'), true],
  ])('know whether it is open: %s', (_, hours, moment, isOpen) => {
    expect(computeBusinessOpenStatus(normalizeBusinessHours(hours, hours), moment, 'en').isOpen).toBe(isOpen)
  })
})
