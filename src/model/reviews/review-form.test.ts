import { expect, test } from 'vitest'
import { appendTranscript } from './review-form'
import { clampPickerRating, normalizeDimensionRatings, overallRatingFromDimensions } from './review-rating'

test('stars are whole numbers from 1 to 5, and aspects fall back on the overall rating', () => {
  expect([0, 3.5, 9, 'many'].map(clampPickerRating)).toEqual([1, 4, 5, 5])
  expect(Object.values(normalizeDimensionRatings({ teachers: 4.6, materials: 7 }, 3))).toEqual([5, 3, 3, 3])
  expect(Object.values(normalizeDimensionRatings(null, 0))).toEqual([5, 5, 5, 5])
  expect(overallRatingFromDimensions({ teachers: 4, materials: 4, students: 5, environment: 5 })).toBe(5)
  expect(overallRatingFromDimensions({ teachers: 3, materials: 4, students: 4, environment: 4 })).toBe(4)
})

test('recognised words go on a new line, as far as they fit', () => {
  expect(appendTranscript(' ', '你好')).toBe('你好')
  expect(appendTranscript('字'.repeat(495), '一二三四五六')).toMatch(/^字{495}\n一二三四$/)
  expect(appendTranscript('字'.repeat(498), '😀')).toHaveLength(499)
})
