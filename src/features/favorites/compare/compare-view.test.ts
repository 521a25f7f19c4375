import { expect, test } from 'vitest'
import { applyLocale } from '@/locale/lookup'
import { createBlankHubItem } from '@/model/hub/hub-items'
import { readInstitution } from '@/model/institution/read-institution'
import type { CompareEntry } from '@/records/favorites/compare-list'
import { normalizeContentRecord } from '@/records/favorites/content-record'
import { fullHubColumn, fullInstitutionColumn, snapshotColumn, type CompareColumn } from './compare-columns'
import { buildCompareView } from './compare-view'

const entry = (id: number, fields = {}) => normalizeContentRecord({ id, title: `校${id}`, ...fields })!
const school = (id: number, inst: object, stats = {}, kept: CompareEntry = entry(id)) =>
  fullInstitutionColumn(kept, readInstitution({ id, ...inst }), stats)
const room = (id: number, price_text: string, content = {}) =>
  fullHubColumn(entry(id, { type: 'hub', sub: 'share-room' }), {
    ...createBlankHubItem('stay', 'share-room'),
    price_text,
    content,
  })

function tableOf(...columns: CompareColumn[]) {
  const rows = buildCompareView(columns)!.sections.flatMap(section => section.rows)
  return Object.fromEntries(
    rows.map(({ label, cells }) => [label, cells.map(({ display, isBest }) => (isBest ? '👑' : '') + display)]),
  )
}

test('the first best of two different numbers is crowned, and the verdict names it', () => {
  const columns = [
    school(
      1,
      { teachers: [{}], classMaxCount: 12, tuitionWeekPrices: { 一周: 'RM 1,200' } },
      { count: 9, displayRating: 4.8 },
    ),
    school(
      2,
      { teachers: [{}], classMaxCount: 6, tuitionWeekPrices: { 一周: 'RM 900' } },
      { count: 9, displayRating: 4.8 },
    ),
    snapshotColumn(entry(3, { ratingNum: '4.5', reviewCount: 9 })),
  ]
  expect(tableOf(...columns)).toMatchObject({
    用户评分: ['👑4.8 · 超赞', '4.8 · 超赞', '4.5 · 超赞'],
    师资人数: ['1 位老师', '1 位老师', '—'],
    一周学费: ['RM 1200', '👑RM 900', '—'],
  })
  const { pageTitle, verdict, sections } = buildCompareView(columns)!
  expect(pageTitle).toBe('语言机构 (3/3对比)')
  expect(verdict).toBe('「校1」在 用户评分 上更优；「校2」在 一周学费、班级人数 上更优。')
  applyLocale('en')
  expect(buildCompareView(columns)!.verdict).toMatch(
    /is ahead in rating; .+ costs less for 1 week and is ahead in class/,
  )
  applyLocale('zh-Hans')
  expect(sections.map(({ title, rows }) => `${title} ${rows.length}`)).toEqual([
    '综合评价 5',
    '学费对比（含附加费用） 1',
    '班级设置 1',
    '机构信息 1',
  ])
})

test('each school has the prices that its page asks for the chosen class: after the discount, with the fees', () => {
  const enrollmentConfig = {
    classDefs: [{ key: 'kids' }, { key: 'teens' }],
    classes: { teens: { tuitionTable: { '1周': 'RM 700', '4周': 'RM 2,000' } } },
  }
  const onSale = { tuitionDiscountGlobal: { enabled: true, zhe: 8 }, registrationFee: 'RM 40' }
  const known = { enrollmentConfig, tuitionTable: { '1周': 'RM 600' } }
  const teens = { ...entry(1), classKey: 'teens', classLabel: '少年班', tuitionPeriod: '4周', priceText: 'RM:2040' }
  const chosen = school(1, { ...known, ...onSale }, {}, teens)
  expect(tableOf(chosen, school(2, known))).toMatchObject({
    一周学费: ['RM 600', 'RM 600'],
    四周学费: ['RM 1640', '—'],
    应付学费: ['RM 1640', '1周 RM 600'],
  })
  expect(tableOf(school(1, { ...known, ...onSale }), school(2, known)).一周学费).toEqual(['👑RM 520', 'RM 600'])
})

test('no school is called the cheapest for four weeks beside one that sells by the month', () => {
  const priced = (id: number, tuitionTable: object, unit = 'week') =>
    school(id, { tuitionTable, tuitionPriceDisplayMode: unit })
  const [dear, cheap] = [priced(1, { '4周': 'RM 3,000' }), priced(2, { '1周': 'RM 800', '4周': 'RM 2,900' })]
  expect(tableOf(dear, cheap).四周学费).toEqual(['RM 3000', '👑RM 2900'])
  expect(tableOf(dear, cheap, priced(3, { '1月': 'RM 2,000' }, 'month')).四周学费).toEqual(['RM 3000', 'RM 2900', '—'])
  const [one, other] = [priced(1, { '1月': 'RM 2,000' }, 'month'), priced(2, { '1月': 'RM 2,200' }, 'month')]
  expect(buildCompareView([one, other])!.verdict).not.toContain('四周')
})

test.each([
  ['RM 1,200', 'RM 950', ['RM 1,200', '👑RM 950']],
  ['RM 6,500/月', 'RM 4,200/月', ['RM 6,500/月', '👑RM 4,200/月']],
  ['RM 950/月', 'RM 780/两周', ['RM 950/月', 'RM 780/两周']],
  ['RM 65', 'RM 180 起', undefined],
  ['RM 65/人', 'RM 180/人起', undefined],
])('the prices %s and %s compare as %j', (one, other, cells) => {
  expect(tableOf(room(1, one), room(2, other)).参考价格).toEqual(cells)
})

test('no service is called the cheapest beside one whose price has a note', () => {
  const [dear, cheap, noted] = ['RM 6,500/月', 'RM 4,200/月', 'RM 2,800/月（3房2卫）'].map((text, id) =>
    room(id + 1, text),
  )
  expect(tableOf(dear!, cheap!, noted!).参考价格).toEqual(['RM 6,500/月', 'RM 4,200/月', 'RM 2,800/月（3房2卫）'])
})

test('a school without reviews has no rating to be the best with', () => {
  const table = tableOf(school(1, {}, { count: 0 }), school(2, {}, { count: 9, displayRating: 4.8 }))
  expect(table.用户评分).toEqual(['新入驻', '4.8 · 超赞'])
})

test('a fitness class costs what its page says, though its card keeps the price elsewhere', () => {
  const course = (id: number, priceRm: string, priceCurrentRm: string) =>
    fullHubColumn(entry(id, { type: 'hub', sub: 'swim' }), {
      ...createBlankHubItem('sport', 'swim'),
      content: { priceRm, priceCurrentRm },
    })
  expect(tableOf(course(1, '1200', '899'), course(2, '599', '')).参考价格).toEqual(['RM 899', '👑RM 599'])
})

test('tuition is shown and compared in the currency of its school', () => {
  const inDollars = school(2, { tuitionCurrency: 'USD', tuitionWeekPrices: { 一周: '300' } })
  expect(tableOf(school(1, { tuitionWeekPrices: { 一周: '900' } }), inDollars).一周学费).toEqual(['RM 900', 'USD 300'])
})

test('services get a row for each fact that one of them states', () => {
  const table = tableOf(room(1, '', { beds: '2', intro: '长'.repeat(101) }), room(2, '', { deposit: '一个月' }))
  expect(table).toMatchObject({ 床位: ['2', '—'], 押金: ['—', '一个月'], 介绍: [`${'长'.repeat(100)}…`, '—'] })
})
