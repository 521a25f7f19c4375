import { expect, it } from 'vitest'
import {
  buildOperatingSinceYearOptions,
  normalizeOperatingYearsValue,
  operatingSinceYearIndex,
  operatingYearsBadgeParts,
  operatingYearsRangeKey,
  operatingYearsRangeLabel,
} from '../institution/operating-years'
import { estimateTextWidthEm, fitInstitutionNameFont } from '../text/text-width'
import { readClassRow } from './class-list'
import { buildHomeShowcaseClasses, resolveShowcaseClassKeys } from './showcase-classes'

const institution = {
  tuitionTable: { '1周': 'RM 1000', '4周': 'RM 3000' },
  enrollmentConfigList: {
    classDefs: [{ key: 'a', label: '少儿班', labelEn: 'Kids' }, { key: 'b' }, { key: 'c' }],
    classes: {
      a: { minCount: 4, discount: { enabled: true, tagId: 'winter-camp', endDate: '2999-01-31' } },
      b: { showClass: false },
    },
  },
}

it('a card shows two classes with their prices', () => {
  const keysOf = (homeShowcaseClassKeys?: unknown) =>
    buildHomeShowcaseClasses(readClassRow({ ...institution, homeShowcaseClassKeys }), 'zh-Hans').map(({ key }) => key)
  expect([keysOf(), keysOf(['x']), keysOf([' c ', 'a', 'c']), keysOf('a')]).toEqual([['a'], ['a'], ['c', 'a'], ['a']])
  expect(buildHomeShowcaseClasses(readClassRow(institution), 'en')[0]).toMatchObject({
    name: 'Kids',
    sizeText: '4–8',
    sizeDisplay: '4-8 Pax',
    tuitionText: '1wk RM 800  4wks RM 2400',
    discountTag: 'Winter Camp',
    discountValidRange: 'Until 31 Jan 2999',
  })
  expect(buildHomeShowcaseClasses(readClassRow({ ...institution, tuitionTable: {} }), 'zh-Hans')[0]).toMatchObject({
    tuitionText: '',
    discountTag: '',
    discountValidRange: '',
  })
  expect(buildHomeShowcaseClasses({ homeShowcaseClassKeys: ['a'] }, 'zh-Hans')).toEqual([])
  expect(resolveShowcaseClassKeys(['b'], new Set())).toEqual(['b'])
})

it('long names of language centres get a smaller font', () => {
  expect(estimateTextWidthEm('Sunrise International Language Centre')).toBeCloseTo(18.1, 1)
  expect(
    ['Sunrise Language Centre', 'Sunrise International Language Centre', 'Sunrise International School'].map(name =>
      fitInstitutionNameFont(name),
    ),
  ).toEqual([null, { fontSize: 'calc(22.6 * var(--u))' }, null])
})

it('the years of an institution', () => {
  const years = ['2020', '2023', '2026', '1949', '2028', '10-20', '']
  const keys = ['5-10', '1-3', 'lt1', '', '', '10-20', '']
  expect(years.map(value => operatingYearsRangeKey(value, 2026))).toEqual(keys)
  expect([operatingYearsRangeLabel('2001', 'zh-Hans', 2026), operatingYearsRangeLabel('x', 'en')]).toEqual([
    '20年以上',
    '—',
  ])
  expect([' 2016 ', '5-10', '1000'].map(normalizeOperatingYearsValue)).toEqual(['2016', '5-10', ''])
  const badges = ['2016', '5-10', 'lt1', '2027'].map(value => {
    const { num, suffix } = operatingYearsBadgeParts(value, 'en', 2026)!
    return num + suffix
  })
  expect(badges).toEqual(['10 years', '7 years', '1 year', '1 year'])
  expect(operatingYearsBadgeParts('', 'en')).toBeNull()
  const options = buildOperatingSinceYearOptions(2026)
  expect([options[0]?.label, options.at(-1)?.year]).toEqual(['2027年', '1950'])
  expect([operatingSinceYearIndex('2016', options), operatingSinceYearIndex('5-10', options)]).toEqual([11, 0])
})
