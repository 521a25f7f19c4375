import { expect, test, vi } from 'vitest'
import { effectScope } from 'vue'
import type { ApiRequest } from '@/api/request'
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
vi.mock('@/api/request', () => ({
  async apiRequest({ path }: ApiRequest) {
    const beforeId = Number(/beforeId=(\d+)/.exec(path)?.[1] ?? Infinity)
    const list = notices.filter(({ id }) => id < beforeId).slice(0, 30)
    return { list: structuredClone(list), systemUnread: notices.filter(({ isRead }) => !isRead).length }
  },
}))
vi.mock('@/records/notices/notice-calls', () => ({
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
