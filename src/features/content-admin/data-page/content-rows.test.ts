import { expect, test } from 'vitest'
import type { HubItem } from '@/model/hub/hub-items'
import { instMatchSearch, servicesOf, type SchoolRow } from './content-rows'

const schools: SchoolRow[] = [
  { id: 12, status: 'approved', listCard: { name: 'ABC English', nameZh: '启明' } },
  { id: 120, status: 'pending', pending: { name: 'Lakeside' } },
  { id: 7, status: 'draft', listCard: { name: 'Room 12' }, draft: { name: 'abc' } },
]

test.each([
  ['', [12, 120, 7]],
  ['12', [12, 120]],
  ['007', [7]],
  [' abc ', [12]],
  ['启', [12]],
  ['LAKE', [120]],
])('the search "%s" finds %j', (keyword, ids) => {
  expect(schools.filter(row => instMatchSearch(row, keyword)).map(({ id }) => id)).toEqual(ids)
})

test('drafts and changes to what is online wait for a review; what is deleted does not', () => {
  const items = [
    { id: 1, status: 'draft' },
    { id: 2, status: 'online', has_pending: true },
    { id: 3, status: 'online' },
    { id: 4, status: 'deleted', has_pending: true },
  ] as HubItem[]
  expect(servicesOf(items, 'pending').map(({ id }) => id)).toEqual([1, 2])
  expect(servicesOf(items, 'all').map(({ id }) => id)).toEqual([1, 2, 3])
})
