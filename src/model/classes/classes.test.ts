import { describe, expect, it } from 'vitest'
import {
  buildClassSizeLine,
  classSizeFromPickerIndex,
  classSizeToPickerIndex,
  formatClassSizeText,
  formatShowcaseClassSize,
  localizeClassSizeLabel,
  localizeClassSizeText,
  normalizeClassSizeRange,
  parseClassSizeCount,
} from './class-size'
import { studentDisplayName } from './class-students'
import {
  buildTextbookDisplay,
  normalizeTextbook,
  resetTextbookKeepVisibility,
  shouldShowClassTextbook,
} from './class-textbook'
import { classEnrollmentLabel } from './class-list'
import {
  ageProfileText,
  createDefaultClassConfig,
  normalizeClassConfig,
  normalizeEnrollmentConfig,
  updateClassConfig,
} from './classes'

describe('a class', () => {
  it.each([
    [{}, null, 8],
    [{ maxCount: 0 }, null, 8],
    [{ maxCount: '45', minCount: 40 }, 30, 30],
    [{ maxCount: -3, minCount: 0 }, null, 1],
    [{ minCount: '12' }, 8, 8],
    [{ minCount: 2.9, maxCount: '6.5' }, 2, 6],
  ])('with the counts %j', (stored, minCount, maxCount) => {
    const config = normalizeClassConfig(stored)
    expect(config).toMatchObject({ minCount, maxCount })
    expect(config.students).toHaveLength(maxCount)
  })

  it('has its ages in order', () => {
    expect(normalizeClassConfig({ minAge: 20, maxAge: 15 })).toMatchObject({ minAge: 15, maxAge: 15 })
    expect(normalizeClassConfig({ minAge: 2, maxAge: 120 })).toMatchObject({ minAge: null, maxAge: 99 })
  })

  it('counts the students that have a name, and gives those beyond its size a free seat', () => {
    const students = [{ name: '小明' }, { nameEn: ' Ann ' }, { gender: 'male', age: 7 }, null, { nameZh: '小红' }]
    const { enrolled, students: roster } = normalizeClassConfig({ students, maxCount: 4 })
    expect(enrolled).toBe(3)
    expect(roster.map(studentDisplayName)).toEqual(['小明', 'Ann', '', '小红'])
    expect(roster[2]).toMatchObject({ gender: 'male', age: '7', showAge: true })
  })

  it.each([
    [{}, false],
    [{ students: [{ age: 7 }] }, true],
    [{ students: [{ visible: false }] }, true],
    [{ showStudentNationality: false }, true],
    [{ students: [{ age: 7 }], showStudentDisplay: false }, false],
    [{ maxCount: 1, students: [{}, { age: 7 }] }, false],
  ])('stored as %j by an older version shows its students or not', (stored, shown) => {
    expect(normalizeClassConfig(stored).showStudentDisplay).toBe(shown)
  })
})

describe('the classes of an institution', () => {
  const stored = {
    scheduleLibrary: [{ key: 's1', schedule: [{ time: '9:00-10:00', activity: 'Mon-Wed: Reading' }] }],
    universalScheduleKey: 'gone',
    classDefs: [{ key: 'a', label: '少儿班', labelEn: 'Kids' }, { key: 'b' }],
    classes: {
      a: {
        students: [{ name: '小明' }, { nameEn: 'Ann', visible: false }],
        tuitionTable: { '1周': 'RM 800' },
        textbook: { unit1Text: 'Unit 0 Unit 0 Hello: greetings' },
        linkedScheduleKey: 's1',
      },
      stray: { label: '旧班' },
    },
  }

  it('have one entry for each definition', () => {
    const { classes, classDefs, universalScheduleKey } = normalizeEnrollmentConfig(stored)
    expect(Object.keys(classes)).toEqual(['a', 'b'])
    expect(classes.a).toMatchObject({ label: '少儿班', labelEn: 'Kids' })
    expect(classDefs[1]).toEqual({ key: 'b', label: '班级', labelEn: '' })
    expect(universalScheduleKey).toBe('s1')
  })

  it('have the English name in Chinese too when they were given no other', () => {
    const { classes, classDefs } = normalizeEnrollmentConfig({ classDefs: [{ key: 'a', label: '', labelEn: 'Kids' }] })
    expect([classDefs[0], classes.a]).toMatchObject([{ label: 'Kids' }, { label: 'Kids', labelEn: 'Kids' }])
  })

  it('are told apart in Chinese by their English names where they have no others', () => {
    const named = [{ label: '班级', labelEn: 'Kids' }, { label: '班级' }, { label: '少儿班', labelEn: 'Kids' }]
    expect(named.map(each => classEnrollmentLabel(each, 'zh-Hans'))).toEqual(['Kids', '班级', '少儿班'])
  })

  it.each([null, 'x', [], { classDefs: [null, { key: '__proto__' }], classes: [1] }, stored])(
    'stay the same when they are normalised again: %#',
    raw => {
      const once = normalizeEnrollmentConfig(raw)
      expect(normalizeEnrollmentConfig(once)).toEqual(once)
      expect(normalizeEnrollmentConfig(JSON.parse(JSON.stringify(once)))).toEqual(once)
    },
  )

  it('are changed one by one', () => {
    const config = normalizeEnrollmentConfig(stored)
    const changed = updateClassConfig(config, 'a', { name: ' 周末班 ', labelEn: '', maxCount: 1, minAge: null })
    expect(changed.classDefs[0]).toEqual({ key: 'a', label: '周末班', labelEn: '' })
    expect(changed.classes.a).toMatchObject({
      label: '周末班',
      labelEn: '',
      enrolled: 1,
      tuitionTable: { '1周': 'RM 800' },
      linkedScheduleKey: 's1',
    })
    expect(updateClassConfig(config, 'a', { label: ' ', linkedScheduleKey: 'gone' }).classes.a).toMatchObject({
      label: '少儿班',
      linkedScheduleKey: '',
    })
    expect(updateClassConfig(config, 'constructor', { label: 'x' })).toEqual(config)
    expect(config).toEqual(normalizeEnrollmentConfig(stored))
  })

  it('keep their students when they get smaller, as long as there are seats', () => {
    const students = [{ name: 'Ann' }, {}, { age: 7 }, { name: 'Ben' }, { name: 'Cai' }, { name: 'Dan' }]
    const config = normalizeEnrollmentConfig({ classDefs: [{ key: 'a' }], classes: { a: { students, maxCount: 6 } } })
    const namesWith = (maxCount: number) =>
      updateClassConfig(config, 'a', { ...config.classes.a, maxCount }).classes.a!.students.map(studentDisplayName)
    expect(namesWith(5)).toEqual(['Ann', 'Dan', '', 'Ben', 'Cai'])
    expect(namesWith(3)).toEqual(['Ann', 'Ben', 'Cai'])
  })
})

describe('a textbook', () => {
  it.each([
    [{ units: [{ title: 'Unit 0 Hello' }, { title: '' }] }, ['Hello'], true],
    [{ units: [{ title: 'Hello' }], added: false }, ['Hello'], false],
    [{ units: [{ title: ' ' }], name: 'Power Up' }, [], false],
    [{ name: 'Power Up' }, [], true],
    [{ catalogText: 'Hello，Family,\nPets', added: false }, ['Hello', 'Family', 'Pets'], true],
    [{ unit1Text: 'Hello：greetings\nPets: animals\n' }, ['Hello', 'Pets'], true],
    [null, [], false],
  ])('stored as %j', (stored, titles, added) => {
    const textbook = normalizeTextbook(stored)
    expect(textbook.added).toBe(added)
    expect(buildTextbookDisplay(textbook).catalog).toEqual(titles)
    expect(normalizeTextbook(textbook)).toEqual(textbook)
  })

  it('is shown where neither the class nor its view hides it', () => {
    const classes = {
      a: { textbook: normalizeTextbook({ name: 'Power Up' }) },
      b: { textbook: normalizeTextbook({ showTextbook: false }) },
    }
    const shown = (view?: { key: string; showTextbook?: boolean; textbookAdded?: boolean }) =>
      shouldShowClassTextbook(view, { classes })
    expect([shown({ key: 'a' }), shown({ key: 'c', textbookAdded: true })]).toEqual([true, true])
    const hidden = [undefined, { key: 'a', showTextbook: false }, { key: 'b', textbookAdded: true }, { key: 'c' }]
    expect(hidden.some(view => shown(view))).toBe(false)
    expect(resetTextbookKeepVisibility(normalizeTextbook({ name: 'x', showTextbook: false }))).toEqual({
      name: '',
      units: [],
      added: false,
      showTextbook: false,
    })
  })
})

describe('class sizes', () => {
  it.each([
    [4, 8, '4–8人', '4–8', '4-8 Pax'],
    [8, 8, '8人', '8 max', '8 Pax'],
    [null, 12, '≤12人', 'Up to 12', '≤12 Pax'],
    [5, null, '≥5人', 'Min 5', '5+ Pax'],
    [0, undefined, '', '', ''],
  ])('from %j to %j seats', (min, max, zh, en, short) => {
    expect([formatClassSizeText(min, max, 'zh-Hans'), formatShowcaseClassSize(min, max, 'zh-Hans')]).toEqual([zh, zh])
    expect([formatClassSizeText(min, max, 'en'), formatShowcaseClassSize(min, max, 'en')]).toEqual([en, short])
  })

  it.each([
    ['', null],
    [0, null],
    [3.7, 3],
    ['25', 20],
    ['小班6人', 6],
  ])('stated on the home card as %j', (value, count) => {
    expect(parseClassSizeCount(value)).toBe(count)
    expect(classSizeFromPickerIndex(classSizeToPickerIndex(count))).toBe(count)
  })

  it.each([
    [{ classMinCount: 8, classMaxCount: 5 }, 8, 8],
    [{ classSize: '25' }, null, null],
    [{ classSize: '12人' }, 12, null],
    [{ classMaxCount: 5, classSize: 12 }, null, 5],
    [null, null, null],
  ])('of the record %j', (record, classMinCount, classMaxCount) => {
    expect(normalizeClassSizeRange(record)).toEqual({ classMinCount, classMaxCount })
  })

  it('are written for the card in both languages', () => {
    expect([localizeClassSizeLabel(6, 6, 'zh-Hans'), localizeClassSizeLabel(6, 10, 'en')]).toEqual([
      '6人班',
      'Class 6-10',
    ])
    const lines = ['6-10 Pax', '≤8人班', 'Class size 6', '小班']
    expect(lines.map(line => localizeClassSizeText(line, null, null, 'en'))).toEqual([
      'Class 6-10',
      'Class ≤8',
      'Class 6',
      '小班',
    ])
    expect(localizeClassSizeText('6-10 Pax', null, undefined, 'zh-Hans')).toBe('6-10 Pax')
    expect(localizeClassSizeText('6-10 Pax', null, 10, 'zh-Hans')).toBe('≤10人班')
    expect(buildClassSizeLine(8, 5).classLine).toBe('8人班')
  })
})

it.each([
  [3, 12, '偏少儿英语'],
  [13, 17, '偏青少年英语'],
  [10, 25, '兼顾少儿英语和成人英语'],
  [15, 30, '偏成人英语'],
  [10, 15, '偏少儿英语'],
  [10, null, ''],
])('ages %j to %j', (min, max, profile) => {
  expect(ageProfileText(min, max)).toBe(profile)
})

it('a new class has a free seat for everybody', () => {
  const config = createDefaultClassConfig('', 3)
  expect(config).toMatchObject({ label: '班级', enrolled: 0, showStudentDisplay: false, discount: { enabled: false } })
  expect(config.students).toHaveLength(3)
})
