/*
 * Checks how two people's changes to one textbook series are merged. Each row holds the newer
 * state, the own one and the expected result, and all rows start from the same `before`.
 */
import { expect, test } from 'vitest'
import { layTemplateChangesOver } from './template-changes'

const level = (name: string, ...units: string[]) => ({ name, units })
/**
 * Covers are numbered by place unless given, so rows that move or remove levels have to spell them
 * out.
 */
const series = (text: string, levels: object[], images = levels.map((_, index) => `cover ${index + 1}`)) => ({
  text,
  note: '',
  images,
  levels,
})
const before = series('Palm', [level('One', 'a'), level('Two'), level('Three')])

// In the second row, One stays removed although `own` still has it, and Three moves to the front
// with its new cover.
test.each([
  [
    'a new unit stays in a level that was renamed',
    series('Palm', [level('One', 'a', 'b'), level('Two'), level('Three')]),
    series('Palm Tree', [level('Starter', 'a'), level('Two'), level('Three')]),
    series('Palm Tree', [level('Starter', 'a', 'b'), level('Two'), level('Three')]),
  ],
  [
    'a level keeps its cover where another one was removed and a third has moved',
    series('Palm', [level('Two'), level('Three')], ['cover 2', 'new 3']),
    series('Palm', [level('Three'), level('One', 'a'), level('Two', 'c')], ['cover 3', 'cover 1', 'cover 2']),
    series('Palm', [level('Three'), level('Two', 'c')], ['new 3', 'cover 2']),
  ],
  [
    'levels that both have added are all there',
    series('Palm', [...before.levels, level('Four')], ['cover 1', 'cover 2', 'cover 3', 'theirs']),
    series('Palm', [...before.levels, level('Extra')], ['cover 1', 'cover 2', 'cover 3', 'mine']),
    series(
      'Palm',
      [...before.levels, level('Four'), level('Extra')],
      ['cover 1', 'cover 2', 'cover 3', 'theirs', 'mine'],
    ),
  ],
])('%s', (_, newer, own, merged) => {
  // The rows leave out `name`, which the merge sets to the text.
  expect(layTemplateChangesOver(newer, before, own)).toEqual({ ...merged, name: merged.text })
})
