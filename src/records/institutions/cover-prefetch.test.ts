/*
 * Checks how covers are signed in batches, and how that pauses after a 429. A fake clock drives
 * the waits, so each run is started first and awaited only once the time has been moved on.
 */
import { beforeEach, expect, it, vi } from 'vitest'
import { requests, setServer } from '@/phone/testing/http'
import { prefetchInstitutionCoverSignatures } from './cover-prefetch'

vi.mock('@/phone/network/http', () => import('@/phone/testing/http'))
vi.mock('@/phone/storage/protected-key', () => import('@/phone/testing/protected-key'))
vi.mock('@/media/signing/region', () => ({ getMediaReadRegion: () => 'intl', rewriteBucketHostForRegion: String }))
vi.stubGlobal('location', { origin: 'http://app.test' })

/**
 * The first five schools share one cover, so 30 schools have 26 different keys, and 20 have 16.
 */
const schools = (prefix: string, count: number) =>
  Array.from({ length: count }, (_, index) => ({
    coverRef: { key: `${prefix}${Math.max(0, index - 4)}.jpg`, updatedAt: 0 },
  }))

const keysOf = (request: { data?: unknown }) => (request.data as { keys: string[] }).keys
const sign = (request: { data?: unknown }) => ({
  data: { items: keysOf(request).map(key => ({ key, signed: `https://m.test/${key}?Signature=x` })) },
})

beforeEach(() => {
  // The fake clock is not put back between tests, so each one starts a minute after the time that
  // the last one had reached.
  vi.useFakeTimers({ now: Date.now() + 60_000 })
  vi.spyOn(console, 'warn').mockImplementation(() => {})
})

it('signs each missing cover once, five at a time', async () => {
  setServer(sign)
  const runs = [
    prefetchInstitutionCoverSignatures(schools('a', 30)),
    prefetchInstitutionCoverSignatures(schools('a', 30)),
  ]
  await vi.advanceTimersByTimeAsync(20_000)
  expect((await runs[0])?.items).toHaveLength(24)
  // The first run signs 24 of the 26 keys, in four batches of 5 and one of 4. The second run asks
  // only for the 2 that are left.
  expect(requests.map(request => keysOf(request).length)).toEqual([5, 5, 5, 5, 4, 2])
})

it('leaves a busy server alone for a while', async () => {
  // The second batch is refused, which ends the run with the 5 signatures of the first.
  setServer(request => (requests.length === 2 ? { status: 429 } : sign(request)))
  const first = prefetchInstitutionCoverSignatures(schools('b', 20))
  await vi.advanceTimersByTimeAsync(10_000)
  expect((await first).items).toHaveLength(5)
  expect(await prefetchInstitutionCoverSignatures(schools('b', 20))).toEqual({ items: [], skipped: 'cooldown' })
  expect(requests).toHaveLength(2)
  // That makes 25 seconds since the start, by when requests go out again.
  await vi.advanceTimersByTimeAsync(15_000)
  void prefetchInstitutionCoverSignatures(schools('b', 20))
  await vi.advanceTimersByTimeAsync(0)
  expect(requests).toHaveLength(3)
})
