/*
 * Checks which schools are asked for and when, with a server that holds back each record until the
 * test calls `answer()`. `pass()` moves the fake clock and lets promises settle, so results are
 * read after it. The modules keep their cache, failures and running requests from test to test.
 * Each test therefore uses ids of its own.
 */
import { beforeEach, expect, it, vi } from 'vitest'
import { requests, setServer } from '@/phone/testing/http'
import { peekInstitutionDetailCache } from './detail-cache'
import { queueDetailPrefetch, resumeDetailPrefetch, stopDetailPrefetch } from './detail-prefetch'
import { prepareInstitutionDetailFromList } from './detail-preparation'

/**
 * Mock factories are moved above the imports, so what they refer to must be hoisted as well. Tests
 * change the network through this object.
 */
const phone = vi.hoisted(() => ({ network: 'wifi' }))
vi.mock('@/phone/network/http', () => import('@/phone/testing/http'))
vi.mock('@/phone/network/network', () => ({ getNetworkType: () => phone.network }))
vi.mock('@/phone/storage/protected-key', () => import('@/phone/testing/protected-key'))
vi.mock('@/media/signing/region', () => ({ getMediaReadRegion: () => 'intl', rewriteBucketHostForRegion: String }))
vi.stubGlobal('location', { origin: 'http://app.test' })

const MINUTE = 60_000
const rows = (...ids: number[]) =>
  ids.map(id => ({ id, reviewCount: 3, galleryThumbRefs: [{ key: `${id}.jpg`, updatedAt: 1 }] }))
/**
 * Requests for signatures have no school id in their path; they give NaN and are filtered out.
 */
const asked = () => requests.map(({ path }) => Number(path.match(/public\/(\d+)/)?.[1])).filter(Boolean)
const pass = (ms = 0) => vi.advanceTimersByTimeAsync(ms)

/** Answers one request for each call. */
let answer: (status?: number) => void

beforeEach(async () => {
  // Added to a fake clock that still runs from the test before, an hour outlasts both the ten
  // minutes of a fresh record and the minute after a failure.
  vi.useFakeTimers({ now: Date.now() + 60 * MINUTE })
  phone.network = 'wifi'
  resumeDetailPrefetch()
  const waiting: ((status: number) => void)[] = []
  answer = (status = 200) => waiting.shift()?.(status)
  setServer(async ({ path }) => {
    // Anything but a school is answered at once, so `answer()` counts only schools.
    if (!path.includes('/institutions/')) return { data: { items: [] } }
    const status = await new Promise<number>(resolve => waiting.push(resolve))
    return { status, data: { institution: { id: Number(path.split('/').at(-1)), name: 'Whole' } } }
  })
})

it('brings two schools at a time, and what a person has scrolled past no more', async () => {
  queueDetailPrefetch(rows(1, 2, 3, 4))
  await pass()
  expect(asked()).toEqual([1, 2])
  // Replaces 3 and 4 while 1 and 2 are under way. When the turn of 2 comes, it is still running or
  // already fresh, and neither leads to a second request.
  queueDetailPrefetch(rows(2, 5))
  answer()
  answer()
  await pass()
  answer()
  await pass()
  expect(asked()).toEqual([1, 2, 5])
  expect(peekInstitutionDetailCache(5)).toMatchObject({
    apiPrefetchCore: true,
    inst: { name: 'Whole', reviewCount: 3 },
  })
  // Signing waits until no record is under way and takes the rows of the last queue only, so
  // `1.jpg` is missing.
  expect(requests.at(-1)?.data, 'pictures come last, all at once').toMatchObject({ keys: ['2.jpg', '5.jpg'] })
})

it('asks again after ten minutes, and after a failure in one', async () => {
  const queue = async (...ids: number[]) => {
    queueDetailPrefetch(rows(...ids))
    await pass()
  }
  await queue(11, 12)
  answer()
  answer(500)
  // One millisecond before the hold on 12 ends; 11 is fresh.
  await pass(MINUTE - 1)
  await queue(11, 12)
  expect(asked()).toEqual([11, 12])
  await pass(1)
  await queue(11, 12)
  expect(asked()).toEqual([11, 12, 12])
  answer()
  // With the minute before, 600,001 ms have passed since 11 came, one more than a fresh record may
  // have.
  await pass(9 * MINUTE + 1)
  await queue(11)
  expect(asked()).toEqual([11, 12, 12, 11])
  // Lets the last request end, so that it takes up no running place in the next test.
  answer()
  await pass()
})

it('leaves the network to others when it is slow or stopped', async () => {
  phone.network = '3g'
  // Dropped when queued, not kept for a better network; likewise 22, queued while stopped.
  queueDetailPrefetch(rows(21))
  phone.network = '4g'
  stopDetailPrefetch()
  queueDetailPrefetch(rows(22))
  resumeDetailPrefetch()
  // Two requests start within this call. The stop then clears 25 from the queue but lets 23 and 24
  // finish.
  queueDetailPrefetch(rows(23, 24, 25))
  stopDetailPrefetch()
  answer()
  answer()
  await pass()
  expect(asked()).toEqual([23, 24])
})

it('a row of a list fills a page, and never stands for a record that has come whole', async () => {
  const before = Date.now()
  // The row is cached with the present time but without `apiPrefetchCore`, so it doesn't count as
  // fresh and the record is still fetched.
  prepareInstitutionDetailFromList({ id: 31, name: 'Row' })
  queueDetailPrefetch(rows(31))
  answer()
  await pass(MINUTE)
  expect(asked()).toEqual([31])
  // A minute later the row adds its slogan, while name and load time stay those of the record.
  // With a new time, an old record would pass for fresh.
  prepareInstitutionDetailFromList({ id: 31, homeSlogan: 'New' })
  const entry = { apiPrefetchCore: true, fetchedAt: before, inst: { name: 'Whole', homeSlogan: 'New' } }
  expect(peekInstitutionDetailCache(31)).toMatchObject(entry)
})
