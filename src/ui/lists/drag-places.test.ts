/*
 * Checks landing places and the room made for them on fixed boxes, without a DOM.
 */
import { expect, test } from 'vitest'
import { landingIndex, roomShift } from './drag-places'

/**
 * The middles lie at 25, 85 and 175. Moved by 30, row 0 is equally near to two of them and the
 * lower index wins; 31 tips it.
 */
const rows = [50, 50, 110].map((height, index) => ({ left: 0, top: index * 60, width: 300, height }))
const cells = [0, 1, 2, 3, 4].map(index => ({
  left: (index % 3) * 90,
  top: Math.floor(index / 3) * 90,
  width: 80,
  height: 80,
}))

test.for([
  [0, 30, 0, 0],
  [0, 31, 1, 0],
  [0, 60, 1, 1],
  [0, 900, 2, 2],
  [2, -89, 1, 2],
  [2, -90, 1, 1],
  [1, -900, 0, 0],
] as const)('row %i moved by %i px lands at %i by nearness and at %i by midpoints', ([from, y, nearest, midpoint]) => {
  expect(landingIndex(rows, from, { x: 200, y }, 'y', 'nearest')).toBe(nearest)
  expect(landingIndex(rows, from, { x: 200, y }, 'y', 'midpoint')).toBe(midpoint)
})

test('rows make as much room as the dragged one needs, and cells go round the corner', () => {
  // Row 1 moves by the dragged height plus the gap: 110 + 10 = 120.
  expect([0, 1].map(index => roomShift(rows, index, 2, 1, 'y').y)).toEqual([0, 120])
  expect(landingIndex(cells, 1, { x: -80, y: 70 }, 'both', 'nearest')).toBe(3)
  // Cell 3 takes the place of cell 2, at the end of the row above.
  expect(roomShift(cells, 3, 1, 3, 'both')).toEqual({ x: 180, y: -90 })
})
