/*
 * Checks the sort orders and the holding of places by comparing joined ids, where an id is the
 * row's place in the case, counted from 1.
 */
import { expect, test } from 'vitest'
import type { InstitutionRecord } from '../institution'
import { holdPlaces, sortInstitutions, type InstitutionSort } from './home-order'

const idsOf = (rows: readonly InstitutionRecord[]) => rows.map(({ id }) => id).join(' ')

// A rating without reviews counts as 0, so row 1 comes last in the first case. USD 100 becomes RM
// 470, just above RM 469.
test.each<[InstitutionSort, string, object[]]>([
  ['rating', '3 2 1', [{ rating: 5 }, { reviewCount: 100, rating: 4.9 }, { reviewCount: 1, rating: 5 }]],
  ['rating', '2 3 1', [{ reviewCount: 2, rating: 4 }, { reviewCount: 3 }, { reviewCount: 3, rating: 4 }]],
  ['price-asc', '4 2 1 3', [{}, { tuition: '1周 USD 100' }, {}, { tuition: '1周 RM 469' }]],
  ['hot', '2 3 1', [{ reviewCount: 9 }, { homeRecommended: true }, { reviewCount: 50 }]],
  ['hot', '2 1', [{ updatedAt: '2026-01-01' }, { updated_at: '2026-02-01' }]],
  ['smart', '3 2 1', [{}, { reviewCount: 9, rating: 4.2 }, { reviewCount: 9, rating: 4.9 }]],
])('by %s: %s', (sort, order, fields) => {
  const rows = fields.map((row, index) => ({ id: index + 1, ...row }))
  expect(idsOf(sortInstitutions(rows, sort))).toBe(order)
})

test('cards that hold their places come first, as far as they are still there', () => {
  const rows = [{ id: 1 }, { id: 2 }, { id: 3 }, { id: 4 }]
  // Id 9 has no row and is passed over; 1 and 3 keep their order.
  expect(idsOf(holdPlaces(rows, [4, 9, 2]))).toBe('4 2 1 3')
})
