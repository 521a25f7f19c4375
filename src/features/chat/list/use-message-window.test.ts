import { expect, test, vi } from 'vitest'
import { openConversationStore } from '@/records/chat/conversation-store'
import { useMessageWindow } from './use-message-window'

vi.mock('@/phone/storage/files', () => ({ listFiles: async () => [] }))
vi.mock('@/media/cache/prefetch', () => ({ invalidateStaleMediaForRecord: () => [] }))
vi.mock('@/records/chat/chat-calls', () => ({
  async fetchCsMessages(_: number, { afterId = 0, beforeId = Infinity, date = '' }) {
    const ids = Array.from({ length: 90 }, (_, at) => at + 1)
    const older = ids.filter(id => id < beforeId).slice(-30)
    const page = date ? [1, 2] : afterId ? ids.filter(id => id > afterId).slice(0, 30) : older
    return { messages: page.map(id => ({ id, content: `${id}` })), hasMore: page[0]! > 1 }
  },
}))

test('after a jump to the first day, nothing older is found, and newer messages follow at once', async () => {
  const store = openConversationStore(1)
  const list = useMessageWindow(store, false)
  await list.reach(1, { date: '2026-09-11' })
  await list.loadOlderMessages()
  expect(list.hasMoreOlder.value).toBe(false)
  await list.loadNewerMessages()
  await list.loadNewerMessages()
  expect(list.rows.value.length).toBeGreaterThan(2)
})
