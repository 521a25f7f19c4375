import { expect, test, vi } from 'vitest'
import { effectScope } from 'vue'
import { useSystemMessages } from './use-system-messages'

const signIn = { payload: { type: 'security_login', excludeDeviceId: 'this-phone' } }
/** Newest first: nearly all of them tell of this phone's own sign-ins. */
const notices = Array.from({ length: 94 }, (_, at) => ({
  id: 94 - at,
  isRead: false,
  ...(![0, 92, 93].includes(at) && signIn),
}))

vi.mock('@/phone/pages', () => ({ onPageUnload: () => {} }))
vi.mock('@/api/device', () => ({ getDeviceId: () => 'this-phone' }))
vi.mock('@/phone/layers/feedback', () => ({ showToast: () => {} }))
vi.mock('@/shell/push/notices', () => ({}))
vi.mock('@/records/notices/notice-calls', () => ({
  async fetchSystemMessages(limit: number, beforeId = Infinity) {
    const list = notices.filter(({ id }) => id < beforeId).slice(0, limit)
    return { list: structuredClone(list), systemUnread: notices.filter(({ isRead }) => !isRead).length }
  },
  async markSystemMessagesRead(ids: number[]) {
    for (const notice of notices) notice.isRead ||= ids.includes(notice.id)
  },
}))

test('older notices are reached behind pages of hidden ones', async () => {
  const { list, unreadCount } = effectScope().run(useSystemMessages)!
  await list.load()
  expect(list.items.value.map(({ id }) => id)).toEqual([94])
  await list.loadMore()
  expect(list.items.value.map(({ id }) => id)).toEqual([94, 2, 1])
  expect([list.hasMore.value, unreadCount.value]).toEqual([false, 3])
})
