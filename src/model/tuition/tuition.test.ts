import { describe, expect, it } from 'vitest'
import { toRecord } from '@/base/fields'
import {
  formatPriceMapWithCurrency,
  formatPriceWithCurrency,
  readTuitionPrice,
  readTypedAmount,
  withoutSign,
} from './price'
import { normalizeWeekPriceTable, readTuitionFields, splitTuitionTableByKind } from './read-tuition'
import {
  feeAmountTextOrZero,
  formatFeeWithCurrency,
  formatFirstWeekTuition,
  formatTuitionWithExtraFees,
  localizeTuitionLabelAmount,
  resolveTuitionHeadline,
} from './tuition-fees'
import {
  canonicalTuitionPeriodLabel,
  findWeekMonthConflict,
  formatMixedPeriodKey,
  formatWeekPeriodKey,
  localizeTuitionPeriodLabel,
  parseWeekPeriodCount,
} from './tuition-periods'
import {
  buildAllTuitionPeriodRows,
  buildTuitionDisplayRows,
  composeTuitionTable,
  resolveWeekPriceTable,
} from './tuition-table'

describe('prices', () => {
  it.each([
    [' 2 400 ', '2400'],
    ['RM 1,234,500.50', '1234500.5'],
    ['３６００', '3600'],
    ['0', '0'],
    [' ', ''],
    ['8.000,50', null],
    ['8,50', null],
    ['980 1200', null],
    ['-50', null],
    ['1e3', null],
    ['1 200 Books', null],
    ['9999999999', null],
    ['¥300', null],
    ['USD 45', null],
  ])('takes the typed amount "%s" as %s', (typed, amount) =>
    expect(readTypedAmount(withoutSign(typed, 'RM'))).toBe(amount),
  )

  it('keeps amounts as typed and gives them one currency', () => {
    expect(['USD 80', '￥ 80'].map(price => readTuitionPrice(price, 'RM')?.currency)).toEqual(['RM', 'RM'])
    expect(formatPriceWithCurrency('usd 1,200', 'RM')).toBe('RM 1,200')
    expect(formatPriceWithCurrency('RM ', 'RM')).toBe('')
    expect(formatPriceMapWithCurrency({ ' 一周 ': '800', 二周: '', '': '5' }, 'USD')).toEqual({ 一周: 'USD 800' })
  })
})

describe('periods', () => {
  it('reads every way to write a number of weeks', () => {
    const counts = [
      '二十四周',
      '十二周',
      '二十周',
      '十周',
      '四周',
      '12周',
      '一百周',
      '一二周',
      '第一周',
      '周',
      '1月2周',
    ]
    expect(counts.map(parseWeekPeriodCount)).toEqual([24, 12, 20, 10, 4, 12, null, null, null, null, null])
    expect([formatWeekPeriodKey(52.9), formatWeekPeriodKey(53), formatMixedPeriodKey(1, 5)]).toEqual(['52周', '', ''])
    expect(['一周', '十一月', '一年', '01月2周', ' Summer '].map(canonicalTuitionPeriodLabel)).toEqual([
      '1周',
      '11月',
      '12月',
      '1月2周',
      'Summer',
    ])
  })

  it.each([
    ['1月2周', '1mo 2wks', '1 Month 2 Weeks', '1个月2周'],
    ['2 Months 1 week', '2mos 1wk', '2 Months 1 Week', '2个月1周'],
    ['3个月', '3mos', '3 Months', '3个月'],
    ['一年', '12mos', '12 Months', '12个月'],
    ['三周', '3wks', '3 Weeks', '三周'],
    ['1wk', '1wk', '1 Week', '1wk'],
    ['010周', '010周', '010周', '010周'],
    ['Summer', 'Summer', 'Summer', 'Summer'],
    ['0月2周', '0月2周', '0月2周', '0月2周'],
  ])('names %s in both languages', (label, short, full, chinese) => {
    expect(localizeTuitionPeriodLabel(label, 'en')).toBe(short)
    expect(localizeTuitionPeriodLabel(label, 'en', { full: true })).toBe(full)
    expect(localizeTuitionPeriodLabel(label, 'zh-Hans')).toBe(chinese)
  })

  it('finds a period that is priced in weeks and in months', () => {
    const weeks = [8, 12, 6].map(n => ({ kind: 'week' as const, key: `${n}周` }))
    expect(findWeekMonthConflict([...weeks, { kind: 'month', key: '3月' }])).toEqual({
      week: 12,
      month: 3,
      message: '12周就是3月，请重新设置',
    })
    expect(findWeekMonthConflict([...weeks, { kind: 'month', key: '1月' }])).toBeNull()
  })
})

describe('tuition tables', () => {
  it('files entries of every age under canonical keys and drops what is no period', () => {
    const table = { 一周: 'RM 100', '1周': '120', week2: { current: 'RM 230' }, 十二周: 900, 一年: '9,000', 二月: '5' }
    const split = {
      weeks: { '1周': '120', '2周': '230', '12周': '900' },
      months: { '12月': '9,000', '2月': '5' },
      mixed: {},
    }
    expect(splitTuitionTableByKind(table)).toEqual(split)
    expect(splitTuitionTableByKind(JSON.stringify(table))).toEqual(split)

    const nothing = { weeks: {}, months: {}, mixed: {} }
    const useless = { '60周': '500', '13月': '900', '1月5周': '1', 一月: '400', constructor: '7', '3周': ' ' }
    for (const bad of [useless, '{broken', null, 7, [null, 'x']]) expect(splitTuitionTableByKind(bad)).toEqual(nothing)
  })

  it('writes a table that reads back the same', () => {
    const stored = composeTuitionTable(
      { weeks: { 一周: '100', '1周': '', '99周': '1' }, mixed: { '01月2周': 'RM 9' } },
      'USD',
    )
    expect(stored).toEqual({ '1周': 'USD 100', '1月2周': 'USD 9' })
    expect(composeTuitionTable(splitTuitionTableByKind(stored), 'USD')).toEqual(stored)
  })

  it.each([
    [{ tuitionTable: { 一周: '100' }, tuitionWeekPrices: { 一周: '90', 二周: '180' } }, ['100', '180', '', '']],
    [{ tuitionTable: [{ name: '二周', price: 'RM 180' }] }, ['', '180', '', '']],
    [{ tuition: '一周 RM 800起；二周价格 RM 1,500\n十二周 RM 9000' }, ['800', '1,500', '', '']],
    [{ tuition: ' ', tuitionPerWeek: '三周\nRM 2100' }, ['', '', '2100', '']],
    [{ tuition: 'RM 800' }, ['', '', '', '']],
    [null, ['', '', '', '']],
  ])('finds the first four weeks of %j', (institution, amounts) => {
    const slots = resolveWeekPriceTable(readTuitionFields(toRecord(institution)))
    expect(Object.values(slots)).toEqual(amounts)
    expect(normalizeWeekPriceTable(slots)).toEqual(slots)
    expect(
      normalizeWeekPriceTable([
        { name: '三周', price: '300' },
        { name: '3周', price: '1' },
      ]).三周,
    ).toBe('300')
  })

  it('lists an institution by its display mode, the best price per week marked among weeks only', () => {
    const tuitionTable = { '3月': '9000', 二月: '7000', '1月1周': '4000', '4周': '3600', '2周': 'RM 1,800' }
    const list = (mode: string, more = {}) => {
      const view = buildTuitionDisplayRows(
        readTuitionFields({ tuitionTable, tuitionPriceDisplayMode: mode, ...more }),
        'RM',
      )
      return view.periodRows.map(row => `${row.label} ${row.price} ${row.periodUnits}${row.bestValue ? ' best' : ''}`)
    }
    expect(list('week', { tuitionWeekPrices: { 一周: '1000', 二周: '1' } })).toEqual([
      '1周 RM 1000 1',
      '2周 RM 1,800 2 best',
      '4周 RM 3600 4',
    ])
    expect(list('month')).toEqual(['2月 RM 7000 2', '3月 RM 9000 3'])
    expect(list('mixed')).toEqual(['1月1周 RM 4000 5'])
  })

  it('orders all kinds of periods by length', () => {
    const table = { '5周': '5', '1月1周': '5', '1月': '3.2', '4周': '4', '1周': '-' }
    const view = buildAllTuitionPeriodRows(table, 'month', 'USD')
    expect(view.periodRows.map(row => row.storageKey)).toEqual(['1周', '4周', '1月', '5周', '1月1周'])
    expect(view.periodRows.find(row => row.bestValue)).toMatchObject({
      storageKey: '1月',
      kind: 'month',
      periodUnits: 4,
    })
  })
})

describe('fees', () => {
  const fees = { registrationFee: 'RM 100', bookFee: 'RM 50', internationalFee: 'USD 20' }
  const inDollars = { registrationFee: '100', bookFee: '50', internationalFee: '20', extraFeesCurrency: 'USD' }

  it.each([
    ['RM 1000', fees, 'RM 1170'],
    ['RM 1000', inDollars, 'RM 1799'],
    ['200', { registrationFee: 'RM 10', tuitionCurrency: 'USD' }, 'USD 202.13'],
    ['1,000起', { ...fees, tuitionIncludeExtraFees: false }, 'RM 1,000起'],
    ['1,000起', fees, 'RM 1170'],
    ['1000-1200', fees, 'RM 1000-1200'],
    ['面议', fees, 'RM 面议'],
    ['1,000', {}, 'RM 1000'],
  ] as const)('shows %s with %j as %s', (price, stored, shown) => {
    const institution = readTuitionFields({ ...stored, tuitionTable: { '1周': price } })
    const { periodRows } = buildTuitionDisplayRows(institution, institution.tuitionCurrency ?? 'RM')
    expect(formatTuitionWithExtraFees(periodRows[0]!, institution)).toBe(shown)
  })

  it('leaves out fees of nothing', () => {
    const fees = ['', 'RM 0', '-5', '免费', 'USD 150', '100-200']
    expect(fees.map(feeAmountTextOrZero)).toEqual(['0', '0', '0', '0', '150', '100-200'])
    expect([formatFeeWithCurrency('RM 0', 'RM'), formatFeeWithCurrency('150', 'USD')]).toEqual(['', 'USD 150'])
  })
})

describe('headlines', () => {
  it('take the first priced week, else the old text', () => {
    expect(formatFirstWeekTuition({ week3: 'USD 2100' }, '', 'RM')).toBe('三周 RM 2100')
    expect(formatFirstWeekTuition({}, 'USD 600/周', 'RM')).toBe('RM 600/周')
    expect(resolveTuitionHeadline({ 二周: '900' }, 'x', 'USD', 'en')).toEqual({
      tuitionLabel: '2wks',
      tuitionAmount: 'USD 900',
    })
    expect(resolveTuitionHeadline({}, '一周价格 RM 800起', 'RM', 'zh-Hans')).toEqual({
      tuitionLabel: '一周',
      tuitionAmount: 'RM 800',
    })
    expect(resolveTuitionHeadline({}, '800', 'RM', 'zh-Hans')).toEqual({ tuitionLabel: '', tuitionAmount: 'RM 800' })
  })

  it('are shown in the language of the moment', () => {
    expect(localizeTuitionLabelAmount('一周', 'RM 800', 'en')).toEqual({ tuitionLabel: '1wk', tuitionAmount: 'RM 800' })
    expect(localizeTuitionLabelAmount('', '一周 RM 800', 'en')).toEqual({
      tuitionLabel: '1wk',
      tuitionAmount: 'RM 800',
    })
    expect(localizeTuitionLabelAmount('From', 'RM 8', 'en')).toEqual({ tuitionLabel: 'From', tuitionAmount: 'RM 8' })
  })
})
