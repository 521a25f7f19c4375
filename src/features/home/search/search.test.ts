/*
 * Checks the search for schools against three small rows, then the table of hub sections against
 * its own keywords and labels. The options are mocked, while the words of badges and discounts
 * come from the real texts, so rewording those can fail a test here.
 */
import { expect, test, vi } from 'vitest'
import type { InstitutionRecord } from '@/model/institution/institution'
import { findNamedKinds, HUB_KINDS, HUB_SECTIONS, isKeywordOf, isLabelOf } from '../hub/hub-sections'
import { searchInstitutions } from './school-words'

vi.mock('@/records/institutions/app-options', () => {
  const options = {
    regionOptions: [{ key: '槟城', zh: '槟城', en: 'Penang' }],
    homeSloganTagOptions: [{ key: '小班教学', zh: '小班教学', en: 'Small classes' }],
  }
  // The same object each time, so the index is built once and kept between searches.
  return { getCachedInstitutionAppOptions: () => options }
})

test('a school is found by the words of its card and its introduction, in both languages', () => {
  const discount = { enabled: true, tagId: 'winter-camp', mode: 'zhe', zhe: 9 }
  const rows = [
    { id: 1, name: 'Twin Palms', nameZh: '双棕', address: 'Jalan Palma', courses: 'PHONICS', region: '槟城' },
    { id: 2, intro: '海边', introEn: 'Lunch by the sea', homeSloganTags: ['小班教学'], homeRecommended: true },
    {
      id: 3,
      homeSloganEn: 'Shells and stories',
      tuitionDiscountGlobal: discount,
      enrollmentConfig: {
        classDefs: [
          { key: 'a', label: '少儿班', labelEn: 'Juniors' },
          { key: 'b', label: '教师班' },
        ],
        classes: { b: { showClass: false } },
      },
    },
  ] as unknown as InstitutionRecord[]
  const found = (text: string) => searchInstitutions(rows, text).map(({ id }) => id)
  for (const text of ['twin', '双棕', 'palma', ' Phonics ', '槟城', 'penang', '槟城 双棕'])
    expect(found(text), text).toEqual([1])
  // "featured" stands in no row; it comes from `homeRecommended`.
  for (const text of ['海边', 'lunch', '小班', 'small classes', 'featured']) expect(found(text), text).toEqual([2])
  // The discount names no class, yet its season is found through class `a`, which has no settings
  // of its own. "winter camp" is the label of the tag `winter-camp`.
  for (const text of ['shells', '少儿', 'JUNIORS', '冬令营', 'winter camp']) expect(found(text), text).toEqual([3])
  expect(found('教师班'), 'a hidden class').toEqual([])
  // `toBe` asks for the very same array, not an equal one.
  expect(searchInstitutions(rows, ' ')).toBe(rows)
})

test('each keyword and label names a kind that then shows something', () => {
  for (const { keywords, kinds } of HUB_SECTIONS) {
    for (const keyword of keywords) {
      // Where a keyword names several kinds, only the first is checked.
      const [named] = findNamedKinds(keyword)
      expect(kinds, keyword).toContain(named)
      expect(isKeywordOf(named!.key, keyword) || isLabelOf(named!.key, keyword), keyword).toBe(true)
    }
  }
  const named = (text: string) => findNamedKinds(text).map(({ key }) => key)
  expect([named('私教'), named('Whole unit'), named('国际学校'), named('团购')]).toEqual([
    ['fitness'],
    ['whole-rent'],
    ['intl-school'],
    ['fresh-group-buy'],
  ])
  // One word may name two kinds, in a fixed order; unknown or blank text names none.
  expect([named('运动'), named('猫山王'), named(' ')]).toEqual([['swim', 'fitness'], [], []])
  expect(HUB_KINDS.filter(({ key }) => isLabelOf(key, ' STAY ')).map(({ key }) => key)).toEqual([
    'share-room',
    'whole-rent',
  ])
})
