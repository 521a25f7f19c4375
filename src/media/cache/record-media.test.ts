/*
 * Checks that a record arriving anew keeps the reference objects and signed addresses it had while
 * they still hold, that renewed addresses go into a copy, and that a page seed and a return mark
 * are each given once. The clock stands at `NOW`, so the `Expires` in an address alone decides
 * whether it holds. Remembered addresses live in module state that is not cleared between cases,
 * which is why each case signs keys of its own.
 */
import { beforeEach, describe, expect, it, vi } from 'vitest'
import {
  consumeReturnFromDetail,
  markReturnFromDetail,
  stashInstitutionPageSeed,
  takeInstitutionPageSeed,
} from './page-seeds'
import { applySignedUrls, reuseMediaValue, reuseSignedMediaUrls, reuseSignedMediaUrlsInList } from './record-media'

vi.mock('@/phone/network/http', () => import('@/phone/testing/http'))
vi.stubGlobal('location', { origin: 'http://app.test' })

const NOW = 1_800_000_000
/**
 * The minutes serve as signature too, so two addresses of one key differ. With the margin of ten
 * minutes, 20 still holds while 5 and 1 do not.
 */
const signed = (key: string, minutes: number) =>
  `http://app.test/uploads/${key}?Expires=${NOW + minutes * 60}&Signature=${minutes}`
const ref = (key: string, updatedAt: number) => ({ key, updatedAt })

beforeEach(() => {
  vi.useFakeTimers({ now: NOW * 1000 })
})

describe('media of a record that comes in anew', () => {
  it('stay the same objects and addresses as long as they mean the same and hold', () => {
    const cached = ref('k', 3)
    expect(reuseMediaValue(ref('k', 3), cached)).toBe(cached)
    expect(reuseMediaValue(ref('k', 4), cached)).toEqual(ref('k', 4))
    expect(reuseMediaValue(signed('a', 60), signed('a', 20))).toBe(signed('a', 20))
    expect(reuseMediaValue(signed('b', 60), signed('b', 5))).toBe(signed('b', 60))
  })

  it('are found wherever they stand, in copies that leave the answer as it was', () => {
    const fresh = { id: 1, name: 'A', pages: [{ url: signed('c', 60) }, { url: '/x' }] }
    const before = { id: '1', pages: [{ url: signed('c', 20) }] }
    const merged = { ...fresh, pages: [{ url: signed('c', 20) }, { url: '/x' }] }
    expect(reuseSignedMediaUrls(fresh, before)).toEqual(merged)
    // Records are matched by id, not by place: `before` stands second here, and its id "1" equals
    // 1 as a number. A null id matches nothing.
    expect(reuseSignedMediaUrlsInList([fresh, { id: null }], [{ id: null }, before])).toEqual([merged, { id: null }])
    expect(fresh.pages[0]?.url).toBe(signed('c', 60))
  })

  it('get the addresses of a renewal', () => {
    // The spaces around the first address check that the lookup trims. The second has no matching
    // `raw`; it is renewed because the signed addresses are remembered before the copy is made.
    const value = { a: ` ${signed('d', 1)} `, b: signed('e', 1), c: 'text' }
    const items = [
      { raw: signed('d', 1), signed: signed('d', 60) },
      { raw: 'gone', signed: signed('e', 60) },
    ]
    expect(applySignedUrls(value, items)).toEqual({ a: signed('d', 60), b: signed('e', 60), c: 'text' })
  })
})

describe('what a list hands on', () => {
  it('is there once', () => {
    const record = { id: 7 }
    // Only id 7 is stored; a zero, negative or missing id leaves no seed.
    for (const seed of [record, { id: 0 }, { id: -1 }, {}]) stashInstitutionPageSeed(seed)
    expect([takeInstitutionPageSeed('7'), takeInstitutionPageSeed(7)]).toEqual([record, null])
    expect([0, -1, 'x', null].map(takeInstitutionPageSeed)).toEqual([null, null, null, null])
    markReturnFromDetail()
    expect([consumeReturnFromDetail(), consumeReturnFromDetail()]).toEqual([true, false])
  })
})
