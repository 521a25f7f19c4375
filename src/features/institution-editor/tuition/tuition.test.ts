/*
 * Tests the tuition form, the generated price runs, the discounts with their tags and the home
 * card by calling their functions directly, without mounting a component. The form tests type and
 * move as a person would, then compare what `finish` returns and what is left in `items`. None of
 * them waits for the delayed commit, because moving, switching and finishing all commit at once
 * and clear its timer.
 */
import { beforeEach, describe, expect, test, vi } from 'vitest'
import { normalizeEnrollmentConfig } from '@/model/classes/classes'
import { createDefaultTuitionDiscount, normalizeTuitionDiscount } from '@/model/tuition/discounts'
import { showToast } from '@/phone/layers/feedback'
import { confirmDiscounts, discountDraftsOf, type DiscountDraft } from './discounts/discount-draft'
import { withTag } from './discounts/tag-kinds'
import { readOwnCardFields, resolveHomepageFieldsFromShowcase } from './home-card-prices'
import { generateRun, type TuitionGenerator } from './tuition-draft'
import { createTuitionForm } from './tuition-form'

// Vitest lifts this above the imports, so the form gets the mocked toast too.
vi.mock('@/phone/layers/feedback', () => ({ showToast: vi.fn() }))
// Without this, a toast from an earlier test could satisfy a later expectation.
beforeEach(() => vi.clearAllMocks())

/**
 * The form opens in week mode at week 1, so the first typed price goes there unless the test
 * moves.
 */
const formOf = (tuitionTable: Record<string, string>) =>
  createTuitionForm({ tuitionTable, tuitionPriceDisplayMode: 'week' })

describe('the tuition of a class', () => {
  // 120 is committed to week 1 by the move, and the empty text to week 2 by the switch of mode.
  // Mixed mode starts at month 1, week 1, which takes the 500. The keys 一周 and 二周 are read as the
  // same periods as 1周 and 2周.
  test('a typed price belongs to the period shown before a move, and an emptied one removes it', () => {
    const form = formOf({ 一周: 'RM 100', 二周: 'RM 190' })
    form.typePrice('120')
    form.moveTo({ week: 2 })
    expect(form.price.value).toBe('190')
    form.typePrice('')
    form.setMode('mixed')
    form.typePrice('500')
    expect(form.finish('RM')).toEqual({
      tuitionTable: { '1周': 'RM 120', '1月1周': 'RM 500' },
      tuitionPriceDisplayMode: 'mixed',
    })
  })

  // A mode in which nothing is priced gives way to one with prices: a table of months saved from
  // week mode is listed by month. With both kinds priced the current mode stands, and an empty
  // table falls back to weeks.
  test.each([
    [{}, 'month', 'week'],
    [{ '2月': '9' }, 'week', 'month'],
    [{ '2月': '9', '5周': '9' }, 'week', 'week'],
    [{ '2月': '9', '5周': '9' }, 'month', 'month'],
  ] as const)('%o saved from mode %s is listed by %s', (table, mode, listedBy) => {
    const form = formOf(table)
    form.setMode(mode)
    expect(form.finish('RM')?.tuitionPriceDisplayMode).toBe(listedBy)
  })

  test('what is no amount is refused by name, and never stored', () => {
    const form = formOf({ '1周': 'RM 100' })
    form.typePrice('2 400')
    expect(form.finish('RM')?.tuitionTable).toEqual({ '1周': 'RM 2400' })
    form.typePrice('8.000,50')
    expect(form.finish('RM')).toBeNull()
    // Commits first, so the text still in the field is refused once more. Generating is switched
    // on all the same.
    form.setGenerating(true)
    form.generator.basePrice = '-50'
    expect(form.finish('RM')).toBeNull()
    // Checks the last call, since the refused "8.000,50" has raised toasts before this one.
    expect(showToast).toHaveBeenLastCalledWith(expect.stringContaining('-50'), { duration: 2800 })
    expect(form.items.value.map(item => item.amount)).toEqual(['2400'])
  })

  test('a month beside its four weeks is refused, typed or generated', () => {
    const form = formOf({ '4周': 'RM 400' })
    form.setMode('month')
    form.typePrice('380')
    expect(form.finish('RM')).toBeNull()
    expect(showToast).toHaveBeenCalledWith('4周就是1月，请重新设置', { duration: 2800 })
    // The refused price was replaced by the stored one, here an empty text, so this commit changes
    // nothing.
    form.setGenerating(true)
    form.generator.basePrice = '380'
    expect(form.finish('RM')).toBeNull()
    // A run is taken or refused as a whole, so the conflict at month 1 keeps out every month it
    // generated.
    expect(form.items.value.map(item => item.key)).toEqual(['4周'])
  })

  test('a run replaces its own periods and leaves the longer ones', () => {
    const form = formOf({ '2周': 'RM 1', '6周': 'RM 600' })
    form.setGenerating(true)
    // Has to follow `setGenerating`, which puts the count back to 2. The run gives 100, 120 and
    // 140 for weeks 1 to 3, so the old price of week 2 is overwritten, and week 6 only changes its
    // currency.
    Object.assign(form.generator, { basePrice: '100', step: '20', count: 3 })
    expect(form.finish('USD')?.tuitionTable).toEqual({
      '1周': 'USD 100',
      '2周': 'USD 120',
      '3周': 'USD 140',
      '6周': 'USD 600',
    })
  })

  // Percentages are taken of the base price and don't compound: 120 at 7% over four months ends at
  // 120 + 3 × 8.4 = 145.2. Amounts are rounded to cents, 36.663 to 36.66. A count of 20 stops at
  // twelve months, 10 + 11 × 1 = 21. The undefined rows expect an empty run.
  test.each<[Partial<TuitionGenerator>, string | undefined]>([
    [{ basePrice: '100.5', step: '0.25' }, '100.75'],
    [{ basePrice: '100' }, '100'],
    [{ basePrice: '33.33', calcMode: 'percent', percent: 10 }, '36.66'],
    [{ basePrice: '120', calcMode: 'percent', percent: 7, count: 4 }, '145.2'],
    [{ basePrice: '10', step: '1', count: 20 }, '21'],
    [{ basePrice: '0' }, undefined],
    [{ basePrice: '100', step: 'abc' }, undefined],
  ])('the months of %o end at %s', (typed, last) => {
    const run = generateRun({ calcMode: 'fixed', basePrice: '', step: '', percent: 0, count: 2, ...typed }, 'month')
    expect(run.at(-1)?.amount).toBe(last)
  })
})

describe('discounts', () => {
  const off = createDefaultTuitionDiscount()
  const on = normalizeTuitionDiscount({ enabled: true, zhe: 7 })
  // The school and both classes start switched on, so each result shows which of them the
  // confirmed scope switches off. For a class, the typed fields go to `teens` and `kids` stays
  // untouched.
  function confirm(scope: 'global' | 'class', typed: Partial<DiscountDraft>) {
    const drafts = discountDraftsOf({ global: on, byClass: { kids: on, teens: on } })
    Object.assign(scope === 'global' ? drafts.global : drafts.byClass.teens!, typed)
    return confirmDiscounts(drafts, scope)
  }

  test('only one scope is ever switched on', () => {
    expect(confirm('global', { zhe: '8.55' })).toEqual({
      global: { ...on, zhe: 8.6 },
      byClass: { kids: off, teens: off },
    })
    // Switching the school's discount off leaves the classes as they were.
    expect(confirm('global', { enabled: false })).toEqual({ global: off, byClass: { kids: on, teens: on } })
    // Confirming the classes switches the school off. "1,200" is read as 1200, and the emptied
    // period is dropped.
    expect(confirm('class', { mode: 'final', finalByPeriod: { '1周': '1,200', '2周': '' } })).toEqual({
      global: off,
      byClass: { kids: on, teens: { ...on, mode: 'final', finalByPeriod: { '1周': 1200 } } },
    })
  })

  // No class is switched on here, so nothing competes with the school's discount.
  test('a look at the classes leaves the discount of the school', () => {
    const drafts = discountDraftsOf({ global: on, byClass: { kids: off } })
    expect(confirmDiscounts(drafts, 'class')).toEqual({ global: on, byClass: { kids: off } })
  })

  // One decimal is kept, so 0.96 counts as 1 and passes, while 9.96 counts as 10 and is refused. A
  // space may only group thousands, which rules out "1 50". Dates are compared only while they are
  // enabled, and an end may be left out.
  test.each<[Partial<DiscountDraft>, string | undefined]>([
    [{ zhe: '0.96' }, undefined],
    [{ zhe: '9.96' }, 'zhe'],
    [{ zhe: '' }, 'zhe'],
    [{ mode: 'final', finalByPeriod: { '1周': '0' } }, 'finalByPeriod'],
    [{ mode: 'final', finalByPeriod: { '1周': '90', '2周': '1 50' } }, 'finalPrice'],
    [{ dateEnabled: true, startDate: '2027-02-01' }, undefined],
    [{ dateEnabled: true, startDate: '2027-02-01', endDate: '2027-01-01' }, 'dates'],
    [{ dateEnabled: false, startDate: '2027-02-01', endDate: '2027-01-01' }, undefined],
  ])('%o is refused for %s', (typed, field) => {
    // An accepted draft is recognised by the school's discount having been switched off.
    expect(confirm('class', typed)).toMatchObject(field ? { field, classKey: 'teens' } : { global: off })
  })

  test('a full library of tags takes no other, but can be renamed', () => {
    const full = Array.from({ length: 40 }, (_, n) => ({ id: `t${n}`, label: `${n}`, labelEn: '', builtin: false }))
    expect(withTag('tagId', full, { zh: '新', en: '' })).toBeNull()
    // With an id the tag is changed in its place, so a full list is no obstacle. An empty Chinese
    // label is filled from the English one.
    expect(withTag('tagId', full, { zh: '', en: 'Spring' }, 't3')?.[3]).toMatchObject({ id: 't3', label: 'Spring' })
  })
})

describe('the home card', () => {
  const config = normalizeEnrollmentConfig({
    classDefs: [{ key: 'big' }],
    classes: { big: { minCount: 25, maxCount: 30, tuitionTable: { '1周': 'RM 900' }, discount: { enabled: true } } },
  })
  // The record's own size and prices differ from those of the class, so the next test would show
  // if they got through.
  const own = readOwnCardFields({ classMaxCount: 6, tuitionTable: { 二周: 'RM 800', '3月': 'RM 4000' } }, config, 'big')

  // The discount is enabled in the config, yet the full 900 is expected. Both 25 and 30 come out
  // as 20.
  test('takes the size and the full prices of the first showcase class', () => {
    expect(resolveHomepageFieldsFromShowcase(config, 'big', own, 'USD')).toEqual({
      classMinCount: 20,
      classMaxCount: 20,
      tuitionWeekPrices: { 一周: '', 二周: '', 三周: '', 四周: '', '1周': '900' },
      tuitionTable: { '1周': 'USD 900' },
      tuition: '一周 USD 900',
      tuitionPerWeek: '一周 USD 900',
    })
  })

  test('keeps the prices of a school without classes, and none that were those of a class', () => {
    const noClasses = normalizeEnrollmentConfig(null)
    const tableOf = (before: typeof own) =>
      resolveHomepageFieldsFromShowcase(noClasses, undefined, before, 'RM').tuitionTable
    const content = { tuitionTable: { 二周: 'RM 800', '3月': 'RM 4000' } }
    expect(tableOf(readOwnCardFields(content, noClasses))).toEqual(content.tuitionTable)
    // `own` was read while the class `big` was on the card, so its prices don't come back once
    // there are no classes.
    expect(tableOf(own)).toEqual({})
  })
})
