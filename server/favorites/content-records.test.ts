import { expect, test, vi } from 'vitest'
import { openTestServer } from '../core/test-server'
import { demoAccounts } from '../demo/accounts'
import { ContentLists } from './records'

const { api, services, as } = await openTestServer()

const start = Date.now()
/** A moment of the past, the later the larger. */
const at = (minute: number) => start - 600_000 + minute * 60_000
const school = (id: number, time: object) => ({ type: 'institution', id, title: `学校${id}`, ...time })
const gone = (id: number, minute: number) => ({ type: 'institution', id: String(id), removedAt: at(minute) })

async function sync(sent: object, account: Parameters<typeof as>[0] = 'parent') {
  const nothing = { favorites: [], history: [], removedFavorites: [], removedHistory: [] }
  const payload = { ...nothing, clearHistory: false, historyClearedAt: 0, ...sent }
  const answer = await api.inject({
    method: 'POST',
    url: '/user/content-records/sync',
    headers: as(account),
    payload,
  })
  const { favorites = payload.favorites, history = payload.history, ...times } = answer.json()
  const ids = (list: { id: number }[]) => list.map(({ id }) => id)
  return { favorites: ids(favorites), history: ids(history), ...times }
}

test('of what several phones say of a thing, the latest holds', async () => {
  const favorites = [school(2, { favoritedAt: at(2) }), school(1, { favoritedAt: at(1) })]
  expect((await sync({ favorites })).favorites).toEqual([2, 1])
  expect((await sync({ favorites: [school(3, { favoritedAt: at(3) })] })).favorites).toEqual([3, 2, 1])
  expect((await sync({ removedFavorites: [gone(2, 4), gone(3, 1)] })).favorites).toEqual([3, 1])
  // The first phone still has it.
  expect((await sync({ favorites })).favorites).toEqual([3, 1])
  expect((await sync({ favorites: [school(2, { favoritedAt: at(5) })] })).favorites).toEqual([2, 3, 1])
  expect((await sync({}, 'merchant')).favorites).toEqual([])
})

test('a cleared history comes back from no phone, and what is viewed later stays', async () => {
  const views = (first: number, last: number) =>
    Array.from({ length: last - first + 1 }, (_, i) => school(last - i, { viewedAt: at(0) + last - i }))
  expect((await sync({ history: views(1, 40) })).history).toHaveLength(40)
  const { history } = await sync({ history: views(31, 60) })
  expect([history.length, history[0], history.at(-1)]).toEqual([50, 60, 11])
  expect((await sync({ removedHistory: [gone(60, 1)] })).history[0]).toBe(59)

  const cleared = { clearHistory: true, historyClearedAt: at(6) }
  expect(await sync(cleared)).toMatchObject({ history: [], historyClearedAt: at(6) })
  const late = { history: [school(7, { viewedAt: at(7) }), ...views(1, 9)] }
  expect(await sync(late)).toMatchObject({ history: [7], historyClearedAt: at(6) })
  // A phone whose clock is a day ahead has cleared its own.
  expect((await sync({ historyClearedAt: start + 86_400_000 })).history).toEqual([7])
})

test('staff empty the lists of everybody, and a deleted account leaves none', async () => {
  const favorites = [school(1, { favoritedAt: at(1) })]
  await sync({ favorites }, 'merchant')
  const wipe = (confirm: boolean, account: 'admin' | 'parent' = 'admin') =>
    api.inject({
      method: 'POST',
      url: '/admin/clear-all-content-records',
      headers: as(account),
      payload: { confirm },
    })
  expect([(await wipe(false)).statusCode, (await wipe(true, 'parent')).statusCode]).toEqual([400, 403])
  expect((await wipe(true)).json()).toEqual({ counts: { favorites: 4, browseHistory: 1 } })
  const { contentRecordsWipedAt, ...lists } = await sync({ favorites }, 'merchant')
  expect(lists).toMatchObject({ favorites: [], history: [] })
  expect(contentRecordsWipedAt).toBeGreaterThanOrEqual(start)

  vi.useFakeTimers({ now: Date.now() + 60_000, toFake: ['Date'] })
  const again = [school(1, { favoritedAt: Date.now() })]
  expect((await sync({ favorites: again }, 'merchant')).favorites).toEqual([1])
  services.deletion.complete(demoAccounts.merchant.id)
  vi.useRealTimers()
  expect(services.db.collection(ContentLists).get(demoAccounts.merchant.id)).toBeUndefined()
})

test('syncs do not add up without end, and a full account can still remove', async () => {
  const large = (first: number) =>
    Array.from({ length: 30 }, (_, i) => school(first + i, { favoritedAt: Date.now(), note: 'x'.repeat(40_000) }))
  expect((await sync({ favorites: large(100) }, 'promoter')).favorites).toHaveLength(30)
  expect((await sync({ favorites: large(200) }, 'promoter')).error).toBe('STORAGE_FULL')
  const removedFavorites = large(100).map(({ type, id }) => ({ type, id, removedAt: Date.now() }))
  expect((await sync({ favorites: large(200), removedFavorites }, 'promoter')).favorites).toHaveLength(30)
})
