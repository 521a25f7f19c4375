/*
 * Checks the scale through the rounded sides it yields, for ordinary pictures and for long ones.
 */
import { expect, test } from 'vitest'
import { scaleToFit } from './picture-size'

// The whole chat is held by the length limit: 16,383 / 40,000 is about 0.41, so 1080 becomes 442.
test.each([
  ['a photo', [4000, 3000], { longestSide: 1920 }, [1920, 1440]],
  ['a photo in a chat', [3000, 4000], { width: 1280 }, [1280, 1707]],
  ['a small picture', [300, 200], { longestSide: 1920 }, [300, 200]],
  ['a long timetable', [1080, 6900], { longestSide: 1920 }, [1080, 6900]],
  ['a panorama in a chat', [12_000, 400], { width: 1280 }, [12_000, 400]],
  ['a whole chat', [1080, 40_000], { width: 1280 }, [442, 16_383]],
])('%s can still be read when it is made smaller', (_, [width, height], bounds, expected) => {
  const scale = scaleToFit(width!, height!, bounds)
  expect([width!, height!].map(side => Math.round(side * scale))).toEqual(expected)
})
