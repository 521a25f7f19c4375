/*
 * Checks how the gallery's tags, slots, slides and focus points are read and arranged, and does
 * the same for intro images and certificate tags. The cases call the functions directly with small
 * literal values and compare what comes back. Several feed a result into the same function again
 * and expect no change, so that a value can be read, saved and read once more without drifting.
 * The slide cases start from a record that has passed through `readGalleryFields`, so they cover
 * reading and slide building together. Fixtures shared within a group must stay unmodified, or its
 * cases would begin to depend on their order.
 */
import { describe, expect, it } from 'vitest'
import {
  certTagDisplayLabel,
  normalizeCertTagList,
  splitCertTagSelection,
  splitCustomCertTags,
  toggleLabelInList,
} from '../institution/certificates'
import {
  buildIntroImageSlots,
  introImageSlotsFromRefs,
  introSlotsToImageList,
  packIntroImageSlots,
} from '../institution/intro-images'
import { buildFocusBackgroundStyle, buildFocusImageStyle, normalizeFocusPoint } from './focus-point'
import { buildAllGallerySlides, buildGalleryTagDots, buildHeroGallerySlides } from './gallery-slides'
import {
  buildGallerySlotsFromContent,
  countGalleryImagesWithTag,
  gallerySlotHasReplacement,
  gallerySlotsToFocusList,
  gallerySlotsToImageList,
  gallerySlotsToLabelList,
  gallerySlotsToRestoreBackups,
  listFilledGallerySlots,
  remainingGalleryCapacity,
  repackGallerySlots,
} from './gallery-slots'
import {
  customGalleryTagsFromLibrary,
  galleryTagColor,
  galleryTagDisplayLabel,
  normalizeGalleryTag,
  normalizeGalleryTagText,
} from './gallery-tags'
import { readGalleryFields } from './read-gallery'

/**
 * A new object at each call, so cases that expect two refs to match rest on the content, not on
 * identity.
 */
const ref = (key: string) => ({ key, updatedAt: 0 })

describe('gallery tags', () => {
  // The rows show limits by kind of character: a fifth digit goes, Chinese text ends after four
  // characters, and 20 letters are cut to 15. A label that is a stringified object is passed over
  // for the English name, which loses its blanks and its "!".
  it.each([
    ['Room 101 教室 A', 'Room 101 教室A'],
    ['12345 classes', '1234 classes'],
    ['大堂接待处区', '大堂接待'],
    ['ABCDEFGHIJKLMNOPQRST', 'ABCDEFGHIJKLMNO'],
    ['机构', '相册'],
    [{ label: '[object Object]', en: ' Pool! ' }, 'Pool'],
    [null, ''],
  ])('%j reads as %s', (tag, text) => {
    expect(normalizeGalleryTagText(tag)).toBe(text)
    // Reading the result again must not shorten or alter it.
    expect(normalizeGalleryTagText(text)).toBe(text)
  })

  it('takes names and colours from presets, the library, or the text itself', () => {
    const library = [
      { label: '泳池', labelEn: 'Pool', colorKey: 'custom-rose' },
      { zh: '泳池', en: 'Again' },
      '教室',
      ...['a', 'b', 'c', 'd', 'e'],
    ]
    // Eight entries give five tags: the second 泳池 is a duplicate, 教室 is a preset already, and "e"
    // comes after the limit of five is reached.
    const custom = customGalleryTagsFromLibrary(library)
    expect(custom.map(tag => tag.label)).toEqual(['泳池', 'a', 'b', 'c', 'd'])
    expect(customGalleryTagsFromLibrary(custom)).toEqual(custom)
    expect(galleryTagDisplayLabel('泳池', 'en', custom)).toBe('Pool')
    expect(galleryTagDisplayLabel('教室', 'en')).toBe('Classroom')
    // Without the library there is no English name to find, so the label itself is shown.
    expect(galleryTagDisplayLabel('泳池', 'en')).toBe('泳池')
    expect(galleryTagColor('教室')).toEqual({ border: '#7b1fa2', bg: 'rgba(123, 31, 162, 0.16)' })
    expect(galleryTagColor('泳池', custom)?.border).toBe('#d32f2f')
    // 27891 x 31 + 27744 leaves 0 when divided by 5.
    expect(galleryTagColor('泳池')?.border).toBe('#3949ab')
    expect(galleryTagColor('')).toBeNull()
    // The unknown key "pink" is not passed on; the tag gets a known colour instead.
    expect(normalizeGalleryTag({ labelEn: 'Pool', colorKey: 'pink' })?.colorKey).toBe('custom-indigo')
  })
})

describe('gallery slots', () => {
  // A picture that is marked for deletion, with the tag and focus to restore. Its key "old" is
  // what the cases below compare with.
  const backup = { url: ref('old'), tag: '前台', focusX: 10, focusY: 50, focusScale: 1 }

  it('come from a record and go back into it unchanged', () => {
    // The empty second place must survive, since labels, focus points and backups are matched to
    // pictures by position.
    const images = [ref('a'), '', ref('b'), ref('old')]
    const slots = buildGallerySlotsFromContent(
      images,
      [{ x: 20, y: 30, scale: 2 }],
      ['门头'],
      [null, null, null, backup],
    )
    expect(slots).toHaveLength(48)
    // The third picture has no label and falls back to 相册, while the empty place gets no tag. The
    // fourth equals its backup, so it is pending deletion and takes its tag and focus x of 10 from
    // there.
    expect(slots.slice(0, 4).map(slot => [slot.tag, slot.pendingDelete, slot.focusX])).toEqual([
      ['门头', false, 20],
      ['', false, 50],
      ['相册', false, 50],
      ['前台', true, 10],
    ])
    // A picture pending deletion is still in the list, in its old place.
    expect(gallerySlotsToImageList(slots).slice(0, 5)).toEqual([...images, ''])
    expect(gallerySlotsToFocusList(slots)[0]).toEqual({ x: 20, y: 30, scale: 2 })
    const saved = buildGallerySlotsFromContent(
      gallerySlotsToImageList(slots),
      gallerySlotsToFocusList(slots),
      gallerySlotsToLabelList(slots),
      gallerySlotsToRestoreBackups(slots),
    )
    // All four lists are needed for this; the backups alone carry the pending deletion.
    expect(saved).toEqual(slots)
  })

  it('close their gaps, those to be deleted behind the others unless another picture has taken their place', () => {
    // Place 0 holds "x" over a backup, so it counts as replaced. Place 1 has a backup but no
    // picture, and "z" stands at 4 behind two empty places.
    const slots = buildGallerySlotsFromContent(['x', '', '', '', 'z'], [], [], [backup, backup])
    const packed = repackGallerySlots(slots)
    // "x" keeps its rank among the live pictures although it is pending deletion, "z" moves up
    // from 4 to 1, and the place with only a backup goes behind both.
    expect(packed.slice(0, 4).map(slot => [slot.slotLabel, slot.url, slot.pendingDelete])).toEqual([
      ['第1张', 'x', true],
      ['第2张', 'z', false],
      ['第3张', '', true],
      ['第4张', '', false],
    ])
    expect(repackGallerySlots(packed)).toEqual(packed)
    // `slotIndex` is the place in the unpacked list, while the label counts filled places only.
    // Place 1 counts as filled through its backup, so "z" at index 4 is the third.
    expect(listFilledGallerySlots(slots).map(filled => [filled.slotIndex, filled.orderLabel])).toEqual([
      [0, '第1张'],
      [1, '第2张'],
      [4, '第3张'],
    ])
  })

  it('know a replaced picture by its object', () => {
    // Same key as the backup but a later `updatedAt`: this is still the old picture.
    const slot = { pendingDelete: true, url: { key: 'old', updatedAt: 9 }, restoreBackup: backup }
    expect(gallerySlotHasReplacement(slot)).toBe(false)
    expect(gallerySlotHasReplacement({ ...slot, url: 'new' })).toBe(true)
    // The flag decides even where the key is the same.
    expect(gallerySlotHasReplacement({ ...slot, _galleryReplaced: true })).toBe(true)
    expect(gallerySlotHasReplacement({ ...slot, url: 'new', pendingDelete: false })).toBe(false)
  })

  it('have room by tag and in all', () => {
    const slots = buildGallerySlotsFromContent(Array.from({ length: 8 }, (_, i) => `p${i}`))
    // Without labels all eight pictures are 相册, which fills that tag, while 门头 still has its five
    // places.
    expect([remainingGalleryCapacity(slots, '相册'), remainingGalleryCapacity(slots, '门头')]).toEqual([0, 5])
    expect([remainingGalleryCapacity(slots), countGalleryImagesWithTag(slots, '')]).toEqual([40, 0])
    // Pictures pending deletion take up no room, so all 48 places are free again.
    expect(remainingGalleryCapacity(slots.map(slot => ({ ...slot, pendingDelete: true })))).toBe(48)
  })
})

describe('gallery slides', () => {
  const images = Array.from({ length: 13 }, (_, i) => `p${i}`)
  // p0 to p2 are 教室, p3 is Pool, and the nine from p4 on have no label and so become 相册.
  const record = readGalleryFields({
    images,
    galleryLabels: images.map((_, i) => (i < 3 ? '教室' : i === 3 ? 'Pool' : '')),
    galleryTagVideos: { 相册: { status: 'ready', fileBase: 'v' }, 前台: { status: 'ready', fileBase: 'w' } },
  })

  it('begin with videos; the head of the page shows the album only', () => {
    // The first slide is the 相册 video, which has no picture url. Eight pictures follow, p4 to p11;
    // p12 is beyond the limit.
    expect(buildHeroGallerySlides(record).map(slide => slide.url)).toEqual(['', ...images.slice(4, 12)])
    // Two videos and all 13 pictures.
    expect(buildAllGallerySlides(record)).toHaveLength(15)
    // With no picture in the gallery, the thumbnail stands in, without a tag.
    expect(buildHeroGallerySlides({ images: [''], galleryThumbRefs: [ref('t')] })).toMatchObject([
      { url: ref('t'), tag: '' },
    ])
    expect(buildAllGallerySlides({})).toEqual([])
  })

  it('are led to by a dot for each tag that has a picture', () => {
    const slides = [...buildAllGallerySlides(record), { url: 'x', focusX: 0, focusY: 0, focusScale: 1, tag: '' }]
    // The videos take slides 0 and 1, 教室 2 to 4, Pool 5 and 相册 6 to 14. Dots point at the first
    // picture of a tag, not at its video, so 相册 leads to 6 and 前台, which has a video only, gets
    // none.
    expect(buildGalleryTagDots(slides)).toEqual([
      { slideIndex: 6, tag: '相册' },
      { slideIndex: 2, tag: '教室' },
      { slideIndex: 5, tag: 'Pool' },
      { slideIndex: 15, tag: '__gallery_untagged_image_dot__', isUntaggedGalleryImage: true },
    ])
    const ordered = buildGalleryTagDots(slides, customGalleryTagsFromLibrary(['Gym', 'Pool']), ['Gym', 'Pool', '教室'])
    // The order given names Pool before 教室, yet presets stay ahead of custom tags. Gym has no
    // picture and so no dot.
    expect(ordered.map(({ tag }) => tag).slice(0, 3)).toEqual(['相册', '教室', 'Pool'])
  })
})

describe('the focus of a picture', () => {
  it('stays inside the picture', () => {
    // Either name of a coordinate is read, numbers may be text, and values outside the range move
    // to its nearest end.
    expect(normalizeFocusPoint({ x: -5, focusY: '120', scale: 5 })).toEqual({ x: 0, y: 100, scale: 3 })
    expect(normalizeFocusPoint('left')).toEqual({ x: 50, y: 50, scale: 1 })
    expect(buildFocusImageStyle(10, 20)).toEqual({ objectPosition: '10% 20%' })
    expect(buildFocusImageStyle(10, 20, 2)).toMatchObject({ transform: 'scale(2)', transformOrigin: '10% 20%' })
    expect(buildFocusBackgroundStyle('/static/a (1).png')).toMatchObject({
      backgroundImage: 'url("/static/a (1).png")',
    })
    // A ref is not an address that a style could load, so there is no background at all.
    expect(buildFocusBackgroundStyle(ref('a'))).toEqual({})
  })
})

describe('intro images', () => {
  it('keep their order without gaps, eight at most', () => {
    const slots = introImageSlotsFromRefs(Array.from({ length: 10 }, (_, i) => ref(`i${i}`)))
    expect(introSlotsToImageList(slots)).toHaveLength(8)
    const sparse = [{}, { note: 1 }, { url: 'a' }, {}, {}, { url: ' b ' }]
    // Entries without a url drop out, " b " is trimmed, and empty slots fill the row up to eight.
    expect(packIntroImageSlots(sparse).map(slot => slot.url)).toEqual(['a', 'b', '', '', '', '', '', ''])
    // The url comes from the first list, the other fields from the slot at the same place in the
    // second.
    expect(buildIntroImageSlots([{ url: 'a' }], sparse)[1]).toEqual({ note: 1, slotLabel: '第2张', url: '' })
  })
})

describe('certificate tags', () => {
  const library = ['P', 'Q', 'R'].map(label => ({ label, labelEn: '', img: '' }))

  it('are unique and know the English names of the usual ones', () => {
    const stored = [
      { label: '剑桥英语授权培训中心' },
      { label: ' P ', img: ref('1') },
      { label: 'P', img: 'x' },
      {},
      null,
    ]
    // " P " and "P" are one tag, and the first one's picture stays. Entries without a label are
    // dropped.
    const tags = normalizeCertTagList(stored)
    expect(tags).toHaveLength(2)
    expect(tags[1]?.img).toEqual(ref('1'))
    expect(certTagDisplayLabel(tags[0]!, 'en')).toBe('Cambridge English Authorized Centre')
    expect(normalizeCertTagList(tags)).toEqual(tags)
  })

  it('are split into the library and what is shown of it', () => {
    // The result follows the library, not the order of selection.
    expect(splitCertTagSelection(library, ['R', 'P']).certTags.map(tag => tag.label)).toEqual(['P', 'R'])
    // Here the first list holds the tags shown and the second the library. S is new and joins the
    // library at its end; the selected labels keep the order of the first list.
    const { customCertTags, certTagSelectedCustomLabels } = splitCustomCertTags(
      [{ label: 'S', labelEn: '', img: '' }, library[0]!],
      library.slice(0, 2),
    )
    expect(customCertTags.map(tag => tag.label)).toEqual(['P', 'Q', 'S'])
    expect(certTagSelectedCustomLabels).toEqual(['S', 'P'])
    expect([toggleLabelInList(['a', 'b'], 'a'), toggleLabelInList(['a'], 'c')]).toEqual([['b'], ['a', 'c']])
  })
})
