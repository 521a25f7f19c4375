/*
 * Runs the list and its refresh together, with the server, the page and the clock under the tests'
 * control, and checks which schools show and how often the server is asked. A test sets the answer
 * of the server, calls `start`, then moves time by hand so that loads and page visits take their
 * course. Storage outlives a single test unless something clears it, so the order of the tests can
 * matter.
 */
import { effectScope, ref } from 'vue'
import { beforeEach, expect, onTestFinished, test, vi } from 'vitest'
import { appEventBus } from '@/base/event-bus'
import { storage } from '@/phone/storage/storage'
import { noNetwork, requests, setServer } from '@/phone/testing/http'
import { useInstitutionList } from './use-institution-list'
import { useListRefresh } from './use-list-refresh'

/**
 * `vi.mock` factories are lifted above the imports, so the object they use has to be hoisted too.
 * `show` holds the hook registered last.
 */
const page = vi.hoisted(() => ({ show: () => {}, scroller: { value: { scrollTop: 0 } } }))
vi.mock('@/phone/network/http', () => import('@/phone/testing/http'))
vi.mock('@/phone/device/system', () => import('@/phone/testing/system'))
vi.mock('@/phone/storage/protected-key', () => import('@/phone/testing/protected-key'))
vi.mock('@/phone/pages', async () => ({
  ...(await import('@/phone/testing/pages')),
  usePage: () => page,
  usePageTimers: () => ({ later: setTimeout }),
  onPageShow: (hook: () => void) => (page.show = hook),
  onPageHide: () => {},
}))

/** Schools that cost as much as their id. */
const answer = (...ids: number[]) => ({ data: { list: ids.map(id => ({ id, tuition: `1周 RM ${id}` })) } })
const loads = () => requests.length

async function start() {
  const keyword = ref('')
  const scope = effectScope()
  onTestFinished(() => scope.stop())
  const list = scope.run(() => useInstitutionList(keyword, () => false))!
  // By price, the order follows the ids. This sort also keeps a load from storing the first
  // schools, which happens under `smart` alone.
  list.sort.value = 'price-asc'
  const news = scope.run(() => useListRefresh(list))!
  await vi.advanceTimersByTimeAsync(0)
  return { keyword, ...list, ...news, order: () => list.shown.value.map(({ id }) => id) }
}

beforeEach(() => {
  vi.useFakeTimers({ now: Date.now() + 3_600_000 })
  storage.remove('home_institutions_list_v3')
  page.scroller.value.scrollTop = 0
})

test('the first schools stay when the phone has lost the others, or the server has none for once', async () => {
  storage.set('home_first_institutions_v1', { list: [{ id: 7 }] })
  setServer(noNetwork)
  const { order, refresh, sort } = await start()
  expect(order()).toEqual([7])
  // Without `smart`, the empty answer would not get as far as `keepFirstHomeInstitutions`, and the
  // last check would prove nothing.
  sort.value = 'smart'
  setServer(() => answer())
  await refresh()
  expect(order()).toEqual([])
  await vi.advanceTimersByTimeAsync(10_000)
  expect(storage.get('home_first_institutions_v1')).toEqual({ list: [{ id: 7 }] })
})

test('whatever changes during a load is fetched by one more', async () => {
  let respond = () => {}
  setServer(() => new Promise(resolve => (respond = () => resolve(answer(1)))))
  await start()
  for (let count = 0; count < 3; count++) appEventBus.emit('institutions_list_changed', { id: null })
  // The three events fall into the first load and set one flag: answer 1 leads to request 2,
  // answer 2 to none.
  for (let count = 0; count < 3; count++) {
    respond()
    await vi.advanceTimersByTimeAsync(0)
  }
  expect(loads()).toBe(2)
})

test('a list that shows again is fetched when it is old, or when the last load has failed', async () => {
  setServer(() => answer(1))
  const { hasFailed, order } = await start()
  const showAfter = async (ms: number) => {
    await vi.advanceTimersByTimeAsync(ms)
    page.show()
    await vi.advanceTimersByTimeAsync(500)
    return loads()
  }
  // The check runs about 350 ms after the show. At 80,350 ms the list is younger than 90,000, so
  // nothing is fetched; the next visit checks at about 90,850 and asks again.
  expect(await showAfter(80_000)).toBe(1)
  setServer(noNetwork)
  expect(await showAfter(10_000)).toBe(1)
  expect([hasFailed.value, order()]).toEqual([true, [1]])
  setServer(() => answer(2))
  // After a failure, 3 seconds are enough to be due. The second event finds a load under way and
  // is dropped, not queued.
  appEventBus.emit('home_network_recovered')
  appEventBus.emit('home_network_recovered')
  await vi.advanceTimersByTimeAsync(0)
  expect([loads(), hasFailed.value, order()]).toEqual([1, false, [2]])
})

test('a start does not have the pictures signed again that the list has just brought', async () => {
  storage.remove('media_disk_weak_check_at')
  setServer(({ path }) =>
    path.startsWith('/media/')
      ? { data: { items: [] } }
      : { data: { list: [{ id: 1, introImages: ['/uploads/a.jpg'] }] } },
  )
  await start()
  const showAgain = async () => {
    page.show()
    await vi.advanceTimersByTimeAsync(500)
    return requests.map(({ path }) => path)
  }
  // `isStart` still holds at the first show. At the second the list is too fresh for a load, so
  // the picture check goes ahead.
  expect(await showAgain()).toEqual(['/institutions/public'])
  expect(await showAgain()).toEqual(['/institutions/public', '/media/sign'])
})

test('news leave the cards where they are while somebody reads them', async () => {
  const ids = Array.from({ length: 20 }, (_, index) => index + 10)
  setServer(() => answer(...ids))
  const { keyword, order, refresh, showMore, sort } = await start()
  for (let count = 0; count < 30; count++) showMore()
  expect(order()).toEqual(ids)
  page.scroller.value.scrollTop = 900
  setServer(() => answer(1, ...ids.filter(id => id !== 12)))
  await refresh()
  // All 20 cards were pinned, so 1 goes last although it is the cheapest.
  expect(order()).toEqual([...ids.filter(id => id !== 12), 1])

  page.scroller.value.scrollTop = 0
  await refresh()
  expect(order()).toHaveLength(20)
  expect(order().slice(0, 3)).toEqual([1, 10, 11])

  page.scroller.value.scrollTop = 900
  sort.value = 'hot'
  expect(order()).toEqual([1, 10])
  // Raises the limit to 3; the change of keyword must bring it back to 2.
  showMore()
  keyword.value = 'x'
  expect(order()).toEqual([])
  keyword.value = ''
  expect(order()).toEqual([1, 10])
})

test('a start without network begins with the first schools, and has all of them soon after', async () => {
  const ids = Array.from({ length: 20 }, (_, index) => index + 1)
  setServer(() => answer(...ids))
  const { sort } = await start()
  sort.value = 'smart'
  await vi.advanceTimersByTimeAsync(100_000)
  // The first load ran under `price-asc` and stored no first schools. This one, due after 90
  // seconds, does.
  page.show()
  await vi.advanceTimersByTimeAsync(10_000)
  setServer(noNetwork)
  const scope = effectScope()
  onTestFinished(() => scope.stop())
  const list = scope.run(() => useInstitutionList(ref(''), () => false))!
  expect(list.rows.value).toHaveLength(6)
  await scope.run(() => useListRefresh(list))!.refresh()
  expect(list.rows.value).toHaveLength(20)
})
