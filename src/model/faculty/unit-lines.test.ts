/*
 * Checks which pasted lines count as units and how the next unit is numbered.
 */
import { expect, test } from 'vitest'
import { nextUnitTitle, parseUnitLines } from './unit-lines'

test('takes only the lines that name a unit', () => {
  // "Unit4" lacks the space, and "Review Unit 5" starts with another word.
  const pasted = 'Contents\r\n unit 03  My day \nUnit 0\n\nUnit4 Glued\nReview Unit 5'
  expect(parseUnitLines(pasted)).toEqual(['Unit 3 My day', 'Unit 0'])
})

test.each([
  [[], 'Unit 1'],
  [['Unit 2', 'Unit 03 My day'], 'Unit 4'],
  [['Rain', 'Sun'], 'Unit 3'],
])('a new unit after %j is called %s', (titles, next) => {
  expect(nextUnitTitle(titles)).toBe(next)
})
