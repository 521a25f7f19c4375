/*
 * Checks how stored gallery videos are read, and what cards, players and slides make of them. Raw
 * states go through the normalizers or `readGalleryFields`, and the results feed the functions
 * that pick covers, posters and slides. Several cases read a result a second time, because a
 * record that has been read must survive another reading unchanged. The tests share only the small
 * builders at the top and depend on no order among themselves.
 */
import { describe, expect, it } from 'vitest'
import { pickHomeCoverImages, resolveInstitutionCover } from './cover'
import {
  buildIntroVideoSlide,
  galleryVideoHasReplacement,
  isLiveGalleryVideo,
  normalizeGalleryTagVideos,
  normalizeGalleryVideo,
  pickGalleryTagVideo,
  pickGalleryVideoPoster,
  prependIntroVideoSlides,
  resolveGalleryVideoPlayRef,
} from './gallery-video'
import { readGalleryFields } from './read-gallery'

/**
 * Zero is also the `updatedAt` that a reference gets when only a path or address was stored.
 */
const ref = (key: string, updatedAt = 0) => ({ key, updatedAt })
const ready = (fileBase: string, more: object = {}) => ({ status: 'ready', fileBase, ...more })
/**
 * The `!` only quiets the type checker: a state that the normalizer rejects would still arrive as
 * null.
 */
const video = (stored: object) => normalizeGalleryVideo(stored)!

describe('gallery videos', () => {
  it('reads stored states, and a second run changes nothing', () => {
    const stored = {
      status: ' READY ',
      fileBase: ' f1 ',
      writeRegion: 'Vessa',
      posterRefCustom: '/posters/a.jpg',
      posterRefAuto: { key: '' },
      durationSec: '12.9',
      uploadedAt: 0,
      tag: '机构',
      pendingDelete: 1,
      restoreBackup: { status: 'nonsense' },
    }
    const video = normalizeGalleryVideo(stored)
    // Strict equality also fails on keys that hold undefined, so this proves that the zero
    // `uploadedAt` and the unreadable backup leave no key behind. 12.9 seconds are cut to 12, not
    // rounded.
    expect(video).toStrictEqual({
      status: 'ready',
      fileBase: 'f1',
      writeRegion: 'intl',
      posterRefCustom: ref('posters/a.jpg'),
      posterRefAuto: null,
      videoRef720: null,
      durationSec: 12,
      tag: '相册',
      pendingDelete: true,
    })
    expect(normalizeGalleryVideo(video)).toStrictEqual(video)
    // In turn: ready but without a file, an unknown status, a bare text, and nothing at all.
    expect([{ status: 'ready' }, { status: 'gone', fileBase: 'f' }, 'ready', null].map(normalizeGalleryVideo)).toEqual([
      null,
      null,
      null,
      null,
    ])
    // "cleared" needs no file, since it has to outlive reading to overrule an older single video.
    expect(normalizeGalleryVideo({ status: 'cleared' })?.status).toBe('cleared')
    // An upload counts before it has a file, whereas "ready" needs one.
    expect(
      [{ status: 'uploading' }, { status: 'ready' }, ready('f'), { status: 'failed' }].map(isLiveGalleryVideo),
    ).toEqual([true, false, true, false])
  })

  it('plays the small rendition, also when only the name of the file is known', () => {
    expect(resolveGalleryVideoPlayRef(video(ready('f', { videoRef720: ref('v.mp4', 3) })))).toEqual(ref('v.mp4', 3))
    // The 99 stands in for the clock, which keeps the expected `updatedAt` fixed.
    expect(resolveGalleryVideoPlayRef(video(ready('f')), 99)).toEqual(ref('staging/mp4/720p/f.mp4', 99))
    expect(resolveGalleryVideoPlayRef(video({ status: 'processing', fileBase: 'f' }))).toBeNull()
  })

  it('keeps videos of older records under the album unless that has its own', () => {
    const album = (map: object) => normalizeGalleryTagVideos(map)['相册']?.fileBase
    expect(album({ '': ready('old') })).toBe('old')
    // Both orders of the keys matter: here the album's own video overwrites the older one, while
    // in the next line the older one finds the place taken.
    expect(album({ 机构: ready('old'), 相册: ready('own') })).toBe('own')
    expect(album({ 相册: ready('own'), 机构: ready('old') })).toBe('own')
    expect(album({ 相册: { status: 'cleared' } })).toBeUndefined()

    const files = (record: object) => {
      const read = readGalleryFields({ ...record })
      // Lays a second reading over the first; any field that the second changes or adds breaks the
      // equality.
      expect({ ...read, ...readGalleryFields({ ...read }) }).toEqual(read)
      return Object.values(read.galleryTagVideos!).map(({ fileBase }) => fileBase)
    }
    const galleryIntroVideo = ready('single')
    expect(files({ galleryIntroVideo, galleryTagVideos: { 教室: ready('room') } })).toEqual(['room', 'single'])
    // The same file already stands under another tag, so the single video is not added to the
    // album again.
    expect(files({ galleryIntroVideo, galleryTagVideos: { 教室: ready('single') } })).toEqual(['single'])
    // The cleared album entry is itself dropped from the result, yet it still keeps the single
    // video from coming back.
    expect(files({ galleryIntroVideo, galleryTagVideos: { 相册: { status: 'cleared' } } })).toEqual([])
    expect(pickGalleryTagVideo(readGalleryFields({ galleryIntroVideo }))?.tag).toBe('相册')
  })

  it('tells a replaced video from one that is only to go', () => {
    const [backup, other] = [video(ready('a')), video(ready('b'))]
    expect(galleryVideoHasReplacement({ ...backup, pendingDelete: true, restoreBackup: backup })).toBe(false)
    // The file names differ, b against a, which is enough without `_galleryReplaced`.
    expect(galleryVideoHasReplacement({ ...other, pendingDelete: true, restoreBackup: backup })).toBe(true)
    // Without `pendingDelete` a differing backup means nothing.
    expect(galleryVideoHasReplacement({ ...other, restoreBackup: backup })).toBe(false)
  })

  it('finds covers and posters', () => {
    const record = readGalleryFields({ homeImages: ['', 'home-1', ref('home-2'), null, 'home-3'], images: ['inside'] })
    // Empty entries go before the cut to two, so `home-1` and `home-2` are the covers and `home-3`
    // is left out.
    expect(pickHomeCoverImages(record.homeImages)).toEqual(['home-1', ref('home-2')])
    expect(pickHomeCoverImages([], record.images)).toEqual(['inside'])
    expect(resolveInstitutionCover({ ...record, coverRef: ref('cover', 2) })).toEqual({
      coverRef: ref('cover', 2),
      rawImg: '',
    })
    expect(resolveInstitutionCover(record)).toEqual({ coverRef: null, rawImg: 'home-1' })
    expect(resolveInstitutionCover(null)).toEqual({ coverRef: null, rawImg: '' })

    const posterRefAuto = ref('auto')
    expect(pickGalleryVideoPoster(video(ready('f', { posterRefAuto })), record)).toEqual(posterRefAuto)
    // A video with a file gets no picture of the school, even when it has no poster of its own.
    expect(pickGalleryVideoPoster(video(ready('f')), record)).toBeNull()
    // Without a file the school's first home image comes even before the automatic poster. The
    // state is read at all only because `pendingDelete` is set.
    expect(pickGalleryVideoPoster(video({ status: 'ready', pendingDelete: true, posterRefAuto }), record)).toBe(
      'home-1',
    )
  })

  it('puts a slide for each playable video first', () => {
    const record = readGalleryFields({
      galleryTagVideos: {
        教室: ready('room', { posterRefAuto: ref('p') }),
        前台: { status: 'processing', fileBase: 'x' },
      },
    })
    const picture = { url: 'a', focusX: 1, focusY: 2, focusScale: 1, tag: '相册' }
    const slides = prependIntroVideoSlides([picture], record)
    // The video under 前台 is still processing and gets no slide. Pictures carry no `isIntroVideo`
    // at all, hence undefined and not false.
    expect(slides.map(slide => [slide.url, slide.tag, slide.isIntroVideo])).toEqual([
      [ref('p'), '教室', true],
      ['a', '相册', undefined],
    ])
    expect(buildIntroVideoSlide(record, '前台')).toBeNull()
  })
})
