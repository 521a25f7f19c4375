/*
 * Lays fresh institution records over cached ones and checks which side wins in each field. The
 * cases cover plain values, pictures whose address was signed anew, and the flag that says whether
 * there is a video. Signed addresses are computed from the current time, so those in the tests
 * have not expired.
 */
import { describe, expect, it, vi } from 'vitest'
import { mergeInstitutionRecord } from './institution-merge'

vi.mock('@/phone/network/http', () => import('@/phone/testing/http'))
vi.stubGlobal('location', { origin: 'http://app.test' })

/**
 * The same key with other minutes is the same file under another address: only `Expires` and
 * `Signature` differ.
 */
const signed = (key: string, minutes: number) =>
  `http://app.test/uploads/${key}?Expires=${Math.floor(Date.now() / 1000) + minutes * 60}&Signature=${minutes}`
const ref = (key: string, updatedAt: number) => ({ key, updatedAt })

describe('a fresh institution over the cached one', () => {
  it('counts in every field that it has', () => {
    const cached = { id: 1, rating: 4.5, address: 'KL', ratingNum: '4.5', teachers: [{ name: 'A' }] }
    const fresh = { id: 1, rating: null, hasTeachersContent: true }
    expect(mergeInstitutionRecord(fresh, cached)).toEqual({
      id: 1,
      rating: null,
      address: 'KL',
      hasTeachersContent: true,
    })
    expect([mergeInstitutionRecord(null, cached), mergeInstitutionRecord(fresh)]).toEqual([null, fresh])
  })

  it('keeps pictures on screen, also those of teachers, and changes neither record', () => {
    const cover = ref('k', 3)
    const cached = { coverRef: cover, images: [signed('f', 20)], teachers: [{ avatar: signed('g', 20) }] }
    const fresh = {
      coverRef: ref('k', 3),
      images: [signed('f', 60)],
      teachers: [{ name: 'A', avatar: signed('g', 60) }],
    }
    // A deep copy from before the merge; comparing `fresh` with itself would not show a change.
    const copy = structuredClone(fresh)
    const merged = mergeInstitutionRecord(fresh, cached)
    // `toBe` asks for the cached object itself, not for an equal one.
    expect(merged.coverRef).toBe(cover)
    expect([merged.images, merged.teachers]).toEqual([cached.images, [{ name: 'A', avatar: signed('g', 20) }]])
    expect(fresh).toEqual(copy)
  })

  it('knows whether there is still a video', () => {
    const cached = { hasGalleryIntroVideo: true, galleryIntroVideoRestoreBackup: {}, galleryTagVideos: { 教室: {} } }
    const gone = { hasGalleryIntroVideo: false, galleryIntroVideo: null, galleryTagVideos: [] }
    // The backup goes because the fresh record says false and also has `galleryIntroVideo`; the
    // empty list comes out as an empty object.
    expect(mergeInstitutionRecord(gone, cached)).toEqual({ ...gone, galleryTagVideos: {} })
    // A video under an album tag outweighs the false flag beside it.
    const album = { hasGalleryIntroVideo: false, galleryTagVideos: { 机构: { status: 'processing' } } }
    expect(mergeInstitutionRecord(album, cached).hasGalleryIntroVideo).toBe(true)
    expect(mergeInstitutionRecord({}, cached)).toEqual(cached)
  })
})
