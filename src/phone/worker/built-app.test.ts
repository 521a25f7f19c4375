import { expect, test, vi } from 'vitest'

const CODE = '/assets/page.js'
const kept = new Map<string, Response>()
const nameOf = (file: string | { url: string }) => (typeof file === 'string' ? file : new URL(file.url).pathname)
const cache = {
  keys: async () => [...kept.keys()].map(name => ({ url: `https://app${name}` })),
  match: async (file: string | { url: string }) => kept.get(nameOf(file)),
  put: async (name: string, answer: Response) => void kept.set(name, answer),
}
vi.stubGlobal('caches', { open: async () => cache, delete: async () => kept.clear() })
vi.stubGlobal('clients', { matchAll: async () => [] })
vi.stubGlobal('location', new URL('https://app/'))
vi.stubGlobal('__BUILT_APP__', { page: '<html>', assets: [CODE], shipped: {} })
const { dropBrokenApp, keepApp } = await import('./built-app')

const answerOf = (type: string) => new Response('', { headers: { 'Content-Type': type } })
const answerAll = (type: string) => vi.stubGlobal('fetch', async () => answerOf(type))

test('a page that a proxy sends in place of the app’s code is not kept, and one that was kept goes', async () => {
  answerAll('text/html')
  await expect(keepApp(CODE)).rejects.toThrow(CODE)
  expect([...kept.keys()]).toEqual([])

  answerAll('application/x-javascript')
  await keepApp(CODE)
  await dropBrokenApp()
  expect([...kept.keys()]).toEqual([CODE, '/'])

  kept.set(CODE, answerOf('text/html; charset=utf-8'))
  await dropBrokenApp()
  expect([...kept.keys()]).toEqual([])
})
