import { expect, test, vi } from 'vitest'

vi.mock('../worker/late-writes', () => ({ settleLateWrites: async () => {} }))
vi.mock('./database', () => ({ tableNamed: () => ({ all: async () => [], change: async () => {} }) }))

async function openWindow() {
  vi.resetModules()
  const { openStorage, startAnewAfter, storage } = await import('./storage')
  await openStorage()
  return { storage, startAnewAfter }
}

test('a window takes over what another one stores, until that is for another person', async () => {
  vi.stubGlobal('addEventListener', () => {})
  const reload = vi.fn()
  vi.stubGlobal('location', { reload })
  const [here, there, third] = [await openWindow(), await openWindow(), await openWindow()]
  there.startAnewAfter((key, value) => key === 'user' && value !== 'Mei')

  here.storage.set('list', ['a'])
  here.storage.set('user', 'Mei')
  await vi.waitFor(() => expect(there.storage.get('user')).toBe('Mei'))
  here.storage.remove('list')
  await vi.waitFor(() => expect(there.storage.get('list')).toBeUndefined())
  expect([there.storage.countChanges('list'), reload.mock.calls.length]).toEqual([2, 0])

  here.storage.set('user', 'Ann')
  here.storage.set('token', "Ann's")
  await vi.waitFor(() => expect(reload).toHaveBeenCalled())
  expect([there.storage.get('user'), there.storage.get('token')]).toEqual(['Mei', undefined])

  // Starting anew while it starts anew has crashed Chromium.
  here.storage.set('user', 'Lin')
  await vi.waitFor(() => expect(third.storage.get('user')).toBe('Lin'))
  expect(reload).toHaveBeenCalledOnce()
})
