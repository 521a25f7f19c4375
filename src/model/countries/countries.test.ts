import { describe, expect, it } from 'vitest'
import { normalizeDetailTeachingYears, teachingYearsLabel, teachingYearsPickerLabels } from '../faculty/teaching-years'
import {
  buildCountryPickerOptions,
  COMMON_COUNTRY_CODES,
  countryDisplayName,
  countryShortNameEn,
  findCountryEntry,
  resolveNationalityNames,
} from './countries'
import { COUNTRY_TABLE } from './country-table'

describe('countries', () => {
  it('all have a code of their own and both names', () => {
    const codes = new Set(COUNTRY_TABLE.map(entry => entry.code))
    expect(codes.size).toBe(274)
    expect(COUNTRY_TABLE.filter(({ code, nameEn, nameZh }) => !/^[A-Z]{3}$/.test(code) || !nameEn || !nameZh)).toEqual(
      [],
    )
    expect(COMMON_COUNTRY_CODES.filter(code => !codes.has(code))).toEqual([])
    expect(buildCountryPickerOptions().find(option => option.value === 'MYS')).toEqual({
      value: 'MYS',
      label: 'MYS · MALAYSIA 马来西亚',
      keywords: 'MYS MALAYSIA 马来西亚',
    })
  })

  it.each([
    ['germany', 'DGR'],
    ['德国', 'DGR'],
    ['DEU', 'DEU'],
    [' 印尼 ', 'IDN'],
    ['印度尼西亚', 'IDN'],
    ['香港', 'HKG'],
    ['台湾', 'TWN'],
    ['usa', 'USA'],
    ['XYZ', undefined],
    [null, undefined],
  ])('%j is %s', (value, code) => {
    expect(findCountryEntry(value)?.code).toBe(code)
  })

  it('are called what people call them', () => {
    expect(['GBR', 'usa', 'PRK', 'ATG', 'nope'].map(countryShortNameEn)).toEqual([
      'UK',
      'United States',
      'North Korea',
      'Antigua and Barbuda',
      '',
    ])
    expect(['GBR', '英国', 'U.K.', 'Narnia'].map(value => countryDisplayName(value, 'en'))).toEqual([
      'UK',
      'UK',
      'UK',
      'Narnia',
    ])
    expect(['GBR', 'Narnia'].map(value => countryDisplayName(value, 'zh-Hans'))).toEqual(['英国', 'Narnia'])
    expect(resolveNationalityNames('Narnia')).toEqual({ zh: 'Narnia', en: '' })
  })
})

describe('years of teaching', () => {
  it.each([
    ['3 years', '3年', '3 Years'],
    [1, '1年', '1 Year'],
    ['25年', '20+', '20+ years'],
    ['20年以上', '20+', '20+ years'],
    ['20年', '20年', '20 Years'],
    ['0', '0', '0'],
    ['十年', '十年', '十年'],
  ])('%j reads as %s', (value, years, english) => {
    expect(normalizeDetailTeachingYears(value)).toBe(years)
    expect(normalizeDetailTeachingYears(years)).toBe(years)
    expect(teachingYearsLabel(years, 'en')).toBe(english)
  })

  it('have a label for each entry of the picker', () => {
    const labels = teachingYearsPickerLabels('en', 'Select')
    expect([labels.length, labels[0], labels[1], labels[2], labels[21]]).toEqual([
      22,
      'Select',
      '1 year of teaching EXP',
      '2 Years Of Teaching EXP',
      '20+ years of teaching EXP',
    ])
    expect(teachingYearsPickerLabels('zh-Hans')[21]).toBe('20+')
  })
})
