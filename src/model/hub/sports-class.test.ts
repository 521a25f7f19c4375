import { describe, expect, it } from 'vitest'
import { normalizeBusinessHours } from '../calendar/business-hours'
import { normalizeSwimContent, normalizeSwimScheduleRow } from './sports-class'
import {
  buildSwimCardPriceFields,
  buildSwimOfferBarText,
  buildSwimPriceRowPrice,
  buildSwimPriceText,
  formatCourseScheduleRow,
  swimAgeRangeText,
  swimClassCountText,
  swimPriceSummaryText,
  swimSavingsAmount,
} from './sports-class-texts'

const older = {
  intro: 'gone',
  phone: '60123',
  priceRm: ' 899 ',
  pricePerSessions: '2次',
  priceWeeklySessions: '4次',
  ageMin: 12,
  ageMax: '6',
  classMinCount: 6,
  classMaxCount: '25人',
  courseSchedule: [
    { time: '', activity: 'x' },
    { time: '09:00-10:30', activity: '体能' },
  ],
  homeImages: ['a.jpg', 'b.jpg', 'c.jpg'],
  businessHoursSchedule: { workDays: ['sat'], openTime: '9:00' },
  enrollmentCalendar: { enabled: true, marks: { '2026-05-01': 'public_holiday' } },
}

describe('the content of a fitness class', () => {
  it.each([{ stored: older }, { stored: null }, { stored: 'x' }, { stored: { rating: 'abc', galleryLabels: {} } }])(
    'stays as it is once it is normalised: $stored',
    ({ stored }) => {
      // Default hours have Friday switched off, and stored ones have it on whenever it is a working day.
      const content = { ...normalizeSwimContent(stored), businessHoursSchedule: normalizeBusinessHours({}) }
      expect(normalizeSwimContent(structuredClone(content))).toEqual(content)
    },
  )

  it('reads what earlier versions stored, and keeps what it does not know', () => {
    const content = normalizeSwimContent(older)
    expect(content).toMatchObject({
      phone: '60123',
      priceCurrentRm: '899',
      pricePerSessions: '1',
      priceWeeklySessions: '4',
      ageMin: 6,
      classMinCount: '6',
      classMaxCount: '20',
      homeImages: ['a.jpg', 'b.jpg'],
      rating: 5,
    })
    expect(content).not.toHaveProperty('intro')
    expect(content.courseSchedule).toHaveLength(1)
  })
})

it.each([
  [{ priceOriginalRm: '1,099', priceRm: '899' }, '原价 RM 1,099 现价 RM 899 立省 RM 200'],
  [{ priceOriginalRm: '899', priceCurrentRm: '1099' }, '原价 RM 899 现价 RM 1099'],
  [{ priceOriginalRm: '899', priceTotalWeeks: '8周' }, '原价 RM 899 共8周'],
  [{ bookFee: '50' }, ''],
])('prices %j read "%s"', (content, text) => {
  expect(buildSwimPriceText(content, 'zh-Hans')).toBe(text)
})

it('writes the lines of a card', () => {
  const content: object = { ...older, priceOriginalRm: '1099', bookFee: '50' }
  expect([
    buildSwimOfferBarText(content, 'zh-Hans'),
    buildSwimPriceRowPrice(content, 'zh-Hans'),
    swimAgeRangeText(content, 'zh-Hans'),
    swimAgeRangeText({ ageMin: 2, ageMax: 6 }, 'zh-Hans'),
    swimAgeRangeText({ ageMin: 5 }, 'zh-Hans'),
    buildSwimPriceRowPrice({ priceCurrentRm: '899' }, 'zh-Hans'),
    buildSwimPriceRowPrice({ ...content, priceNote: '' }, 'zh-Hans'),
    swimClassCountText(content, 'zh-Hans'),
    swimPriceSummaryText({ bookFee: '50', registrationFee: '20' }),
  ]).toEqual([
    '原价 RM 1099 每周4次',
    '早鸟价限时优惠 限 RM 899',
    '适合年龄:6岁',
    '',
    '',
    '限 RM 899',
    '限 RM 899',
    '6-20人',
    '书本费 50',
  ])
  expect(buildSwimCardPriceFields({ content }, 'en')).toMatchObject({
    swimOfferBarText: 'Was RM 1099 · 4x a week',
    swimPriceRowPrice: 'Early bird RM 899',
    swimAgeChip: 'Ages 6',
    swimPriceRowCount: '6-20 Pax',
  })
})

it.each([
  ['10.1', '9.9', 0.2],
  ['100', '', null],
  ['1.0.0', '1', null],
])('%s instead of %s saves %s', (listPrice, currentPrice, saving) => {
  expect(swimSavingsAmount(listPrice, currentPrice)).toBe(saving)
})

it('gives a text for all days to the days that have none of their own', () => {
  const row = { time: ' 09:00-10:30', activity: '体能', sharedDays: [3, 1, 9], dayActivities: { 3: '篮球', 5: '足球' } }
  expect(normalizeSwimScheduleRow(row)).toMatchObject({ sharedDays: [1, 3], dayActivities: { 1: '体能', 3: '篮球' } })
  expect(formatCourseScheduleRow(normalizeSwimScheduleRow(row))).toBe('09.00-10.30 周一:体能 周三:篮球')
})
