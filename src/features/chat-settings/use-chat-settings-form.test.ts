import { expect, test, vi } from 'vitest'
import { effectScope } from 'vue'
import { useChatSettingsForm } from './use-chat-settings-form'

vi.mock('@/session/session-store', () => ({ getUserOwnerKey: () => 'u1', getCurrentUser: () => ({}) }))
vi.mock('@/phone/pages', () => ({ onPageUnload: vi.fn() }))

test('a save keeps what another phone has saved since, and what is typed meanwhile', async () => {
  const { form, showLoaded, save } = effectScope().run(() =>
    useChatSettingsForm('school_1', { nickName: '', replies: [{ id: 'a' }] }),
  )!
  showLoaded({ nickName: '', replies: [{ id: 'a' }] })
  form.value.nickName = '小周'
  const send = vi.fn(async (sent: typeof form.value) => {
    form.value.nickName = '小周老师'
    return sent
  })
  await save(async () => ({ nickName: '', replies: [{ id: 'a' }, { id: 'b' }] }), send)
  expect(send.mock.calls).toEqual([[{ nickName: '小周', replies: [{ id: 'a' }, { id: 'b' }] }]])
  expect(form.value).toEqual({ nickName: '小周老师', replies: [{ id: 'a' }, { id: 'b' }] })
})
