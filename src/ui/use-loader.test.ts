import { beforeEach, expect, test, vi } from 'vitest'
import { effectScope, nextTick, ref } from 'vue'
import { showToast } from '@/phone/layers/feedback'
import { onPageUnload } from '@/phone/pages'
import { useLoader } from './use-loader'
import { usePagedLoader, type ListPage } from './use-paged-loader'

const owner = ref('u1')
vi.mock('@/session/session-store', () => ({ getUserOwnerKey: () => owner.value, getCurrentUser: () => ({}) }))
vi.mock('@/phone/layers/feedback', () => ({ showToast: vi.fn() }))
vi.mock('@/phone/pages', () => ({ onPageUnload: vi.fn() }))

const toasts = () => vi.mocked(showToast).mock.calls.map(([text]) => text)
const onPage = <T>(setup: () => T) => effectScope().run(setup)!

/** Answers the request of that number when the test says so. */
function slowServer<Value>() {
  const waiting: ((answer: Value | Error) => void)[] = []
  const fetch = vi.fn(
    (_: unknown) =>
      new Promise<Value>((resolve, reject) => waiting.push(it => (it instanceof Error ? reject(it) : resolve(it)))),
  )
  async function answer(index: number, value: Value | Error) {
    waiting[index]!(value)
    await new Promise(resolve => setTimeout(resolve))
  }
  return { fetch, answer }
}

beforeEach(() => vi.clearAllMocks())

test('content never stands under another key or account, and nothing arrives once the page is gone', async () => {
  const { fetch, answer } = slowServer<string>()
  const filter = ref('a')
  const cached = () => (filter.value === 'a' ? 'cached' : undefined)
  const { data, state, load } = onPage(() => useLoader(fetch, { key: () => filter.value, cached }))
  void load()
  expect([data.value, state.value]).toEqual(['cached', 'ready'])
  filter.value = 'b'
  await answer(0, 'of a')
  expect([data.value, state.value]).toEqual([undefined, 'loading'])
  void load()
  await answer(2, 'newer')
  await answer(1, 'older')
  expect(data.value).toBe('newer')

  void load()
  owner.value = 'u2'
  await answer(3, 'of u1')
  expect([data.value, fetch.mock.calls.length]).toEqual([undefined, 5])
  vi.mocked(onPageUnload).mock.calls[0]![0]()
  await answer(4, new Error('late'))
  expect([state.value, await load(), toasts()]).toEqual(['loading', false, []])
})

test('a form is saved only after a load, and only a load that was asked for replaces edits or tells of a failure', async () => {
  const { fetch, answer } = slowServer<string>()
  const { data, state, load, refresh, requireLoaded } = onPage(() => useLoader(fetch, { isEdited: () => true }))
  void refresh()
  await answer(0, new Error('silent'))
  expect([state.value, requireLoaded(), toasts().length]).toEqual(['failed', false, 1])
  void refresh()
  await answer(1, 'first')
  void refresh()
  await answer(2, 'over edits')
  void load()
  await answer(3, new Error('服务器忙'))
  expect([data.value, state.value, requireLoaded(), toasts().at(-1)]).toEqual(['first', 'ready', true, '服务器忙'])
  void load()
  await answer(4, 'asked for')
  expect(data.value).toBe('asked for')
})

test('further pages come once each, again after a failure, and never into a reloaded list', async () => {
  const { fetch, answer } = slowServer<ListPage<number>>()
  const filter = ref('a')
  const list = onPage(() => usePagedLoader<number>(fetch, { key: () => filter.value, idOf: id => id }))
  void list.load()
  await answer(0, { items: [1, 2], total: 5 })
  void list.loadMore()
  void list.loadMore()
  await answer(1, new Error('no'))
  void list.loadMore()
  expect(fetch.mock.calls.slice(1).flat()).toEqual(Array(2).fill({ page: 2, offset: 2, last: 2 }))
  await answer(2, { items: [2, 3], total: 5 })
  list.setItems(list.items.value.slice(1))
  expect([list.items.value, list.total.value, list.hasMore.value]).toEqual([[2, 3], 4, true])

  void list.loadMore()
  filter.value = 'b'
  await nextTick()
  await answer(4, { items: [9], total: 1 })
  await answer(3, { items: [4], total: 4 })
  expect([list.items.value, list.hasMore.value, list.isLoadingMore.value]).toEqual([[9], false, false])
})
