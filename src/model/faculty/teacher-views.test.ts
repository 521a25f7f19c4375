/*
 * Checks the display list on teachers that went through readTeacher first, as stored ones do.
 */
import { expect, test } from 'vitest'
import { buildTeachersForDisplay } from './teacher-views'
import { readTeacher } from './teachers'

test('of the first eight teachers, those with a name are shown', () => {
  // Nine teachers, one per character: the third has a blank name, and the ninth lies beyond the
  // limit, so seven remain.
  const teachers = [...'ab defghi'].map(name =>
    readTeacher({ name, certificates: ['tesol', 'IELTS', ' CELTA ', 'DELTA'] }),
  )
  const views = buildTeachersForDisplay(teachers, 'en')
  expect(views.map(({ name }) => name).join('')).toBe('abdefgh')
  expect(views[2]).toMatchObject({ idx: 2, certificates: ['TESOL', 'CELTA'] })
})

test.each([
  ['5', 'zh-Hans', '5年教龄'],
  ['20年以上', 'en', '20+ years of teaching EXP'],
  ['Senior', 'en', 'Senior exp.'],
] as const)('%s years in %s read %s', (teachingYears, locale, label) => {
  expect(buildTeachersForDisplay([readTeacher({ name: 'Sarah', teachingYears })], locale)[0]?.yearsLabel).toBe(label)
})
