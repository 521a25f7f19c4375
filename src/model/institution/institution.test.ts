/*
 * Checks four separate rules on literal data: what blank institution content holds, which picture
 * serves as cover, how a region is named, and which pasted lines count as noise. Each test calls
 * the real functions directly and stands alone.
 */
import { expect, it } from 'vitest'
import { isSocialPostNoiseLine } from '../text/pasted-text'
import { resolveInstitutionCoverRef } from '../gallery/cover'
import { createEmptyInstitutionContent, resolveInstitutionRegion } from './institution'

const ref = (key: string) => ({ key, updatedAt: 1 })

it('a new institution is blank, and shares nothing with the next one', () => {
  const content = createEmptyInstitutionContent()
  expect(content).toMatchObject({
    region: '',
    businessHours: '周一至周五 09:00-18:00 · 周六周日休息',
    tuitionTable: { 一周: '', 二周: '', 三周: '', 四周: '' },
    enrollmentConfig: { showSection: true, classDefs: [], classes: {} },
  })
  expect(content.images).toEqual(Array(48).fill(''))
  expect(content.galleryRestoreBackups).toEqual(Array(48).fill(null))
  expect(content.galleryImageFocus[47]).toEqual({ x: 50, y: 50, scale: 1 })
  // Changing the first result and then building another proves that focus points are made anew; a
  // shared default would read 1 below.
  content.galleryImageFocus[0]!.x = 1
  expect(createEmptyInstitutionContent().galleryImageFocus[0]!.x).toBe(50)
})

// `coverRef` wins, then `homeImages`, then `images`; the plain address '/a.png' is passed over. A
// null `content` lets the draft answer, but an empty object already stops the search.
it.each([
  [{ coverRef: ref('c'), homeImages: [ref('h')] }, 'c'],
  [{ coverRef: null, homeImages: [ref('h')], images: [ref('i')] }, 'h'],
  [{ homeImages: ['/a.png'], images: [ref('i')] }, 'i'],
  [{ content: null, draft: { images: [ref('d')] }, published: { images: [ref('p')] } }, 'd'],
  [{ content: {}, draft: { images: [ref('d')] } }, undefined],
  [null, undefined],
])('the cover of the institution %j', (record, key) => {
  expect(resolveInstitutionCoverRef(record)?.key).toBe(key)
})

it('the region of a record', () => {
  expect(resolveInstitutionRegion({ regionKey: ' ', region: '满家乐' })).toBe('吉隆坡满家乐')
  expect(resolveInstitutionRegion({ regionDisplay: 'Penang' }, [{ key: 'pg', zh: '槟城', en: 'Penang' }])).toBe('槟城')
  expect(resolveInstitutionRegion({})).toBe('')
})

it('lines of a post that are no part of a timetable', () => {
  const noise = [
    '',
    ' 12.30 … ',
    '赞 128',
    '说点什么...',
    '小红书上很火的吉隆坡英语学校',
    '不是所有语言学校都适合孩子去读',
  ]
  const lines = ['09:00-10:30 Reading', '赞美诗', '2026.07.01 12:30', '吉隆坡英语']
  // Filtering keeps order, so equality proves both that every noise line is caught and that the
  // four real lines stay.
  expect([...noise, ...lines].filter(isSocialPostNoiseLine)).toEqual(noise)
})
