import { beforeEach, expect, it, vi } from 'vitest'
import { storeAuthTokens } from '@/api/tokens'
import { toRecord } from '@/base/fields'
import { requests, setServer } from '@/phone/testing/http'
import { signMediaKey } from './sign-batches'
import { signMediaKeys } from './signed-urls'

vi.mock('@/phone/network/http', () => import('@/phone/testing/http'))
vi.mock('@/phone/storage/protected-key', () => import('@/phone/testing/protected-key'))
vi.mock('@/phone/device/system', () => ({
  appOrigin: () => 'http://api.test',
  getCachedSystemInfo: () => ({ language: 'zh-CN', timeZone: '' }),
}))

const keysOf = (data: unknown) => toRecord(data).keys as string[]
const sign = (data: unknown) => ({
  data: { items: keysOf(data).map(key => ({ key, signed: `https://cn.test/${key}` })) },
})
const sizes = () => requests.map(({ data }) => keysOf(data).length)

beforeEach(() => {
  // Past the cool-down that the last test may have left.
  vi.useFakeTimers({ now: Date.now() + 60_000 })
  setServer(({ data }) => sign(data))
})

it('pictures that come up together are signed in one request, and once a run', async () => {
  const urls = Promise.all(['a', 'b', '/a'].map(key => signMediaKey(key, { variant: 'list' })))
  await vi.runAllTimersAsync()
  expect(await urls).toEqual(['https://cn.test/a', 'https://cn.test/b', 'https://cn.test/a'])
  expect(await signMediaKey('b', { variant: 'list' })).toBe('https://cn.test/b')
  expect(requests.map(({ data }) => data)).toEqual([{ keys: ['a', 'b'], readRegion: 'cn', variant: 'list' }])
})

it('a picture that comes up while its address is on the way waits for that one', async () => {
  const first = signMediaKey('on the way')
  setServer(async ({ data }) => {
    await new Promise(resolve => setTimeout(resolve, 500))
    return sign(data)
  })
  await vi.advanceTimersByTimeAsync(400)
  const second = signMediaKey('on the way')
  await vi.runAllTimersAsync()
  expect(await second).toBe(await first)
  expect(requests).toHaveLength(1)
})

it('after a long scroll the pictures on screen come before those that went by', async () => {
  const passed = Array.from({ length: 30 }, (_, n) => signMediaKey(`passed ${n}`))
  await vi.advanceTimersByTimeAsync(400)
  const onScreen = signMediaKey('on screen')
  await vi.runAllTimersAsync()
  await Promise.all([...passed, onScreen])
  expect(keysOf(requests[1]?.data)[0]).toBe('on screen')
  expect(sizes()).toEqual([10, 10, 10, 1])
})

it('signed-in people get larger batches', async () => {
  storeAuthTokens({ token: 'a.b.c' })
  const signing = signMediaKeys(Array.from({ length: 95 }, (_, n) => `many ${n}`))
  await vi.runAllTimersAsync()
  expect((await signing).items).toHaveLength(95)
  expect(sizes()).toEqual([40, 40, 15])
})

it('a faulty server is asked three times', async () => {
  setServer(() => ({ status: 503, data: { message: 'down' } }))
  const signing = expect(signMediaKeys(['c'])).rejects.toThrow('down')
  await vi.runAllTimersAsync()
  await signing
  expect(requests).toHaveLength(3)
})

it('a busy server is left alone for 12 seconds, and pictures that come up meanwhile wait', async () => {
  setServer(() => ({ status: 429 }))
  const refused = expect(signMediaKeys(['d'])).rejects.toMatchObject({ statusCode: 429 })
  await vi.advanceTimersByTimeAsync(200)
  await refused
  expect(requests).toHaveLength(1)
  setServer(({ data }) => sign(data))
  expect(await signMediaKeys(['d'])).toEqual({ items: [], skipped: 'cooldown' })
  const url = signMediaKey('d')
  await vi.advanceTimersByTimeAsync(11_000)
  expect(requests).toHaveLength(0)
  await vi.runAllTimersAsync()
  expect(await url).toBe('https://cn.test/d')
})
