/*
 * Compares path strings for a tab in the middle, at either edge and without a width.
 */
import { expect, test } from 'vitest'
import { buildHubFocusFramePath } from './hub-focus-frame'

/**
 * Half the shortest side is 25, so the radius of 9 is not cut down.
 */
const frame = (left: number, width = 70) =>
  buildHubFocusFramePath({
    tab: { left, width, height: 60 },
    body: { width: 350, height: 50 },
    outerRadius: 9,
    innerRadius: 4,
  })

test('the frame leads around the tab and the body as one shape', () => {
  expect(frame(140)).toBe(
    'M140 9Q140 0 149 0L201 0Q210 0 210 9L210 56Q210 60 214 60L341 60Q350 60 350 69L350 101Q350 110 341 110' +
      'L9 110Q0 110 0 101L0 69Q0 60 9 60L136 60Q140 60 140 56Z',
  )
  // At an edge, tab and body share one straight side.
  expect(frame(0)).toBe(
    'M0 9Q0 0 9 0L61 0Q70 0 70 9L70 56Q70 60 74 60L341 60Q350 60 350 69L350 101Q350 110 341 110L9 110Q0 110 0 101Z',
  )
  // 280.2 + 69.8 reaches the body's width of 350, so the right side has no step.
  expect(frame(280.2, 69.8)).toMatch(/^M280.2 9Q.+L341 0Q350 0 350 9L350 101Q/)
  expect(frame(0, 0), 'while it is out of sight').toBe('')
})
