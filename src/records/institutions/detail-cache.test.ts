/*
 * Tries the cache of opened schools on a fake clock, where 280 ms must pass before a put reaches
 * the disk. A restart loads the modules anew, which empties the memory, and carries the stored
 * record across. Each test begins at the same moment with nothing stored, and reads through the
 * module variables that the last restart has set.
 */
import { beforeEach, describe, expect, it, vi } from 'vitest'

const DAY = 24 * 60 * 60 * 1000

type Cache = typeof import('./detail-cache')
let cache: Cache
let storage: typeof import('@/phone/storage/storage').storage

/** A new run of the app on the same phone. */
async function restart(): Promise<void> {
  // Read from the old module before the reset. Storage and cache are then both imported anew, so
  // that the test looks at the same storage as the cache it calls.
  const stored = storage?.get('inst_detail_views_disk_v1')
  vi.resetModules()
  ;({ storage } = await import('@/phone/storage/storage'))
  storage.set('inst_detail_views_disk_v1', stored)
  cache = await import('./detail-cache')
}

/**
 * Whole-number keys of an object come in ascending order, so the lists expected below say which
 * schools are stored, not which is newest.
 */
const storedIds = () =>
  Object.keys((storage.get('inst_detail_views_disk_v1') as { entries?: object } | undefined)?.entries ?? {}).map(Number)

beforeEach(async () => {
  vi.useFakeTimers({ now: 1_800_000_000_000 })
  await restart()
  storage.remove('inst_detail_views_disk_v1')
})

describe('opened schools', () => {
  it('are stored in one go, the newest ten of them', async () => {
    const write = vi.spyOn(storage, 'set')
    // All twelve get the same time in the one write. The higher id then wins, and 1 and 2 drop
    // out.
    for (let id = 1; id <= 12; id++) cache.putInstitutionDetailCache(id, { inst: { id } })
    vi.advanceTimersByTime(280)
    expect(write).toHaveBeenCalledTimes(1)
    expect(storedIds()).toEqual([3, 4, 5, 6, 7, 8, 9, 10, 11, 12])
    vi.advanceTimersByTime(1000)
    // School 2 now has the newest time. Among the older ones, all equal, 3 has the lowest id and
    // gives way.
    cache.putInstitutionDetailCache('2', { inst: { id: 2 } })
    vi.advanceTimersByTime(280)
    expect(storedIds()).toEqual([2, 4, 5, 6, 7, 8, 9, 10, 11, 12])
  })

  it('come back after a restart for a week, without signatures', async () => {
    const image = 'https://m.test/a.jpg?w=9&Expires=1&Signature=x'
    cache.putInstitutionDetailCache(5, { inst: { id: 5, images: [image, 'https://m.test/b.jpg?w=9'] } })
    vi.advanceTimersByTime(280)
    vi.advanceTimersByTime(6 * DAY)
    await restart()
    // Memory is empty after the restart, so the next call has to read the disk.
    expect(cache.peekInstitutionDetailCache(5)).toBeNull()
    // One signing parameter costs an address its whole query, `w=9` included; the second address
    // has none and stays whole.
    expect(cache.getInstitutionDetailCache('5')?.inst.images).toEqual([
      'https://m.test/a.jpg',
      'https://m.test/b.jpg?w=9',
    ])
    // Eight days in all, against a limit of seven. The age is checked only when reading from disk,
    // and the call above has put the entry into memory, hence another restart.
    vi.advanceTimersByTime(2 * DAY)
    await restart()
    expect(cache.getInstitutionDetailCache(5)).toBeNull()
    expect(storedIds()).toEqual([])
  })

  it('are fresh for half an hour', () => {
    cache.putInstitutionDetailCache(5, { inst: { id: 5 }, fetchedAt: Date.now() })
    // Exactly thirty minutes still count as fresh.
    vi.advanceTimersByTime(30 * 60 * 1000)
    expect(cache.getFreshInstitutionDetailCache(5)).not.toBeNull()
    vi.advanceTimersByTime(60 * 1000)
    expect(cache.getFreshInstitutionDetailCache(5)).toBeNull()
    // The stale answer has dropped the entry from memory, so this one comes from the disk.
    expect(cache.getInstitutionDetailCache(5)?.inst).toEqual({ id: 5 })
  })

  it('are forgotten everywhere once they have changed', () => {
    cache.putInstitutionDetailCache(5, { inst: { id: 5 } })
    vi.advanceTimersByTime(280)
    // This put is still waiting for its write when the change is announced. If it stayed in the
    // queue, the timer would bring the old record back.
    cache.putInstitutionDetailCache(5, { inst: { id: 5, name: 'late' } })
    cache.notifyInstitutionChanged('5')
    vi.advanceTimersByTime(280)
    expect(cache.getInstitutionDetailCache(5)).toBeNull()
    // The order matters: the first call takes the mark away, and the second finds none.
    expect([cache.consumeInstitutionChangedMark(5), cache.hasInstitutionChangedMark(5)]).toEqual([true, false])
  })

  it('need an id', () => {
    for (const id of [0, -1, 'x', null]) cache.putInstitutionDetailCache(id, { inst: {} })
    vi.advanceTimersByTime(280)
    expect([storedIds(), cache.getInstitutionDetailCache('x'), cache.hasInstitutionChangedMark(0)]).toEqual([
      [],
      null,
      false,
    ])
  })
})
