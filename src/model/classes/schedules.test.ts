/*
 * Tests timetables from typed text to what a page shows: weekday ranges, rows, the week table,
 * photos, and the choice between a class's own schedule and a template. Raw input goes through the
 * normalising functions first, and their results feed the display and resolving functions. Several
 * cases normalise a result a second time and expect no change, since saved data is read again in
 * the same way.
 */
import { describe, expect, it } from 'vitest'
import type { AppLocale } from '@/locale/lookup'
import { normalizeScheduleImageFields, scheduleImageForLang } from './schedule-images'
import {
  buildScheduleRowFromForm,
  cleanScheduleActivityText,
  formatWeekdaySetLabel,
  normalizeScheduleRow,
  parseLeadingWeekdayRange,
  scheduleRowHasContent,
  type ScheduleWeekday,
} from './schedule-rows'
import { buildScheduleWeekTable } from './schedule-table'
import {
  defaultScheduleLabel,
  normalizeSchedule,
  normalizeScheduleLibrary,
  normalizeScheduleTemplate,
  resolveClassSchedule,
  resolveUniversalSchedule,
  scheduleDisplayRows,
  setUniversalSchedule,
  uniqueScheduleLabel,
} from './schedules'

const week = [1, 2, 3, 4, 5]

describe('typed weekdays', () => {
  // A range counts at the start of the text, or anywhere in the first of several lines, which is
  // then dropped whole: "mornings" is lost. Fri-Mon runs backwards and gives no days, so the text
  // stays as typed. "Common-friends" holds "mon" and "fri", but not as whole words.
  it.each([
    ['Mon-Fri: Phonics', week, 'Phonics'],
    ['周二至周四 自然拼读', [2, 3, 4], '自然拼读'],
    ['周二 ~ 周四：自然拼读', [2, 3, 4], '自然拼读'],
    ['tue.–THU', [2, 3, 4], ''],
    ['Tue-Thu mornings\n\nReading\nWriting', [2, 3, 4], 'Reading\nWriting'],
    ['Fri-Mon: Club', null, 'Fri-Mon: Club'],
    ['Common-friends club\nGames', null, 'Common-friends club\nGames'],
    ['Reading Mon-Wed', null, 'Reading Mon-Wed'],
    ['', null, ''],
  ])('in %j', (text, sharedDays, activity) => {
    expect(parseLeadingWeekdayRange(text)).toEqual({ sharedDays, activity })
  })

  it('are named in short', () => {
    // The order given doesn't matter: 4, 2, 3 is sorted to 2, 3, 4, and as 4 - 2 equals the count
    // less one, it is named as a range. For 1, 3, 5 the difference is 4 and not 2, so the days are
    // listed.
    const names = (locale: AppLocale) =>
      ([[1, 3, 5], [4, 2, 3], week, [2], []] as ScheduleWeekday[][]).map(days => formatWeekdaySetLabel(days, locale))
    expect(names('zh-Hans')).toEqual(['周一、周三、周五', '周二至周四', '周一至周五', '周二', ''])
    expect(names('en')).toEqual(['Mon, Wed, Fri', 'Tue–Thu', 'Mon–Fri', 'Tue', ''])
  })
})

describe('timetable rows', () => {
  // Days in the text apply only while all five are shared. '2' and 1 are a choice, so "Mon-Fri:"
  // is cut off but ignored; after "Mon-Fri:" all five still stand, so "Tue-Thu:" counts next. A
  // range with nothing after it remains as the activity. Texts for single days are dropped on
  // shared days, and fold into the shared ones when they differ only in case or spaces.
  it.each([
    ['days at the start of the activity', { activity: '周二至周四 阅读' }, [2, 3, 4], '阅读', {}],
    ['days that were chosen', { activity: 'Mon-Fri: Art', sharedDays: ['2', 1] }, [1, 2], 'Art', {}],
    ['days alone', { activity: 'Tue-Thu' }, [2, 3, 4], 'Tue-Thu', {}],
    ['days named twice', { activity: 'Mon-Fri: Tue-Thu: Art' }, [2, 3, 4], 'Art', {}],
    [
      'the same text day by day',
      { activity: 'English', sharedDays: [1, 2], dayActivities: { 4: 'english ' } },
      [1, 2, 4],
      'English',
      {},
    ],
    [
      'other texts day by day',
      { activity: 'A', sharedDays: [1], dayActivities: { 1: 'B', 3: 'C', 4: ' ' } },
      [1],
      'A',
      { 3: 'C' },
    ],
    ['nothing', null, week, '', {}],
  ])('keep %s, and stay the same when read again', (_, stored, sharedDays, activity, dayActivities) => {
    const row = normalizeScheduleRow(stored)
    expect(row).toMatchObject({ sharedDays, activity })
    expect(row.dayActivities).toEqual(dayActivities)
    expect(normalizeScheduleRow(row)).toEqual(row)
  })

  it('come out of the form', () => {
    // An empty day list means that no day is shared, not that all are, so "Art" has no day to
    // belong to and is dropped, while Tuesday's own text stays.
    const form = {
      timeStart: '9:00',
      timeEnd: '10:30',
      activity: 'Art',
      sharedDays: [],
      dayActivities: { 2: ' Music ' },
    }
    const row = buildScheduleRowFromForm(form)
    expect(row).toMatchObject({ time: '09:00-10:30', activity: '', dayActivities: { 2: 'Music' } })
    expect([scheduleRowHasContent(row), scheduleRowHasContent(normalizeScheduleRow({ time: ' ' }))]).toEqual([
      true,
      false,
    ])
    expect(cleanScheduleActivityText(' A  b \r\n\n c ')).toBe('A b\nc')
  })

  it('merge neighbouring days with the same text in the week table', () => {
    const row = {
      time: '9:00-10:00',
      sharedDays: [1, 2, 4],
      activity: '阅读',
      activityEn: 'Reading',
      dayActivities: { 3: 'Art' },
    }
    // `{}` and null become rows without content, which the table leaves out, so `more` is empty.
    const [line, ...more] = buildScheduleWeekTable([row, {}, null].map(normalizeScheduleRow), 'en')
    expect([line!.timeLabel, more]).toEqual(['09.00-10.00', []])
    expect(line!.displayGroups.map(group => `${group.label} ${group.text} ${group.span}`)).toEqual([
      'Mon–Tue Reading 2',
      'Wed Art 1',
      'Thu Reading 1',
      'Fri — 1',
    ])
  })
})

describe('timetable photos', () => {
  it('belong to one language each', () => {
    // A photo under the older name is taken as the Chinese one, and its focus is clamped to 0–100
    // percent.
    const older = normalizeScheduleImageFields({ scheduleImage: ' a.jpg ', scheduleImageFocus: { x: 0, y: 140 } })
    expect(older).toMatchObject({
      scheduleImageZh: 'a.jpg',
      scheduleImageZhFocus: { x: 0, y: 100 },
      scheduleImageEn: '',
    })
    // Pictures are compared by key alone, so the repeated English photo isn't taken for a Chinese
    // one although only one of the two has an `updatedAt`.
    const english = { scheduleImageEn: { key: 'e.jpg', updatedAt: '5' }, scheduleImage: { key: 'e.jpg' } }
    const fields = normalizeScheduleImageFields(english)
    expect([fields.scheduleImageZh, fields.scheduleImageEn]).toEqual(['', { key: 'e.jpg', updatedAt: 5 }])
    for (const once of [older, fields]) expect(normalizeScheduleImageFields(once)).toEqual(once)
    expect(scheduleImageForLang({ ...fields, scheduleImageEn: 'new.jpg' }, 'zh')).toBe('')
  })
})

describe('schedules', () => {
  // The first row has no time, so simple mode has to take its time from the second.
  const rows = [{ time: '' }, { time: '9:00', activity: 'Art' }]

  it('read their own result unchanged', () => {
    for (const raw of [
      null,
      { scheduleMode: 'simple', schedule: rows },
      { scheduleEntryMode: 'image', scheduleImageEn: 'e' },
    ]) {
      const schedule = normalizeSchedule(raw)
      expect(normalizeSchedule(schedule)).toEqual(schedule)
      const template = normalizeScheduleTemplate(raw, '课程表 1')
      // Without a stored key, one is made from the label, with spaces as underscores, and four
      // characters of the clock. The second reading keeps that key and doesn't make a new one.
      expect(template.key).toMatch(/^sch_课程表_1_\w{4}$/)
      expect(normalizeScheduleTemplate(template)).toEqual(template)
    }
    // Without a photo a class falls back to manual entry, while a template stays in image mode.
    expect(normalizeSchedule({ scheduleEntryMode: 'image' }).scheduleEntryMode).toBe('manual')
    expect(normalizeScheduleTemplate({ scheduleEntryMode: 'image' }).scheduleEntryMode).toBe('image')
    // Simple mode shows the time alone, so "Art" is left out.
    expect(scheduleDisplayRows(normalizeSchedule({ scheduleMode: 'simple', schedule: rows }))).toEqual([
      normalizeScheduleRow({ time: '9:00' }),
    ])
  })

  const template = (key: string, more = {}) => normalizeScheduleTemplate({ key, label: key, schedule: rows, ...more })
  // Of the three only "full" can be shown: "hidden" is switched off, and an empty list becomes one
  // blank row, which is no content.
  const scheduleLibrary = [
    template('hidden', { showSchedule: false }),
    template('blank', { schedule: [] }),
    template('full'),
  ]
  const classes = (linkedScheduleKey: string, own: object = { schedule: rows }) => ({
    kids: { ...normalizeSchedule(own), linkedScheduleKey, label: 'Kids' },
  })

  // A key in the result marks the template, the label "Kids" the class's own schedule. A link that
  // is unknown, hidden or blank falls back to the class's own, and the result is null when that is
  // hidden or blank too.
  it.each([
    ['full', undefined, { key: 'full' }],
    ['hidden', undefined, { label: 'Kids' }],
    ['blank', undefined, { label: 'Kids' }],
    ['gone', { simpleSchedule: { time: '9:00' }, scheduleMode: 'simple' }, { label: 'Kids' }],
    ['blank', { schedule: rows, showSchedule: false }, null],
    ['', {}, null],
  ])('of a class linked to "%s" with %j', (link, own, shown) => {
    const library = { scheduleLibrary, universalScheduleKey: '' }
    const schedule = resolveClassSchedule({ ...library, classes: classes(link, own) }, 'kids')
    if (shown) expect(schedule).toMatchObject(shown)
    else expect(schedule).toBeNull()
    expect(resolveClassSchedule({ ...library, classes: {} }, 'kids')).toBeNull()
  })

  it('have one universal template', () => {
    // Reading a library replaces an unknown key with the first template's, even a hidden one.
    // Resolving then gives null and doesn't move on to another template.
    expect(normalizeScheduleLibrary({ scheduleLibrary, universalScheduleKey: 'gone' }).universalScheduleKey).toBe(
      'hidden',
    )
    expect(resolveUniversalSchedule({ scheduleLibrary, universalScheduleKey: 'hidden' })).toBeNull()
    const config = setUniversalSchedule({ scheduleLibrary, universalScheduleKey: '', showSection: true }, 'full')
    expect(config.showSection).toBe(true)
    // The flags and the key change together, so they agree on one template.
    expect(config.scheduleLibrary.map(entry => entry.isUniversal)).toEqual([false, false, true])
    expect(resolveUniversalSchedule(config)?.key).toBe('full')
    expect(setUniversalSchedule(config, 'gone').universalScheduleKey).toBe('')
  })

  it('get labels of their own', () => {
    const library = { scheduleLibrary: ['课程表', '课程表1'].map(label => template(label)) }
    // The base and the base with 1 are taken, so 2 is the first free number. The English name is
    // compared with `labelEn`, which is empty in both templates, so it needs none.
    expect([uniqueScheduleLabel(library), uniqueScheduleLabel(library, 'TimeTable', 'labelEn')]).toEqual([
      '课程表2',
      'TimeTable',
    ])
    // The index counts from zero, so index 1 of 2 gives number 2; a single schedule gets no
    // number.
    expect([defaultScheduleLabel(1, 2, 'zh-Hans'), defaultScheduleLabel(0, 1, 'en')]).toEqual(['课程表2', 'TimeTable'])
  })
})
