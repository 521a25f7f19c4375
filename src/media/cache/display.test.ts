/*
 * Checks how a picture's reference turns into something to show, across display, downloads and
 * disk cache, with network and phone files replaced by test doubles. `serve` plays both servers:
 * it signs keys with a running number and gives media requests the status a test picks, so an
 * expected address also tells which signing it came from. The last two tests cover private files,
 * which are fetched from the API server with the account's token instead of a signature.
 */
import { beforeEach, describe, expect, it, vi } from 'vitest'
import { storeAuthTokens, writeAccessToken } from '@/api/tokens'
import { toRecord } from '@/base/fields'
import { noNetwork, requests, setServer } from '@/phone/testing/http'
import { setSession } from '@/session/session-store'
import { resolvePrivateMediaTemps } from '../signing/private-media'
import { findDisplaySource, resolveCachedMediaSrc, resolveMediaDisplayUrl } from './display'

vi.mock('@/base/timers', () => ({ sleepMs: async () => {} }))
vi.mock('@/phone/network/http', () => import('@/phone/testing/http'))
vi.mock('@/phone/storage/files', () => import('@/phone/testing/files'))
vi.mock('@/phone/storage/protected-key', () => import('@/phone/testing/protected-key'))
vi.mock('@/phone/device/system', () => ({
  appOrigin: () => 'http://api.test',
  getCachedSystemInfo: () => ({ deviceId: 'phone', language: 'zh-CN', timeZone: '' }),
}))

const ref = (key: string, updatedAt = 3) => ({ key, updatedAt })
const paths = () => requests.map(({ url }) => url.replace(/^http:\/\/(\w+)\.test/, '$1')).join(' ')
let signature = 0

/** `media` answers for the media store. */
function serve(media: (path: string) => number = () => 200): void {
  setServer(({ path, url, data }) => {
    if (!path.startsWith('/media/sign')) return { status: media(url), data: path }
    const keys = toRecord(data).keys as string[]
    return { data: { items: keys.map(key => ({ key, signed: `http://store.test/${key}?Signature=${++signature}` })) } }
  })
}

beforeEach(() => {
  // Only the counter and the server start over here. The disk index and the remembered sources are
  // module variables that outlast a test, so the tests for signed pictures use different names,
  // `a.jpg` to `e.jpg`.
  signature = 0
  serve()
})

describe('a picture', () => {
  it('comes from its signed address, and from this phone once it was downloaded', async () => {
    expect(await resolveMediaDisplayUrl(ref('a.jpg'))).toBe('http://store.test/a.jpg?Signature=1&v=3')
    // The address is returned while its download is merely queued, so the test waits until the
    // index holds the file.
    await vi.waitFor(() => expect(findDisplaySource(ref('a.jpg'), 'full').source).toMatch(/^_doc/))
    setServer(noNetwork)
    expect(await resolveMediaDisplayUrl(ref('a.jpg'))).toBe('_doc/media-cache/a.jpg_3.jpg')
    expect(await resolveMediaDisplayUrl(ref('a.jpg'), { variant: 'list' })).toBe('_doc/media-cache/a.jpg_3.jpg')
  })

  it('stands in for its other sizes until they are there', async () => {
    await resolveMediaDisplayUrl(ref('b.jpg'), { requireLocal: true })
    const source = '_doc/media-cache/b.jpg_3.jpg'
    // For a list the full file counts as current, hence exact; a gallery size has no such rule and
    // gets the same file only as a substitute.
    expect(findDisplaySource(ref('b.jpg'), 'list')).toEqual({ source, isExact: true })
    expect(findDisplaySource(ref('b.jpg'), 'gallery')).toEqual({ source, isExact: false })
    // The copy has version 3, too old for 4, but the signature is remembered by key and serves
    // again with the new `v`.
    const successor = 'http://store.test/b.jpg?Signature=1&v=4'
    expect(findDisplaySource(ref('b.jpg', 4), 'full')).toEqual({ source: successor, isExact: true })
    expect(findDisplaySource(ref('c.jpg'), 'full')).toEqual({ source: '', isExact: false })
    expect([ref('b.jpg'), ref('c.jpg')].map(value => resolveCachedMediaSrc(value, '_doc/mine.jpg'))).toEqual([
      source,
      '_doc/mine.jpg',
    ])
  })

  it('that the media store refuses comes from the API server, else by a new signature', async () => {
    serve(url => (url.startsWith('http://api.test/uploads/') ? 200 : 403))
    expect(await resolveMediaDisplayUrl(ref('d.jpg'), { requireLocal: true })).toBe('_doc/media-cache/d.jpg_3.jpg')
    // `d.jpg` used up signature 1, so `e.jpg` is refused with 2, then refused by the API server,
    // and the forced retry signs anew as 3.
    serve(url => (url.includes('Signature=3') ? 200 : 403))
    expect(await resolveMediaDisplayUrl(ref('e.jpg'), { requireLocal: true })).toBe('_doc/media-cache/e.jpg_3.jpg')
  })

  it.each([
    ['https://example.com/a.jpg', 'https://example.com/a.jpg'],
    ['_doc/a.jpg', '_doc/a.jpg'],
    ['x.jpg', 'http://api.test/x.jpg'],
    [null, ''],
  ])('%s needs no signature', async (value, source) => {
    expect(await resolveMediaDisplayUrl(value)).toBe(source)
    expect(requests).toEqual([])
  })
})

it('private files are kept for the account that saw them, and for nobody else', async () => {
  const passport = '/user/passport/1.jpg'
  expect(await resolvePrivateMediaTemps([passport])).toEqual({ [passport]: '' })
  storeAuthTokens({ token: 'a.b.c' })
  setSession({ user: { uid: 1 } })
  const files = await resolvePrivateMediaTemps([passport, passport, 'other.jpg'])
  expect(Object.keys(files)).toEqual([passport])
  expect(await resolvePrivateMediaTemps([passport])).toEqual(files)
  // One request for three calls: signed out nothing was sent, and the last call reused the file.
  expect(paths()).toBe('api/user/passport/1.jpg')

  setSession({ token: 'd.e.f', user: { uid: 2 } })
  await resolvePrivateMediaTemps([passport])
  expect(requests).toHaveLength(2)
})

it('private files come with a live token', async () => {
  storeAuthTokens({ token: 'a.b.c', refreshToken: 'r' })
  // An `exp` of 1 is one second after the epoch, so this token has run out and needs a refresh
  // before either download.
  writeAccessToken(`a.${btoa('{"exp":1}')}.c`)
  setServer(({ path }) => ({ data: path.includes('refresh') ? { token: 'live.b.c', refreshToken: 's' } : 'picture' }))
  await Promise.all([resolvePrivateMediaTemps(['/user/a.jpg']), resolveMediaDisplayUrl('/user/b.jpg')])
  // The first request is the refresh that both downloads share; a second one would make this list
  // too long.
  const [, ...downloads] = requests
  expect(downloads.map(({ headers }) => headers)).toEqual(Array(2).fill({ Authorization: 'Bearer live.b.c' }))
})
