/*
 * Checks when a signed address counts as fresh, which of several addresses for one object is kept,
 * and what stored values become when they are shown. The clock is fixed, and lifetimes are given
 * in seconds from `NOW`. Known addresses are module state shared by all cases, so cases use
 * different keys, and within a case the order of the calls matters.
 */
import { beforeEach, describe, expect, it, vi } from 'vitest'
import {
  isSignedUrlFresh,
  pickReusableSignedUrl,
  rememberSignedUrl,
  resolveMediaUrlSync,
  toAbsoluteMediaUrl,
  toMediaDisplaySrc,
} from './media-urls'

vi.mock('@/phone/network/http', () => import('@/phone/testing/http'))
vi.mock('@/base/settings', () => ({
  API_BASE_SETTING: 'http://api.test',
  FORMER_API_HOST_SETTING: '',
  MEDIA_HOST_SETTINGS: { singapore: '', malaysia: '', mainland: 'https://cn.test' },
  MEDIA_STORE_DOMAIN_SETTING: '',
}))

const NOW = 1_800_000_000
const signed = (key: string, seconds: number, signature = 'x') =>
  `https://cn.test/${key}?Expires=${NOW + seconds}&Signature=${signature}`

beforeEach(() => {
  vi.useFakeTimers({ now: NOW * 1000 })
})

describe('signed addresses', () => {
  it('are fresh until ten minutes before their end', () => {
    // The margin is 600 seconds: 599 left is too little, 601 is enough. An address without
    // `Expires` has no end and counts as fresh; a blank one doesn't.
    const urls = [signed('a', 599), signed('a', 601), 'https://cn.test/a', 'https://cn.test/a?Signature=x', ' ']
    expect(urls.map(url => isSignedUrlFresh(url))).toEqual([false, true, true, true, false])
  })

  it('are the only ones whose query does not tell files apart', () => {
    // Same path, other query, no signature: neither may stand in for the other.
    const spoken = ['http://api.test/cefr/tts?text=cat', 'http://api.test/cefr/tts?text=dog']
    expect(spoken.map(toAbsoluteMediaUrl)).toEqual(spoken)
  })

  it('stay as long as they hold, so that no picture loads twice', () => {
    const onScreen = signed('b', 1200, 'old')
    expect(pickReusableSignedUrl(signed('b', 3600), onScreen)).toBe(onScreen)
    // The previous address has only 300 seconds left, so the one remembered by the line above is
    // taken, although the fresh one would last longer.
    expect(pickReusableSignedUrl(signed('b', 3700), signed('b', 300))).toBe(onScreen)
    expect(pickReusableSignedUrl(signed('c', 3600), onScreen)).toBe(signed('c', 3600))
    // Now `onScreen` has 1200 - 900 = 300 seconds left, less than the margin, and gives way.
    vi.advanceTimersByTime(900_000)
    expect(pickReusableSignedUrl(signed('b', 4000), onScreen)).toBe(signed('b', 4000))
    expect(pickReusableSignedUrl('', onScreen)).toBe('')
  })

  it('are never given up for one without a signature', () => {
    const stored = 'https://cn.test/d'
    // Remembered with an expiry of 0, so any signed address of the same object replaces it.
    rememberSignedUrl(stored)
    expect(pickReusableSignedUrl(signed('d', 3600), stored)).toBe(signed('d', 3600))
    // Even alone, the bare address is now exchanged for the signed one.
    expect(pickReusableSignedUrl(stored)).toBe(signed('d', 3600))
  })
})

describe('addresses to show', () => {
  // Each row holds the stored value, the result of `resolveMediaUrlSync` and that of
  // `toMediaDisplaySrc`. They part on static paths, which only the second makes absolute, and on
  // references, which the first turns into "" unless the key is itself a web address.
  it.each([
    ['uploads/e.jpg', 'http://api.test/uploads/e.jpg', 'http://api.test/uploads/e.jpg'],
    ['http://localhost:3000/x.png', 'http://api.test/x.png', 'http://api.test/x.png'],
    ['_doc/x.png', '_doc/x.png', '_doc/x.png'],
    ['/static/x.png', '/static/x.png', 'http://api.test/static/x.png'],
    ['{"key":"f.jpg","updatedAt":1}', '', { key: 'f.jpg', updatedAt: 1 }],
    [{ key: 'https://cn.test/f.jpg' }, 'https://cn.test/f.jpg', { key: 'https://cn.test/f.jpg', updatedAt: 0 }],
    ['[object Object]', '', ''],
    [null, '', ''],
  ])('%j', (value, url, source) => {
    expect(resolveMediaUrlSync(value)).toBe(url)
    expect(toMediaDisplaySrc(value)).toEqual(source)
  })

  it('prefer the known address of the same object', () => {
    rememberSignedUrl(signed('g.jpg', 3600))
    expect(toAbsoluteMediaUrl('uploads/g.jpg')).toBe(signed('g.jpg', 3600))
  })
})
