import { afterEach, expect, test, vi } from 'vitest'
import { showToast } from './feedback'
import { toast } from './state'

vi.mock('../pages', () => ({ coverBackKey: () => () => {} }))
vi.mock('./open-layers', () => ({ raiseStage() {}, openLayer: vi.fn() }))
vi.mock('./ActionSheet.vue', () => ({ default: {} }))
vi.mock('./DialogBox.vue', () => ({ default: {} }))

afterEach(() => void vi.useRealTimers())

test.each([
  ['已保存', undefined, 1500],
  ['该用户还不是语言机构。请先不填 UID，再到「用户权限」将其设为语言机构，并在那里绑定机构', undefined, 4500],
  ['This is not possible any more. Please refresh and try again', undefined, 3000],
  ['Saved without a connection, and sent as soon as there is one', 800, 800],
])('"%s" can be read before it goes', (text, duration, leastMs) => {
  vi.useFakeTimers()
  showToast(text, { duration })
  vi.advanceTimersByTime(leastMs - 1)
  expect(toast.value?.text).toBe(text)
  vi.advanceTimersByTime(duration ? 1 : 6000)
  expect(toast.value).toBeNull()
})
