import { expect, test } from 'vitest'
import { parseUnitLines } from './unit-lines'

test('takes only the lines that name a unit', () => {
  const pasted = 'Contents\r\n unit 03  My day \nUnit 0\n\nUnit4 Glued\nReview Unit 5'
  expect(parseUnitLines(pasted)).toEqual(['Unit 3 My day', 'Unit 0'])
})
