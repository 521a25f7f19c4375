import { expect, test, vi } from 'vitest'
import type { InstitutionRecord } from '@/model/institution/institution'
import { createEditorCore } from '../core/editor-core'
import { createIntroStore } from './intro-store'

vi.mock('@/session/session-store', () => ({ getCurrentRole: () => 'merchant' }))
vi.mock('@/media/cache/disk-cache', () => ({ adoptLocalMediaFile: async () => {} }))
vi.mock('@/phone/layers/feedback', () => ({ showToast: vi.fn(), showLoading: vi.fn(), hideLoading: vi.fn() }))

function open(content: InstitutionRecord, hasArrived: (path: string) => boolean) {
  const core = createEditorCore({ id: 1, isAdminMode: false })
  const sendImage = (path: string) =>
    hasArrived(path) ? Promise.resolve({ url: path.replace('_doc/', '/media/') }) : new Promise<never>(() => {})
  const store = createIntroStore({ ...core, sendImage, pickImages: async () => ['_doc/a', '_doc/b', '_doc/c'] })
  store.load(content)
  return { ...store, arrived: () => JSON.stringify(store.content().introImages).match(/media.\w/g) }
}

test('pictures are in the form as they arrive, and a reload sends the others again, each once', async () => {
  const first = open({}, path => path === '_doc/a')
  void first.pickIntroImagesBatch(8)
  await expect.poll(first.arrived).toEqual(['media/a'])
  expect(first.localDrafts()).toEqual({ introUploads: ['_doc/b', '_doc/c'] })

  const second = open({ ...first.content(), ...first.localDrafts() }, () => true)
  await expect.poll(second.arrived).toEqual(['media/a', 'media/b', 'media/c'])
  await expect.poll(second.localDrafts).toBeNull()
})
