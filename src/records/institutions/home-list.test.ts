/*
 * Checks when the list of the home page comes from the server and when from the phone. The server
 * compares the revision in the request with its own and sends no rows if they match, so the phone
 * must then find them itself. Idle work runs at once here, but storing is asynchronous, so tests
 * that need the stored list wait for its revision.
 */
import { beforeEach, expect, test, vi } from 'vitest'
import { storage } from '@/phone/storage/storage'
import { requests, setServer } from '@/phone/testing/http'
import { loadHomeInstitutions, loadTopHomeInstitutions } from './home-list'

vi.mock('@/phone/network/http', () => import('@/phone/testing/http'))
vi.mock('@/phone/device/system', () => import('@/phone/testing/system'))
vi.mock('@/phone/device/idle', () => ({ whenIdle: (work: () => void) => work() }))

/** Sends its list only to a phone that has another one. */
function serve(revision: string, ...names: string[]): void {
  const list = names.map((name, at) => ({
    id: at + 1,
    name,
    category: 'english',
    coverRef: { key: name, updatedAt: 1 },
  }))
  setServer(({ url }) => {
    const isUnchanged = new URL(url).searchParams.get('known') === revision
    return { data: isUnchanged ? { revision, isUnchanged } : { revision, list } }
  })
}
const namesOf = (rows: readonly { name?: string }[]) => rows.map(({ name }) => name)

// Without a revision, the first request of each test brings the full list, even if an older one is
// still stored.
beforeEach(() => storage.remove('home_institutions_revision_v1'))

test('an unchanged list comes from the phone, also for a page that shows only its first schools', async () => {
  serve('a', 'Oak', 'Elm')
  const rows = await loadHomeInstitutions()
  const again = await loadHomeInstitutions(rows)
  expect(again.every((row, at) => row === rows[at])).toBe(true)
  // One row shown against two loaded: the rows on the page can't stand for the list, so the stored
  // one is read.
  expect(namesOf(await loadHomeInstitutions(rows.slice(0, 1)))).toEqual(['Oak', 'Elm'])
  expect((await loadHomeInstitutions([]))[0]).toMatchObject({ coverRef: { key: 'Oak' } })
  // One request for each load. A stored list that didn't match its revision would have cost
  // another.
  expect(requests).toHaveLength(4)

  serve('b', 'Oak', 'Elm', 'Fir')
  expect(namesOf(await loadHomeInstitutions(rows))).toEqual(['Oak', 'Elm', 'Fir'])
})

test('a phone that has lost the list gets it again', async () => {
  serve('a', 'Oak')
  await loadHomeInstitutions()
  // The revision is written after the list, so once it is there the removal below hits a finished
  // write.
  await vi.waitFor(() => expect(storage.get('home_institutions_revision_v1')).toBe('a'))
  storage.remove('home_institutions_list_v3')
  expect(namesOf(await loadHomeInstitutions())).toEqual(['Oak'])
  // The second request is answered as unchanged, but no stored list has that revision. The
  // revision is dropped, and the third brings the rows.
  expect(requests).toHaveLength(3)
})

test('a long list is stored in steps and read again, and fetched once where its top can’t be had alone', async () => {
  const names = Array.from({ length: 3000 }, (_, at) => `Oak ${at}`)
  serve('long', ...names)
  // More rows than the top holds: none are returned, but the answer is kept, and the next load
  // uses it without a request.
  expect(await loadTopHomeInstitutions()).toEqual([])
  expect(namesOf(await loadHomeInstitutions())).toEqual(names)
  expect(requests).toHaveLength(1)
  await vi.waitFor(() => expect(storage.get('home_institutions_revision_v1')).toBe('long'))
  expect(await storage.read('home_institutions_list_v3')).toMatchObject({ revision: 'long', list: { length: 3000 } })
  expect(namesOf(await loadHomeInstitutions([{ id: 2, name: 'Oak 1' }]))).toEqual(names)
  // With a revision stored, this returns before asking the server, so the count stays at two.
  await loadTopHomeInstitutions()
  expect(requests).toHaveLength(2)
})
