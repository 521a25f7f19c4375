import { expect, test } from 'vitest'
import { rebuildAgentSwitchList, type KnownEntry } from './switch-chips'

const now = Date.parse('2026-09-11T12:00:00Z')
const entry = (id: number, hoursAgo: number, more: Partial<KnownEntry> = {}): KnownEntry => ({
  id,
  lastMessageAt: new Date(now - hoursAgo * 3_600_000).toISOString(),
  ...more,
})
const idsOf = (entries: KnownEntry[], open: number, shown: number[] = []) =>
  rebuildAgentSwitchList(
    entries,
    { id: open },
    shown.map(id => ({ id })),
    now,
  ).map(({ id }) => id)

test('chips are the open, the unread and the lively conversations, the newest first', () => {
  const entries = [
    entry(1, 25),
    entry(2, 30, { status: 'closed', unreadCount: 3 }),
    entry(3, 1, { status: 'closed' }),
    entry(4, 1, { status: 'blocked' }),
    entry(5, 23),
    { id: 6 },
    entry(2, 30, { unreadCount: 0 }),
  ]
  expect(idsOf(entries, 9)).toEqual([9, 5, 2])
})

test('chips keep their places, and the open one is never cut off', () => {
  const entries = Array.from({ length: 14 }, (_, at) => entry(at + 1, at))
  expect(idsOf(entries, 1, [5, 3])).toEqual([5, 3, 1, 2, 4, 6, 7, 8, 9, 10, 11, 12])
  expect(idsOf(entries, 14)).toEqual([14, 1, 2, 3, 4, 5, 6, 7, 8, 9, 10, 11])
})
