/*
 * Checks how stored media values become store keys, cache names and lists of what to sign. Parsing
 * comes first, since the signing and collecting checks build on the same strict and lenient
 * readings. The hosts are made up and nothing goes over the network, so the outcomes depend only
 * on the text of each value and the mocked settings.
 */
import { describe, expect, it, vi } from 'vitest'
import {
  collectMediaRefs,
  collectMediaUrls,
  isLocalOrStaticPath,
  isPrivateApiMediaPath,
  mediaDiskIndexKey,
  mediaDisplayMemoKey,
  mediaKeyFromUrl,
  mediaWorkKey,
  normalizeMediaValue,
  parseMediaRef,
  parseMediaRefFromValue,
  parseMediaRefOrKey,
  signableMediaKey,
  signableMediaKeys,
} from './media-ref'

// Vitest hoists this above the imports, which matters because the bucket prefixes are built once,
// when the module loads. The empty host must be filtered out there: its prefix would be "/", and
// every path with a leading slash would pass for a bucket address.
vi.mock('./settings', () => ({
  MEDIA_HOST_SETTINGS: { singapore: 'https://sg.store.test', malaysia: '', mainland: 'https://cn.store.test' },
  MEDIA_STORE_DOMAIN_SETTING: 'store.test',
}))

const ref = (key: string, updatedAt = 0) => ({ key, updatedAt })

describe('media references', () => {
  // Columns are the value, the strict reading and the lenient one. `other.store.test` passes by
  // its domain alone, while `notstore.test` fails because the dot before the domain is required. A
  // record's key is kept as written by the strict reading and reduced to a bare key by the lenient
  // one. `user/files/1.jpg` is refused although it lacks the slash, since the private check puts
  // one in front.
  it.each([
    ['https://sg.store.test/a/b.jpg?Expires=9&Signature=x', ref('a/b.jpg'), ref('a/b.jpg')],
    ['https://other.store.test/a.jpg', ref('a.jpg'), ref('a.jpg')],
    ['http://127.0.0.1:3000/uploads/a.jpg?Signature=x', ref('a.jpg'), ref('a.jpg')],
    [{ key: ' /a.jpg ', updatedAt: '7', url: 'x' }, ref('/a.jpg', 7), ref('a.jpg', 7)],
    [{ key: 'https://cn.store.test/a.jpg' }, ref('https://cn.store.test/a.jpg'), ref('a.jpg')],
    ['abc/def.jpg', null, ref('abc/def.jpg')],
    ['/abc/def.jpg', null, ref('abc/def.jpg')],
    ['https://elsewhere.test/a.jpg', null, null],
    ['https://notstore.test/a.jpg', null, null],
    ['/user/files/1.jpg', null, null],
    ['user/files/1.jpg', null, null],
    ['/media/x/proof/1.jpg', null, null],
    ['_doc/a.jpg', null, null],
    ['blob:https://app.test/uploads/1', null, null],
    ['[object Object]', null, null],
    [{ key: ' ' }, null, null],
    [['https://cn.store.test/a.jpg'], null, null],
    [7, null, null],
  ])('reads %j strictly and leniently', (value, strict, lenient) => {
    expect(parseMediaRef(value)).toEqual(strict)
    expect(parseMediaRefOrKey(value)).toEqual(lenient)
  })

  it('keeps texts that are no reference, and a second run changes nothing', () => {
    const stored = [' /static/a.png ', 'https://cn.store.test/a.jpg', { key: 'a', updatedAt: null }, '', null, {}, 3]
    const once = stored.map(normalizeMediaValue)
    expect(once).toEqual(['/static/a.png', ref('a.jpg'), ref('a'), null, null, null, null])
    // Normalized values may be normalized again, so the result has to be a fixed point: the
    // address becomes key `a.jpg` with version 0, and that record reads back as itself.
    expect(once.map(normalizeMediaValue)).toEqual(once)
    expect(parseMediaRefFromValue(' {"key":"a","updatedAt":2}')).toEqual(ref('a', 2))
    expect(parseMediaRefFromValue('{broken')).toBeNull()
  })

  it('never takes another host for a path of the API server', () => {
    // `/media/x/proof/1.jpg` is both private and local, so a caller that tells the two apart must
    // ask for private first. The double slash starts a host name, not a path.
    const paths = ['/user/a.jpg', '/media/x/proof/1.jpg', '//elsewhere.test/proof/1.jpg', '/static/a.png']
    expect(paths.map(isPrivateApiMediaPath)).toEqual([true, true, false, false])
    expect(paths.map(isLocalOrStaticPath)).toEqual([false, true, true, true])
  })

  it('names copies by key, version and rendition', () => {
    expect([mediaDiskIndexKey('/a.jpg'), mediaDiskIndexKey('a.jpg', ' List ')]).toEqual(['a.jpg', 'a.jpg@list'])
    expect(mediaDisplayMemoKey('a.jpg', '5', 'gallery')).toBe('a.jpg@5@gallery')
    // An unknown variant falls back to `full`, which the work key spells out but the disk and
    // display names omit.
    expect(mediaWorkKey(ref('a.jpg', 5), 'huge')).toBe('a.jpg@5@full')
    expect(mediaDisplayMemoKey(' / ', 5)).toBe('')
    expect(mediaKeyFromUrl('/bare/key.jpg')).toBe('/bare/key.jpg')
  })

  it('has only objects of the store signed, intro videos apart', () => {
    // `old.test` is outside the store, so the parser gives null and the key comes from cutting off
    // host and query.
    expect(signableMediaKeys(['/a.jpg', ref('a.jpg', 2), null, 'https://old.test/b.jpg?x=1'])).toEqual([
      'a.jpg',
      'b.jpg',
    ])
    const others = [
      '/user/a.jpg',
      'data:image/png;base64,x',
      { key: '720p/a.mp4' },
      'https://cn.store.test/poster/a.jpg',
    ]
    expect(others.map(signableMediaKey)).toEqual(['', '', '', ''])
  })

  it('collects each object of a record once, in its newest version', () => {
    // `a.jpg` appears with versions 5, 9 and 3, and 9 stays. Only the collector of references
    // skips `galleryIntroVideo`; the one for addresses still finds `v.mp4` in it.
    const record = {
      cover: ref('a.jpg', 5),
      teachers: [{ avatar: 'https://sg.store.test/t.jpg?Signature=1', name: 'Aisha' }],
      images: [ref('a.jpg', 9), ref('a.jpg', 3), null],
      galleryIntroVideo: { posterRefAuto: ref('p.jpg'), url: 'https://sg.store.test/v.mp4' },
    }
    expect(collectMediaRefs(record)).toEqual([ref('a.jpg', 9), ref('t.jpg')])
    expect(collectMediaUrls(record)).toEqual(['https://sg.store.test/t.jpg?Signature=1', 'https://sg.store.test/v.mp4'])
  })
})
