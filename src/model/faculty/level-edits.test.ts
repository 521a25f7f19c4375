import { expect, test } from 'vitest'
import { appendLevels, applyCefrRangePick, applySuggestedAgeRangePick, removeLevel } from './level-edits'
import { normalizeTeachingMaterial } from './materials'

test.each([
  ['', 'max', '9', '9 - 9'],
  ['6 - 8', 'min', '7', '7 - 8'],
  ['6 - 8', 'min', '12', '12 - 12'],
  ['6 - 8', 'max', '5', '5 - 5'],
  ['6 - 8', 'max', '', ''],
] as const)('ages "%s" with the %s "%s" are "%s"', (text, end, age, expected) => {
  expect(applySuggestedAgeRangePick(text, end, age)).toBe(expected)
})

test.each([
  ['', 'max', 'A2', '至 A2'],
  ['B1', 'max', 'B1', 'B1'],
  ['B2', 'max', 'A1', 'B2 - A1'],
  ['A1 - B1', 'min', '', '至 B1'],
] as const)('CEFR "%s" with the %s "%s" is "%s"', (text, end, level, expected) => {
  expect(applyCefrRangePick(text, end, level)).toBe(expected)
})

test('a level of a template goes for good, and a new cover is a new level', () => {
  const material = normalizeTeachingMaterial({ images: ['a.jpg'], _levelTemplate: [{ name: 'A' }, { name: 'B' }] })
  expect(appendLevels(removeLevel(material, 0), ['c.jpg'])).toMatchObject({
    images: ['', 'c.jpg'],
    levels: [{ name: 'B' }, { name: 'Level 2' }],
  })
})
