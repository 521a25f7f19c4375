import { afterEach, beforeEach, expect, test, vi } from 'vitest'
import { effectScope, reactive, ref } from 'vue'
import { showToast } from '@/phone/layers/feedback'
import { goBack, onPageShow } from '@/phone/pages'
import { storage } from '@/phone/storage/storage'
import { persistAdminPageCacheFields, readAdminPageCache, restoreAdminPageCacheFields } from './page-cache'
import { useStaffLoader } from './use-staff-loader'
import { useStaffPage } from './use-staff-page'

let role = 'admin'
let path = ''
vi.mock('@/session/session-store', () => ({
  getUserOwnerKey: () => 'u1',
  getCurrentUser: () => ({}),
  getCurrentRole: () => role,
  isLoggedIn: () => true,
}))
vi.mock('@/session/login-redirect', () => ({ ensureLogin: () => true }))
vi.mock('@/phone/layers/feedback', () => ({ showToast: vi.fn() }))
vi.mock('@/phone/pages', () => ({
  onPageShow: vi.fn(),
  onPageUnload: vi.fn(),
  goBack: vi.fn(async () => {}),
  usePage: () => ({ route: { path } }),
  usePageTimers: () => ({ later: setTimeout, laterOnTop: setTimeout }),
}))

const DAY_MS = 86_400_000
const onPage = <T>(setup: () => T) => effectScope().run(setup)!
const toasts = () => vi.mocked(showToast).mock.calls.map(([text]) => text)

beforeEach(() => {
  vi.clearAllMocks()
  vi.useFakeTimers()
})
afterEach(() => vi.useRealTimers())

test.each([
  ['supervisor', 'subPkgAdminExtra/user-manage/user-manage', undefined, '仅管理员可访问'],
  ['merchant', 'subPkgAdmin/institution-edit/institution-edit', 'staff', '无权限编辑'],
  ['admin', 'subPkgAdmin/merchant/merchant', 'merchants', '仅语言机构账号可访问'],
  ['admin', 'subPkgAdmin/institution-edit/institution-edit', 'merchants', '仅语言机构可编辑展示信息'],
] as const)('a refused %s at %s is told and taken back, and nothing is loaded', async (who, where, audience, told) => {
  const onActivated = vi.fn()
  role = who
  path = where
  onPage(() => useStaffPage({ audience, onActivated }))
  vi.mocked(onPageShow).mock.calls[0]![0]()
  expect(goBack).not.toHaveBeenCalled()
  await vi.advanceTimersByTimeAsync(500)
  expect(goBack).toHaveBeenCalledOnce()
  expect([toasts(), onActivated.mock.calls]).toEqual([[told], []])
})

test('a stored entry is good for seven days, and a damaged one is none', () => {
  const store = (key: string, age: number) =>
    storage.set(`admin_page_cache_v1_${key}`, JSON.stringify({ savedAt: Date.now() - age }))
  store('kept', 7 * DAY_MS)
  store('old', 7 * DAY_MS + 1)
  storage.set('admin_page_cache_v1_damaged', '{"list": [')
  expect(['kept', 'old', 'damaged'].map(key => readAdminPageCache(key) !== null)).toEqual([true, false, false])
})

test('fields come back as they were persisted, whatever the page has edited since', () => {
  const list = ref(['a'])
  persistAdminPageCacheFields({ list, chosen: ref(null) }, 'fields')
  list.value.push('unsaved')
  const next = { list: ref([]), chosen: ref(3), tab: ref('all') }
  expect(restoreAdminPageCacheFields(next, 'fields')).toBe(true)
  expect(reactive(next)).toEqual({ list: ['a'], chosen: null, tab: 'all' })
})

test('a page tells of a failed reload only once what it shows is stale', async () => {
  const fetch = vi.fn(async () => ['a'])
  const { data, reload } = onPage(() => useStaffLoader(fetch))
  await reload()
  fetch.mockRejectedValue(new Error('down'))
  await reload()
  expect([data.value, toasts()]).toEqual([['a'], []])
  vi.advanceTimersByTime(120_001)
  await reload()
  expect([data.value, toasts()]).toEqual([['a'], ['down']])
})
