import { expect, it } from 'vitest'
import { startOfWeekMonday } from '@/base/dates'
import { nationalityFlagImageUrl } from '../countries/nationality-flags'
import { readInstitution } from '../institution/read-institution'
import { resolveEnrollmentClasses } from './class-choice'
import { buildEnrollmentDisplay, buildNationalityRatioRows, institutionAgeProfileSummary } from './class-views'
import { buildDemoEnrollmentClasses, demoClassMark } from './demo-classes'

const student = (nationality: string, more = {}) => ({ nameEn: 'Ann', gender: 'female', nationality, age: 7, ...more })

function classesOf(config: object, ...defs: string[]) {
  return { classDefs: defs.map(key => ({ key, label: `${key}班` })), classes: { [defs[0]!]: config } }
}

it('seats show what both the class and the student allow', () => {
  const students = [
    student('中国'),
    student('马来西亚', { showNationality: false, showAge: false }),
    student('中国', { showGender: false, showNationality: false }),
    { gender: 'male', nationality: '中国' },
  ]
  const seatsWith = (flags: object) => {
    const enrollmentConfig = classesOf({ students, maxCount: 5, ...flags }, 'a')
    return buildEnrollmentDisplay(readInstitution({ enrollmentConfig })).classes[0]!
  }
  const free = { filled: false }
  const hidden = { hidden: true, gender: 'male', nationality: '' }
  const open = seatsWith({})
  expect(open).toMatchObject({ enrolled: 3, chinaPercent: 33, nationalityStats: [{ nationality: '中国', count: 1 }] })
  expect(open.seatSlots).toMatchObject([
    { name: 'Ann', age: '7', nationality: '中国', gender: 'female', hiddenInfo: false },
    { name: 'Ann', age: '', nationality: '', gender: 'female', flagImgUrl: '', hiddenNationality: true },
    hidden,
    free,
    free,
  ])
  expect(seatsWith({ showStudentInfo: false }).seatSlots).toMatchObject([
    { name: '', age: '', nationality: '中国', gender: 'male', hiddenInfo: true },
    hidden,
    hidden,
    free,
    free,
  ])
  const unstated = { students: [student('', { gender: '' })] }
  expect(seatsWith(unstated).seatSlots[0]).toMatchObject({ age: '7', gender: '', flagImgUrl: '' })
  expect(seatsWith({ showStudentDisplay: false }).seatSlots).toMatchObject([hidden, hidden, hidden, free, free])
})

it('a class shows the timetable that it links to', () => {
  const schedule = [{ time: '9:00-10:00', activity: 'Reading' }]
  const own = { schedule: [{ time: '14:00', activity: 'Art' }], showSchedule: false, linkedScheduleKey: 's' }
  const viewWith = (template: object) => {
    const enrollmentConfig = { ...classesOf(own, 'a'), scheduleLibrary: [{ key: 's', label: '表', ...template }] }
    return buildEnrollmentDisplay(readInstitution({ enrollmentConfig })).classes[0]
  }
  expect(viewWith({ schedule })).toMatchObject({
    label: 'a班',
    showSchedule: true,
    schedule: [{ activity: 'Reading' }],
  })
  expect(viewWith({})).toMatchObject({ showSchedule: false, schedule: [{ activity: 'Art' }] })
})

it('a school without classes shows made-up ones, and one that hides its own shows none', () => {
  const keysOf = (enrollmentConfig: unknown) =>
    resolveEnrollmentClasses(readInstitution({ enrollmentConfig })).map(({ key }) => key)
  const demo = ['kids', 'teens', 'adult']
  const hiddenClass = classesOf({ showClass: false }, 'a')
  expect(keysOf(undefined)).toEqual(demo)
  expect(keysOf(hiddenClass)).toEqual([])
  expect(keysOf({ ...hiddenClass, showSection: false })).toEqual([])
  expect(keysOf({ showSection: false })).toEqual([])
  expect(keysOf(classesOf({ showClass: false }, 'a', 'b'))).toEqual(['b'])
})

it('made-up classes stay the same for a week and carry a mark', () => {
  const enrolledOn = (id: number, day: string) =>
    buildDemoEnrollmentClasses({ id }, startOfWeekMonday(new Date(`${day}T12:00`))).map(({ enrolled }) => enrolled)
  const classes = buildDemoEnrollmentClasses({ id: 0 }, new Date(2026, 2, 3))
  expect(classes.map(({ enrolled }) => enrolled)).toEqual([6, 4, 7])
  expect(classes.map(({ seatSlots }) => seatSlots.filter(seat => seat.filled).length)).toEqual([6, 4, 7])
  expect(enrolledOn(5, '2026-03-02')).toEqual(enrolledOn(5, '2026-03-08'))
  expect(enrolledOn(5, '2026-03-08')).not.toEqual(enrolledOn(5, '2026-03-09'))
  expect(enrolledOn(-7.5, '2026-03-08').every(Number.isInteger)).toBe(true)
  expect([demoClassMark(classes[0]!, 'zh-Hans'), demoClassMark(classes[0]!, 'en'), demoClassMark({}, 'en')]).toEqual([
    '示例',
    'Sample',
    '',
  ])
})

it('shares of the nationalities', () => {
  const stats = Object.entries({ 中国: 3, 马来西亚: 1, 日本: 2 })
  const nationalityStats = stats.map(([nationality, count]) => ({ nationality, count, flagImgUrl: '' }))
  expect(buildNationalityRatioRows({ nationalityStats }).map(({ percent }) => percent)).toEqual([50, 17, 33])
  expect(buildNationalityRatioRows({ nationalityStats: [] })).toEqual([])
})

it('names the ages of the visible classes once', () => {
  const classes = { a: { minAge: 5, maxAge: 9 }, b: { minAge: 4, maxAge: 12 }, c: { minAge: 18, maxAge: 60 } }
  const enrollmentConfig = { classDefs: ['a', 'b', 'c', 'd'].map(key => ({ key })), classes }
  expect(institutionAgeProfileSummary(readInstitution({ enrollmentConfig }))).toBe('偏少儿英语、偏成人英语')
})

it.each([
  ['MYS', 'my'],
  ['my', 'my'],
  ['马来西亚', 'my'],
  ['德国', 'de'],
  ['大韩民国', 'kr'],
  ['西班牙', 'es'],
  ['火星', 'cn'],
  ['', 'cn'],
])('the flag of %j', (nationality, code) => {
  expect(nationalityFlagImageUrl(nationality)).toMatch(new RegExp(`^https://.+/w80/${code}\\.png$`))
})
