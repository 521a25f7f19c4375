import { beforeEach, expect, test, vi } from 'vitest'
import { PhoneFailure } from '@/phone/failure'
import { showDialog, showToast } from '@/phone/layers/feedback'
import { useAction } from './use-action'

vi.mock('@/phone/layers/feedback', () => ({ showToast: vi.fn(), showDialog: vi.fn() }))
vi.spyOn(console, 'error').mockImplementation(() => {})

const toasts = () => vi.mocked(showToast).mock.calls.map(([text]) => text)

beforeEach(() => vi.clearAllMocks())

test('while one action runs, a second one does nothing; the mark goes even when it fails', async () => {
  const { act, busy, busyWith } = useAction<number>()
  let fail = (_: Error) => {}
  const first = act(() => new Promise((_, reject) => (fail = reject)), { mark: 7 })
  const second = vi.fn()
  expect(await act(second, { mark: 8 })).toBe(false)
  expect(second).not.toHaveBeenCalled()
  expect([busy.value, busyWith.value]).toEqual([true, 7])

  fail(new Error('余额不足'))
  expect(await first).toBe(false)
  expect(toasts()).toEqual(['余额不足'])
  expect([busy.value, busyWith.value]).toEqual([false, null])
  expect(await act(async () => {})).toBe(true)
})

test('a "no" in the dialog ends it silently, before anything is marked busy', async () => {
  const { act, busy } = useAction()
  const work = vi.fn()
  vi.mocked(showDialog).mockImplementationOnce(async () => {
    expect(busy.value).toBe(false)
    return false
  })
  expect(await act(work, { confirm: { title: '删除？' } })).toBe(false)
  expect(work).not.toHaveBeenCalled()
  expect(showToast).not.toHaveBeenCalled()
})

test.each([
  ['a dismissed picker is no failure', new PhoneFailure('chooseImage:fail cancel'), undefined],
  [
    'nor is one that a module above has renamed',
    Object.assign(new Error('已取消'), { code: 'MEDIA_PICKER_CANCELLED' }),
    undefined,
  ],
  ['a server may speak of a cancelled order', new Error('订单已取消'), '订单已取消'],
  ['what the phone says is for programs', new PhoneFailure('saveFile:fail no space'), '保存失败'],
  ['so is what a broken program says', new TypeError('x is undefined'), '保存失败'],
  ['or one that reads a web page as data', new SyntaxError("Unexpected token '<'"), '保存失败'],
  ['or the browser', new DOMException('The request is not allowed', 'NotAllowedError'), '保存失败'],
  ['a raw rejection has no words', { statusCode: 502 }, '保存失败'],
])('%s', async (_, error, toast) => {
  await useAction().act(() => Promise.reject(error), { failed: '保存失败' })
  expect(toasts()).toEqual(toast === undefined ? [] : [toast])
})
