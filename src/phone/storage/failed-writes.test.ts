import { expect, test, vi } from 'vitest'
import { sleepMs } from '@/base/timers'
import type { Row } from './database'
import { onStorageFailure, openStorage, storage } from './storage'

const disk = vi.hoisted(() => ({ isFull: false, keys: new Set<string>() }))
vi.mock('../worker/late-writes', () => ({ settleLateWrites: async () => {} }))
vi.mock('./database', () => ({
  tableNamed: () => ({
    all: async () => [],
    async change(rows: Row[]) {
      if (disk.isFull) throw new Error('full')
      for (const { key } of rows) disk.keys.add(key)
    },
  }),
}))

test('what a full disk has refused holds for this run, is told of and is written once there is room', async () => {
  vi.stubGlobal('addEventListener', () => {})
  const told = vi.fn()
  onStorageFailure(told)
  await openStorage()
  const write = async (key: string) => {
    expect(storage.set(key, 1)).toBe(true)
    await sleepMs(0)
  }
  disk.isFull = true
  await write('a')
  await write('b')
  expect([storage.get('a'), disk.keys.size]).toEqual([1, 0])
  expect(told).toHaveBeenCalled()
  disk.isFull = false
  await write('c')
  await sleepMs(0)
  expect([...disk.keys].sort()).toEqual(['a', 'b', 'c'])
})
