import { beforeEach, expect, test, vi } from 'vitest'
import { openConversationStore } from './conversation-store'
import { clearChatLocalCaches } from './local-chats'
import { loadCsMessageCache } from './message-cache'

/** The ids on the server; other conversations have taken those between them. */
let ids: number[]
const message = (id: number | string, more = {}) => ({ id, content: String(id), ...more })

vi.mock('@/phone/storage/files', () => ({ listFiles: async () => [] }))
vi.mock('@/media/cache/prefetch', () => ({ invalidateStaleMediaForRecord: () => [] }))
vi.mock('./chat-calls', () => ({
  async fetchCsMessages(_: number, { afterId = 0, beforeId = Infinity, date = '' }) {
    if (date) return { messages: ids.slice(300, 330).map(id => message(id)) }
    const page = afterId ? ids.filter(id => id > afterId).slice(0, 30) : ids.filter(id => id < beforeId).slice(-30)
    return { messages: page.map(id => message(id)), hasMore: page[0]! > ids[0]!, hasNewer: page.at(-1)! < ids.at(-1)! }
  },
}))

beforeEach(() => {
  vi.useFakeTimers()
  clearChatLocalCaches()
  ids = Array.from({ length: 600 }, (_, at) => 10 * (at + 1))
})

test('a poll brings all that an own message has skipped, however much it is', async () => {
  const store = openConversationStore(1)
  await store.catchUp(false)
  ids.push(...Array.from({ length: 70 }, (_, at) => 6001 + at))
  store.applyMessages([message(6070)])
  expect((await store.catchUp(false)).added).toHaveLength(69)
  expect(store.cache.messages.map(({ id }) => id)).toEqual(ids.slice(-100))
})

test('a jump leaves a gap that closes page by page, and only the stored copy is cut', async () => {
  const store = openConversationStore(1)
  await store.fetchHistory({ beforeId: 101 }, false)
  expect(store.cache.spans).toEqual([
    { from: 0, to: 100 },
    { from: 5710, to: 6000 },
  ])
  while (store.cache.spans.length > 1) await store.fetchHistory({ afterId: store.cache.spans[0]!.to }, false)
  const createdAt = new Date().toISOString()
  const unsent = ['pending-1', 'pending-2'].map(id =>
    message(id, { createdAt, after: 1000, uploadFailed: id === 'pending-2' }),
  )
  store.applyMessages(unsent)
  vi.runAllTimers()

  const stored = loadCsMessageCache(1)
  expect([store.cache.messages.length, stored.messages.length]).toEqual([602, 502])
  expect(stored.spans).toEqual([{ from: 1010, to: 6000 }])
  expect(stored.messages.slice(0, 3)).toMatchObject([...unsent, { id: 1010 }])
  vi.advanceTimersByTime(2 * 86_400_000)
  expect(loadCsMessageCache(1).messages[0]).toMatchObject({ id: 'pending-1', uploadFailed: true })
})

test('before a day that was jumped to, there is more, even if the server does not say so', async () => {
  const store = openConversationStore(1)
  await store.fetchHistory({ date: '2026-09-11' }, false)
  expect(store.cache.spans).toEqual([
    { from: 3010, to: 3300 },
    { from: 5710, to: 6000 },
  ])
})

test('a message keeps its place from the moment of sending until the server has it', async () => {
  const store = openConversationStore(1)
  store.applyMessages([message('pending-1', { clientMsgId: 'pending-1' })])
  ids = [1, 2]
  await store.catchUp(false)
  ids.push(3)
  await store.catchUp(false)
  const order = () => store.cache.messages.map(({ id }) => id)
  expect(order()).toEqual([1, 2, 'pending-1', 3])
  store.applyMessages([message(4, { clientMsgId: 'pending-1' })])
  expect(order()).toEqual([1, 2, 3, 4])
})

test('what was sent in one go keeps its order while one after the other arrives', () => {
  const store = openConversationStore(1)
  const unsent = ['a', 'b', 'c'].map(id => message(`pending-${id}`, { clientMsgId: `pending-${id}`, after: 3 }))
  store.applyMessages([message(3), ...unsent])
  store.applyMessages([message(5, { clientMsgId: 'pending-a' })])
  store.applyMessages([message(4), message(6, { clientMsgId: 'pending-b' })])
  expect(store.cache.messages.map(({ id }) => id)).toEqual([3, 4, 5, 6, 'pending-c'])
})

test('the echo of an upload takes the place of its bubble, and keeps its file', () => {
  const store = openConversationStore(1)
  const sent = { clientMsgId: 'pending-1', senderUid: 7 }
  store.applyMessages([message('pending-1', { ...sent, localPreview: '_doc/a.jpg' })])
  store.applyMessages([message(5, sent), message(5, sent)])
  expect(store.cache.messages).toMatchObject([{ id: 5, localPreview: '_doc/a.jpg' }])
})

test('what arrives for the last account is not stored for the next', async () => {
  const store = openConversationStore(1)
  const late = store.catchUp(false)
  clearChatLocalCaches()
  await late
  store.draft.value = 'secret'
  vi.runAllTimers()
  const next = openConversationStore(1)
  expect([next.cache.messages, next.draft.value]).toEqual([[], ''])
})
