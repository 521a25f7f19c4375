/*
 * Checks how the gallery of a school is put together from its record: which videos are listed,
 * which one comes first, and the order of the tag filters. Raw records pass through
 * `readInstitution` first, so the tests cover both steps together.
 */
import { expect, test } from 'vitest'
import { readInstitution } from '@/model/institution/read-institution'
import { galleryTagFilters, readGallery, withTag } from './gallery-media'

const media = (key: string) => ({ key, updatedAt: 1 })
/**
 * `fileBase` repeats the status merely to tell the videos apart, and `more` can override any
 * field.
 */
const video = (status: string, more = {}) => ({ status, fileBase: status, posterRefAuto: media('poster'), ...more })

test('videos of other tags show only beside an intro video, those under way without a file to play', () => {
  const others = { 教室: video('processing'), 前台: video('failed'), 宿舍: video('ready') }
  expect(readGallery(readInstitution({ galleryTagVideos: others }))).toMatchObject({ intro: null, videos: [] })

  const gallery = readGallery(
    readInstitution({ galleryTagVideos: { 相册: video('ready', { writeRegion: 'VESSA' }), ...others } }),
  )
  // `readGallery` hands on the region as the record has it, so the change from "VESSA" to "intl"
  // comes from `readInstitution`.
  expect(gallery.readRegion).toBe('intl')
  expect(gallery.videos.map(({ tag, videoRef }) => [tag, videoRef !== null])).toEqual([
    ['相册', true],
    ['教室', false],
    ['宿舍', true],
  ])
})

test('without a video of the album, the page begins with the first one that can be played', () => {
  // The one under way stands first on purpose: it has no `videoRef`, so the search must pass over
  // it.
  const galleryTagVideos = { 教室: video('processing'), 宿舍: video('ready') }
  const { intro } = readGallery(readInstitution({ hasGalleryIntroVideo: true, galleryTagVideos }))
  expect(intro).toMatchObject({ tag: '宿舍', videoRef: {} })
})

test('a row that only announces its video shows the cover in its place', () => {
  const { intro } = readGallery(readInstitution({ hasGalleryIntroVideo: true, coverRef: media('cover') }))
  expect(intro).toMatchObject({ poster: media('cover'), videoRef: null })
})

test('the tag bar has the fixed tags, then those of photos, the untagged ones, and those of videos', () => {
  const record = readInstitution({
    galleryThumbRefs: ['a', 'b', 'c'].map(media),
    galleryLabels: ['', '操场', '教室'],
    galleryTagVideos: { 相册: video('ready'), 宿舍: video('processing') },
  })
  const gallery = readGallery(record)
  // 相册 and 教室 occur again among photos or videos, but the set keeps their first place. "" follows
  // 操场 although the untagged photo is the first of the three.
  expect(galleryTagFilters(gallery, record)).toEqual([null, '相册', '门头', '前台', '教室', '操场', '', '宿舍'])
  expect([null, '', '门头'].map(filter => withTag(gallery.photos, filter).length)).toEqual([3, 1, 0])
})
