import { expect, it } from 'vitest'
import {
  bilingualOptionLabelOrNotSet,
  findRegionPickerIndex,
  formatRegionDisplay,
  normalizeBilingualOption,
  normalizeBilingualOptionList,
  normalizeInstitutionAppOptions,
  resolveBilingualOptionLabel,
  resolveCanonicalRegion,
  setInstitutionRegionOptions,
} from './options'

it.each([
  ['  小班 ', { key: '小班', zh: '小班', en: '小班' }],
  [{ label: '门头' }, { key: '门头', zh: '门头', en: '' }],
  [{ key: 't1' }, { key: 't1', zh: '', en: '' }],
  [{ labelEn: 'Pool' }, { key: 'Pool', zh: '', en: 'Pool' }],
  [
    { zh: '名师', dimension: 'teachers', autoMinRatio: 0 },
    { autoEnabled: true, autoMinRatio: 0.6, autoMinRated: 5 },
  ],
  [
    { zh: '环境好', autoEnabled: false },
    { dimension: '', autoEnabled: false },
  ],
])('the option %j', (stored, expected) => {
  const option = normalizeBilingualOption(stored)
  expect(option).toMatchObject(expected)
  expect(normalizeBilingualOption(option)).toEqual(option)
})

it('a list has each option once and no empty ones', () => {
  expect(normalizeBilingualOptionList(['A', {}, 'A', { zh: 'A' }, '[object Object]'])).toHaveLength(1)
  expect(normalizeInstitutionAppOptions({ classTypeOptions: [] })).toMatchObject({
    regionOptions: [{ key: '吉隆坡KLCC双子塔' }, { key: '吉隆坡满家乐' }],
    classTypeOptions: [],
    homeSloganTagOptions: [],
  })
})

it('a stored value is shown by the label of its option', () => {
  const options = normalizeBilingualOptionList([{ key: 'pool', zh: '泳池', en: 'Pool' }, { key: 'lab' }])
  const labels = ['pool', '泳池', 'lab', 'garden', ''].map(value => resolveBilingualOptionLabel(value, options, 'en'))
  expect(labels).toEqual(['Pool', 'Pool', 'lab', 'garden', ''])
  expect(bilingualOptionLabelOrNotSet({ key: '花园', zh: '花园', en: '' }, 'en')).toBe('未设置')
})

it('without a list, a region is one of those that the app has loaded', () => {
  setInstitutionRegionOptions([{ zh: '槟城', en: 'Penang' }])
  expect(formatRegionDisplay('槟城', 'en')).toBe('Penang')
  setInstitutionRegionOptions(null)
})

it('a region is known by parts of its name', () => {
  const englishOnly = normalizeBilingualOptionList([{ key: 'pg', en: 'Penang' }, '吉隆坡满家乐'])
  expect(
    (
      [
        ['KLCC Twin Towers, Kuala Lumpur', undefined],
        ['满家乐', undefined],
        ['马来西亚吉隆坡满家乐区', undefined],
        ['Penang', undefined],
        ['', undefined],
        ['Penang', englishOnly],
        ['pg', englishOnly],
        ['满家乐', englishOnly],
        ['Ipoh', englishOnly],
        ['', englishOnly],
      ] as const
    ).map(([value, options]) => resolveCanonicalRegion(value, options)),
  ).toEqual(['吉隆坡KLCC双子塔', '吉隆坡满家乐', '吉隆坡满家乐', 'Penang', '', 'pg', 'pg', '吉隆坡满家乐', 'Ipoh', ''])
  expect([findRegionPickerIndex('满家乐'), findRegionPickerIndex('Ipoh')]).toEqual([1, 0])
  expect(formatRegionDisplay('满家乐', 'en')).toBe('Mont Kiara, Kuala Lumpur')
  expect(formatRegionDisplay('pg', 'zh-Hans', englishOnly)).toBe('Penang')
})
