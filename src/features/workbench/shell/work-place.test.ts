/*
 * Puts a fresh work place through its moves and reads back the step, filter and page that result.
 * The table covers where the counts lead; the other test covers what a person's own steps keep or
 * lose.
 */
import { expect, test } from 'vitest'
import type { AdminAuditPendingCounts } from '@/model/reviews/audit-answers'
import { createWorkPlace } from './work-place'

test.each<[string, AdminAuditPendingCounts, string]>([
  ['nothing waits', {}, 'institution'],
  [
    'more schools wait',
    { institutionPending: 2, hubPending: 1, hubPendingByKey: { 'sport:fitness': 1 } },
    'institution',
  ],
  [
    'a tie goes to the busiest kind of service',
    { institutionPending: 3, hubPending: 3, hubPendingByKey: { 'sport:swim': 1, 'sport:fitness': 2 } },
    'fitness',
  ],
  ['the kind is not known', { hubPending: 1, hubPendingByKey: { 'moon:walk': 1 } }, 'swim'],
])('the move to pending work: %s', (_, counts, sub) => {
  const place = createWorkPlace()
  place.moveToPendingWork(counts)
  expect(place.workSub.value.key).toBe(sub)
})

test('who has gone elsewhere is not moved, and the review panel always opens on the waiting reviews of schools', () => {
  const place = createWorkPlace()
  place.setWorkCategory('stay')
  // The order counts: a new category resets filter and page, and a new filter resets the page, so
  // the page is set last.
  place.auditFilter.value = 'all'
  place.auditPage.value = 3
  // The sub key is no longer 'institution', so the call returns before it touches the filter.
  place.moveToPendingWork({ hubPending: 5 })
  expect([place.category.value.key, place.auditFilter.value]).toEqual(['stay', 'all'])

  place.openPanel('review')
  expect([place.workSub.value.key, place.auditFilter.value, place.auditPage.value]).toEqual([
    'institution',
    'pending',
    1,
  ])
})
