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

test('after a failed write, writes answer false until one succeeds, and what was refused is made up for', async () => {
  vi.stubGlobal('addEventListener', () => {})
  const told = vi.fn()
  onStorageFailure(told)
  await openStorage()
  const write = async (key: string) => {
    const answer = storage.set(key, 1)
    await sleepMs(0)
    return answer
  }
  disk.isFull = true
  expect([await write('a'), await write('b')]).toEqual([true, false])
  expect(told).toHaveBeenCalled()
  disk.isFull = false
  expect([await write('c'), await write('d')]).toEqual([false, true])
  expect([...disk.keys].sort()).toEqual(['a', 'b', 'c', 'd'])
})
