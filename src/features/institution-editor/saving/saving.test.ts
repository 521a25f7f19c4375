import { afterEach, beforeEach, expect, test, vi } from 'vitest'
import { effectScope, ref } from 'vue'
import type { ApiRequest } from '@/api/request'
import { sleepMs } from '@/base/timers'
import type { InstitutionRecord } from '@/model/institution/institution'
import { showToast } from '@/phone/layers/feedback'
import { onPageUnload } from '@/phone/pages'
import { storage } from '@/phone/storage/storage'
import { stashInstitutionEditSeed } from '@/records/staff/admin-lists'
import { authApiRequest } from '@/session/auth-request'
import { createEditorCore } from '../core/editor-core'
import type { EditorStore } from '../core/editor-store'
import { useEditorLoad } from '../core/use-editor-load'
import { createNamesStore } from '../names/names-store'
import { useSaving } from './use-saving'

const role = ref('admin')
const owner = ref('u1')

vi.mock('@/session/session-store', () => ({
  getUserOwnerKey: () => owner.value,
  getCurrentUser: () => (owner.value === 'guest' ? null : {}),
  getCurrentRole: () => role.value,
}))
vi.mock('@/session/auth-request', () => import('@/session/testing/auth-request'))
vi.mock('@/media/cache/prefetch', () => ({ prefetchRecordMedia: async () => {} }))
vi.mock('@/base/log', () => ({ writeLogLine: () => {} }))
vi.mock('@/phone/layers/feedback', () => ({ showToast: vi.fn(), showDialog: async () => true }))
vi.mock('@/phone/pages', () => ({
  onPageHide: vi.fn(),
  onPageUnload: vi.fn(),
  goBack: vi.fn(),
  usePage: () => ({ scroller: ref() }),
  usePageTimers: () => ({ laterOnTop: setTimeout }),
}))

const ANSWER_MS = 500
const pass = (ms: number) => vi.advanceTimersByTimeAsync(ms)

let draft: InstitutionRecord
let isOffline: boolean
let isInReview: boolean
/** "draft 甲": what has reached the server, in its order. */
let writes: string[]
let scope = effectScope()

beforeEach(() => {
  vi.useFakeTimers()
  vi.clearAllMocks()
  storage.keys().forEach(storage.remove)
  owner.value = 'u1'
  draft = { nameZh: '原名' }
  isOffline = false
  isInReview = false
  writes = []
  vi.mocked(authApiRequest).mockImplementation(async ({ path, method, data }: ApiRequest) => {
    await sleepMs(ANSWER_MS)
    if (isOffline) throw new Error('网络错误')
    const submittedAt = isInReview ? '2026-05-01T08:00:00.000Z' : null
    const item = { status: 'approved', hasPendingUpdate: isInReview, submittedAt, published: { nameZh: '原名' } }
    if (!method) return { item, draft }
    const { content, note, submitNote } = (data ?? {}) as {
      content?: InstitutionRecord
      note?: string
      submitNote?: string
    }
    draft = content ?? draft
    writes.push([path.split('/').at(-1), content?.nameZh, (note ?? submitNote)?.slice(0, 4)].filter(Boolean).join(' '))
    return {}
  })
})
afterEach(async () => {
  scope.stop()
  await vi.runOnlyPendingTimersAsync()
  vi.useRealTimers()
})

async function open(as: string, other: Partial<EditorStore> = {}) {
  role.value = as
  scope = effectScope()
  vi.mocked(onPageUnload).mockClear()
  const page = scope.run(() => {
    const core = createEditorCore({ id: 7, isAdminMode: as !== 'merchant' })
    const editor = { ...core, names: core.form.add(createNamesStore(core)) }
    core.form.add({ load() {}, content: () => ({}), ...other })
    const loading = useEditorLoad(editor, () => {})
    return { editor, loading, ...useSaving(editor, loading) }
  })!
  const unloadHooks = vi.mocked(onPageUnload).mock.calls.map(([hook]) => hook)
  void page.loading.load()
  await pass(ANSWER_MS)
  return {
    ...page,
    name: () => page.editor.names.name.value.zh,
    rename: (zh: string) => void (page.editor.names.name.value = { zh, en: '' }),
    leave() {
      unloadHooks.forEach(hook => hook())
      scope.stop()
    },
  }
}

test('opening saves nothing, a burst of edits is one save, and an edit undone in flight is sent too', async () => {
  const library = ref('')
  const { rename, editor } = await open('admin', { content: () => ({ address: library.value }) })
  editor.form.withoutCountingAsEdit(() => (library.value = 'arrived later'))
  await pass(5000)
  expect(writes).toEqual([])

  for (const name of ['甲', '乙', '丙']) {
    rename(name)
    await pass(600)
  }
  await pass(600)
  rename('原名')
  await pass(5000)
  expect(writes).toEqual(['draft 丙', 'draft 原名'])
})

test('a publication waits for an autosave that is still uploading, and none follows it', async () => {
  const { rename, onPublish, name } = await open('admin', {
    beforeSave: vi.fn(async () => {}).mockImplementationOnce(() => sleepMs(3000)),
  })
  rename('甲')
  await pass(1100)
  rename('乙')
  void onPublish()
  await pass(10_000)
  expect([writes, name()]).toEqual([['draft 乙', 'publish 乙'], '乙'])
})

test('staff who leave during an upload lose neither it nor their last edit, and find both on return', async () => {
  const address = ref('')
  const first = await open('admin', { content: () => ({ address: address.value }) })
  void first.editor.whileUploading(() => sleepMs(4000)).then(() => (address.value = 'uploaded'))
  first.rename('甲')
  await pass(2000)
  expect(writes).toEqual([])
  first.leave()

  const second = await open('admin')
  await pass(5000)
  expect([writes, draft.address, second.name()]).toEqual([['draft 甲'], 'uploaded', '甲'])
  expect(second.keptWork.offered.value).toBeNull()
})

test('after a failed load nothing is saved over the stored draft', async () => {
  isOffline = true
  stashInstitutionEditSeed({ id: 7, published: { nameZh: '列表里的' } })
  const page = await open('admin')
  expect(page.name()).toBe('列表里的')
  isOffline = false
  page.rename('甲')
  await Promise.all([page.onPublish(), page.saveDraft(), pass(3000)])
  page.leave()
  await pass(3000)
  expect([writes, vi.mocked(showToast).mock.lastCall]).toEqual([[], ['加载失败']])
})

test.each(['merchant', 'admin'])('what the %s could not save is offered at the next opening', async as => {
  const first = await open(as)
  isOffline = true
  first.rename('甲')
  first.leave()
  await pass(3000)
  isOffline = false

  const second = await open(as)
  expect(second.name()).toBe('原名')
  second.keptWork.restore()
  void second.saveDraft()
  await pass(3000)
  expect(writes).toEqual(['draft 甲'])
  second.leave()
  expect((await open(as)).keptWork.offered.value).toBeNull()
})

test('what somebody else has saved meanwhile comes into the form beside one’s own edits', async () => {
  const address = ref('旧地址')
  const store = { load: (record: InstitutionRecord) => void (address.value = record.address ?? '') }
  draft = { nameZh: '原名', address: '旧地址' }
  const page = await open('admin', { ...store, content: () => ({ address: address.value }) })
  const refusal = Object.assign(new Error('林老师刚刚修改了这里的内容'), {
    code: 'NEWER_VERSION',
    body: { changedBy: ['林老师', 'Ms Lin'] },
  })
  vi.mocked(authApiRequest).mockImplementationOnce(async () => {
    draft = { ...draft, address: '新地址' }
    throw refusal
  })
  page.rename('甲')
  await pass(5000)
  expect([page.name(), address.value, writes, draft]).toMatchObject([
    '甲',
    '新地址',
    ['draft 甲'],
    { address: '新地址' },
  ])
  expect(vi.mocked(showToast).mock.lastCall?.[0]).toContain('林老师')
})

test('a submission that comes in while an administrator edits is shown before it can be published', async () => {
  const page = await open('admin')
  vi.mocked(authApiRequest).mockImplementationOnce(async () => {
    isInReview = true
    throw Object.assign(new Error(), { code: 'NEWER_VERSION' })
  })
  page.rename('甲')
  for (const expected of [['draft 甲'], ['draft 甲', 'publish 甲']]) {
    void page.onPublish()
    await pass(5000)
    expect(writes).toEqual(expected)
  }
})

test('an open editor shows what the staff have decided meanwhile, but not at the price of an edit', async () => {
  isInReview = true
  const [school, supervisor] = [await open('merchant'), await open('supervisor')]
  isInReview = false
  draft = { nameZh: '审核时改的' }
  supervisor.rename('甲')
  for (const { loading } of [school, supervisor]) void loading.followReview()
  await pass(ANSWER_MS)
  expect([school.editor.isReviewLocked.value, school.name()]).toEqual([false, '审核时改的'])
  expect(supervisor.name()).toBe('甲')
})

test('restoring brings back the fields that were edited, and no others', async () => {
  const address = ref('')
  const store = () => ({
    load: (record: InstitutionRecord) => void (address.value = record.address ?? ''),
    content: () => ({ address: address.value, region: draft.region }),
  })
  draft = { nameZh: '原名', address: '旧地址', region: 'KLCC' }
  const first = await open('merchant', store())
  address.value = '新地址'
  first.leave()
  await pass(1000)
  draft = { ...draft, region: '槟城' }
  const second = await open('merchant', store())
  second.keptWork.restore()
  expect(second.editor.form.content.value).toMatchObject({ address: '新地址', region: '槟城' })
})

test('nothing is published while a voice has not arrived, and nothing typed is lost by that', async () => {
  const page = await open('admin', { leftBehind: () => '语音没有上传成功' })
  page.rename('甲')
  void page.onPublish()
  await pass(5000)
  expect([page.name(), writes]).toEqual(['甲', ['draft 甲']])
  expect(vi.mocked(showToast).mock.lastCall?.[0]).toBe('语音没有上传成功')
})

test('edits outlast a session that runs out, and never go out under another account', async () => {
  const page = await open('admin')
  page.rename('甲')
  for (const next of ['guest', 'u2']) {
    owner.value = next
    await pass(3000)
    expect(page.keptWork.offered.value).toBeNull()
  }
  owner.value = 'u1'
  await pass(3000)
  expect([writes, page.keptWork.offered.value?.fields.nameZh]).toEqual([[], '甲'])
})

test.each([
  ['merchant', 'onSubmit', ['draft 甲', 'submit 首页展示']],
  ['supervisor', 'onPublish', ['publish 甲 首页展示']],
] as const)('a %s tells the reviewers what has changed, and needs a name', async (as, action, expected) => {
  const page = await open(as)
  page.rename(' ')
  await page[action]()
  expect(vi.mocked(showToast).mock.lastCall).toEqual(['请填写机构中文名称'])
  page.rename('甲')
  void page[action]()
  await pass(5000)
  expect(writes).toEqual(expected)
})
