import { describe, expect, it } from 'vitest'
import type { InstitutionRecord } from '../institution/institution'
import { readInstitution } from '../institution/read-institution'
import { readMoney } from '../money'
import {
  applyTuitionDiscountView,
  buildClassSummaryRows,
  buildClassTuitionPeriods,
  buildInstitutionTuitionData,
  normalizeTuitionByClass,
  pickClassTuitionView,
} from './class-prices'
import { buildEnrollmentSelection, periodPayPriceText, validateEnrollmentSelection } from './class-selection'
import { buildDemoEnrollmentClasses } from './demo-classes'

const tuitionTable = { '1周': 'RM 1000', '2周': 'RM 1800', '4周': 'RM 3700' }

function institutionWith(classes: Record<string, object>, fields = {}) {
  const classDefs = Object.keys(classes).map(key => ({ key, label: `${key}班` }))
  return readInstitution({ tuitionTable, enrollmentConfig: { classDefs, classes }, ...fields })
}

const pricesOf = (institution: InstitutionRecord, key: string) =>
  buildClassTuitionPeriods(institution, key, 'zh-Hans').map(({ label, price }) => `${label} ${price}`)

describe('the tuition of a class', () => {
  it('keeps the currency of its view where the institution names none', () => {
    const view = buildInstitutionTuitionData({ tuitionTable, tuitionCurrency: 'USD' })
    const institution = institutionWith({ a: { discount: { enabled: true, zhe: 8 } } })
    expect(applyTuitionDiscountView(view, institution, 'a', 'zh-Hans').periodRows[0]?.price).toBe('USD 800')
  })

  it('is its own where it has prices, with the discount on the class', () => {
    const discount = { enabled: true, zhe: 8 }
    const institution = institutionWith({
      a: { tuitionTable: { '1月': 'RM 5000' } },
      b: { tuitionTable: { '1周': '', '2周': '-' }, discount },
    })
    expect(pricesOf(institution, 'a')).toEqual(['1个月 RM 5000'])
    expect(pricesOf(institution, 'b')).toEqual(['1周 RM 800', '2周 RM 1440', '4周 RM 2960'])
    expect(buildClassTuitionPeriods(institution, 'b', 'en')[1]).toEqual({
      label: '2wks',
      price: 'RM 1440',
      priceOriginal: '',
      discounted: true,
      discountBadge: '20% OFF',
    })
    expect(Object.keys(normalizeTuitionByClass(institution, 'zh-Hans'))).toEqual([
      '_default',
      'kids',
      'teens',
      'adult',
      'a',
      'b',
    ])
  })

  it('has its best value after the discount', () => {
    const bestOf = (institution: object) =>
      normalizeTuitionByClass(readInstitution(institution), 'zh-Hans')
        ._default!.periodRows.filter(row => row.bestValue)
        .map(row => row.label)
    const tuitionDiscountGlobal = { enabled: true, mode: 'final', finalByPeriod: { '4周': 2880 } }
    expect(bestOf({ tuitionTable })).toEqual(['2周'])
    expect(bestOf({ tuitionTable, tuitionDiscountGlobal })).toEqual(['4周'])
    expect(bestOf({ tuitionTable: { '1周': '500', '2周': '1000' } })).toEqual(['1周'])
  })

  it('never comes from another class', () => {
    const institution = institutionWith({ a: {}, b: { tuitionTable: { '2周': '900' } } }, { tuitionTable: {} })
    expect([pricesOf(institution, 'a'), pricesOf(institution, 'b')]).toEqual([[], ['2周 RM 900']])
    expect(pricesOf(institutionWith({ unpriced: { tuitionTable: {} } }), 'unpriced')).toEqual([])
    expect(pickClassTuitionView(normalizeTuitionByClass(institution, 'zh-Hans'), 'a').periodRows).toEqual([])
    expect(
      pickClassTuitionView(normalizeTuitionByClass({ tuitionTable }, 'zh-Hans'), 'unknown').periodRows,
    ).toHaveLength(3)
    expect(pickClassTuitionView({}, 'a')).toMatchObject({ mode: 'week', periodRows: [], hasBestValue: false })
  })
})

describe('a choice', () => {
  const row = { label: '2周', price: 'RM 1200', money: readMoney('RM 1200') }
  const [kids, teens] = buildDemoEnrollmentClasses({ id: 0 }, new Date(2026, 2, 3))

  it.each([
    [null, row, 'week', '请选择班级名称'],
    [kids, row, 'week', '该班已满员'],
    [teens, null, 'week', '请选择学费周数'],
    [teens, null, 'month', '请选择付费月份'],
    [teens, { price: '-' }, 'mixed', '该周期暂未设置价格'],
    [teens, { price: '' }, 'week', '该周次暂未设置价格'],
    [teens, row, 'week', undefined],
  ] as const)('%#: %j', (classView, period, mode, message) => {
    expect(validateEnrollmentSelection(classView, period, mode)).toEqual(
      message ? { ok: false, message } : { ok: true },
    )
  })

  it('is kept with the price that is paid', () => {
    const institution = readInstitution({ tuitionCurrency: 'RM', registrationFee: 'USD 50' })
    expect(buildEnrollmentSelection(institution, teens, row, 'zh-Hans')).toEqual({
      classKey: 'teens',
      classLabel: '青少年班（示例）',
      classMinCount: null,
      classMaxCount: 8,
      tuitionPeriod: '2周',
      classTerm: '',
      priceText: 'RM:1435',
      feesText: 'RM 235',
      subtitle: '青少年班（示例） · 2周',
    })
    expect(buildEnrollmentSelection(null, null, null, 'zh-Hans')).toMatchObject({
      classKey: '',
      priceText: '',
      subtitle: '',
    })
    expect(periodPayPriceText({ ...institution, tuitionIncludeExtraFees: false }, row)).toBe('RM:1200')
  })
})

it('the editor lists every class with its size and prices', () => {
  const { enrollmentConfig } = institutionWith({ a: { labelEn: 'Kids', minCount: 4 }, b: { showClass: false } })
  expect(buildClassSummaryRows(enrollmentConfig!, { tuitionTable: { '1周': '800', '4周': '3000' } }, 'en')).toEqual([
    { key: 'a', name: 'Kids', sizeText: '4-8 Pax', tuitionText: '1wk RM 800  4wks RM 3000', hidden: false },
    { key: 'b', name: 'b班', sizeText: '≤8 Pax', tuitionText: '1wk RM 800  4wks RM 3000', hidden: true },
  ])
  expect(buildClassSummaryRows(enrollmentConfig!, null, 'zh-Hans')[0]).toMatchObject({
    sizeText: '4–8人',
    tuitionText: '—',
  })
})
