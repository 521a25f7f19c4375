/*
 * Tests how a class comes by its own prices and which prices stop a school from being shown to
 * families. Every case builds a raw record with `school`, which goes through `readInstitution`
 * before the functions under test see it, so stored forms are already normalised. No state is
 * shared between cases.
 */
import { expect, test } from 'vitest'
import { readInstitution } from '../institution/read-institution'
import { findPriceFault, unpricedClasses, withOwnPrices } from './own-prices'

/**
 * The keys of `tables` serve as both the class list and the class records. `more` is spread last,
 * so it replaces whole top-level fields, `enrollmentConfig` included.
 */
const school = (tables: Record<string, unknown>, more: object = {}) =>
  readInstitution({
    tuitionTable: { '1周': 'RM 650', '3月': 'RM 6000' },
    enrollmentConfig: {
      classDefs: Object.keys(tables).map(key => ({ key, label: key })),
      classes: Object.fromEntries(Object.entries(tables).map(([key, tuitionTable]) => [key, { tuitionTable }])),
    },
    ...more,
  })

test('a class gets what families pay for it as its own, unless nobody has set a price yet', () => {
  const { classes } = withOwnPrices(
    school({ old: null, blank: { '1周': '' }, own: { '2周': 'RM 9' }, fresh: {}, none: { '1周': 'RM 0' } }),
  )
  // A null table and one with only a blank price take the school's; `{}` stays empty, and RM 0
  // counts as a price of its own.
  expect(Object.values(classes).map(each => each.tuitionTable)).toEqual([
    { '1周': 'RM 650' },
    { '1周': 'RM 650' },
    { '2周': 'RM 9' },
    {},
    { '1周': 'RM 0' },
  ])
})

test('a class without a price is named, and refuses nothing', () => {
  const institution = school({ fresh: {}, own: { '1周': 'RM 1,200' } })
  expect([unpricedClasses(institution).map(({ key }) => key), findPriceFault(institution)]).toEqual([['fresh'], null])
  expect(findPriceFault(school({ none: { '1周': 'RM 0' } }))).toBeNull()
  // With no prices in the school's table either, the class inherits nothing and stays unpriced.
  expect(unpricedClasses(school({ old: null }, { tuitionTable: {} }))).toHaveLength(1)
})

test.each([
  [school({ old: null }), undefined],
  [school({ words: { '1周': 'RM 2 400' } }), '班级学费有误，请重新填写：words'],
  [school({ old: null }, { bookFee: 'RM 1 200 Books' }), '附加费用有误，请重新填写'],
  [school({ old: null }, { bookFee: 'RM 1 200 Books', tuitionIncludeExtraFees: false }), undefined],
  [school({}), undefined],
  [school({}, { enrollmentConfig: '' }), undefined],
])('%j is refused with %s', (institution, reason) => expect(findPriceFault(institution)?.reason[0]).toBe(reason))
