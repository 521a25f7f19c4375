import { expect, test } from 'vitest'
import { normalizeBusinessHours } from './business-hours'
import { paintCalendarDay, toggleWorkDay, withoutMarksOfMonth, withTagSettings } from './calendar-edits'
import { normalizeEnrollmentCalendar } from './special-dates'

test('a Friday that is switched off and on keeps its times, or takes the usual ones', () => {
  const off = toggleWorkDay(normalizeBusinessHours({ fridayHours: { closeTime: '12:00' } }), 'fri')
  expect(off).toMatchObject({ restDays: ['fri'], fridayHours: { enabled: false, closeTime: '12:00' } })
  expect(toggleWorkDay(off, 'fri')).toMatchObject({ restDays: [], fridayHours: { enabled: true, closeTime: '12:00' } })
  expect(toggleWorkDay(off, 'fri', true).fridayHours.closeTime).toBe('18:00')
})

const marks = { '2026-01-05': 'new_intake', '2026-01-06': 'custom:校庆', '2026-10-01': 'year_end' }
const calendar = normalizeEnrollmentCalendar({ marks, activeTags: ['new_intake'] })

test('a brush replaces another mark, takes its own away, and comes into use', () => {
  const painted = paintCalendarDay(calendar, '2026-01-05', 'public_holiday')
  expect(painted).toMatchObject({ enabled: true, marks: { '2026-01-05': 'public_holiday' } })
  expect(painted.activeTags).toContain('public_holiday')
  expect(paintCalendarDay(painted, '2026-01-05', 'public_holiday').marks).not.toHaveProperty('2026-01-05')
})

test('clearing a month takes its custom marks too; dropping a tag leaves them', () => {
  expect(Object.keys(withoutMarksOfMonth(calendar, 2026, 1).marks)).toEqual(['2026-10-01'])
  expect(Object.keys(withTagSettings(calendar, { ...calendar, activeTags: [] }).marks)).toEqual([
    '2026-01-06',
    '2026-10-01',
  ])
})
