import { describe, expect, it } from 'vitest'
import type { AppLocale } from '@/locale/lookup'
import { readMoney } from '../money'
import { discountTagLabel, mergeDiscountTagLibrary, normalizeDiscountTagLibrary } from './discount-tags'
import {
  applyDiscountToPeriodRows,
  discountedPriceText,
  formatDiscountDateRange,
  formatZheBadge,
  isDiscountDateActive,
  normalizeTuitionDiscount,
  resolveActiveTuitionDiscount,
} from './discounts'
import { buildAllTuitionPeriodRows } from './tuition-table'

const july15 = new Date('2026-07-15T23:59+08:00')
const july16 = new Date('2026-07-16T00:00+08:00')

describe('discounts', () => {
  it('read stored forms, and their own result unchanged', () => {
    const stored = {
      enabled: '1',
      mode: 'final',
      zhe: '8.46',
      finalByPeriod: { ' 4周 ': 'RM 2,880', '2周': 0, '': 5 },
      startDate: '2026-09-01',
      endDate: '2026-08-31',
    }
    const discount = normalizeTuitionDiscount(stored)
    expect(discount).toEqual({
      enabled: true,
      mode: 'final',
      zhe: 8.5,
      finalByPeriod: { '4周': 2880 },
      tagId: 'summer-camp',
      offerTagId: 'early-bird',
      dateEnabled: true,
      startDate: '',
      endDate: '2026-08-31',
    })
    for (const raw of [stored, null, 'x', { zhe: 9.95, dateEnabled: 0 }]) {
      const once = normalizeTuitionDiscount(raw)
      expect(normalizeTuitionDiscount(once)).toEqual(once)
    }
    expect([0.5, 9.95, 'abc', null].map(zhe => normalizeTuitionDiscount({ zhe }).zhe)).toEqual([1, 9.9, 8, 8])
  })

  it('hold on both end dates', () => {
    const until15 = { dateEnabled: true, startDate: '', endDate: '2026-07-15' }
    expect([july15, july16].map(now => isDiscountDateActive(until15, now))).toEqual([true, false])
    const from16 = { dateEnabled: true, startDate: '2026-07-16', endDate: '' }
    expect([july15, july16].map(now => isDiscountDateActive(from16, now))).toEqual([false, true])
    expect(isDiscountDateActive({ ...until15, dateEnabled: false }, july16)).toBe(true)
  })

  it('of a class keep the institution-wide one away, also once they have expired', () => {
    const institution = {
      tuitionDiscountGlobal: normalizeTuitionDiscount({ enabled: true, zhe: 9 }),
      enrollmentConfig: {
        classes: {
          kids: { discount: normalizeTuitionDiscount({ enabled: true, endDate: '2026-07-15' }) },
          teens: { discount: normalizeTuitionDiscount({ enabled: false }) },
        },
      },
    }
    const sourceFor = (key: string, now: Date) => resolveActiveTuitionDiscount(institution, key, now)?.source
    expect([sourceFor('kids', july15), sourceFor('kids', july16)]).toEqual(['class', undefined])
    expect([sourceFor('teens', july16), sourceFor('', july16)]).toEqual(['global', 'global'])
    expect(resolveActiveTuitionDiscount(null, 'kids')).toBeNull()
  })

  it('lower the prices of tuition rows', () => {
    const rows = buildAllTuitionPeriodRows({ '1周': '1,200', '4周': '3700', '6周': '-' }, 'week', 'RM').periodRows
    const apply = (discount: object, locale: AppLocale = 'zh-Hans') => {
      const tuitionDiscountGlobal = normalizeTuitionDiscount({ enabled: true, ...discount })
      const active = resolveActiveTuitionDiscount({ tuitionDiscountGlobal }, '')
      return applyDiscountToPeriodRows(rows, active, 'RM', locale).map(
        row => `${row.price}|${row.priceOriginal}|${row.discountBadge}`,
      )
    }
    expect(apply({ zhe: 8.5 })).toEqual(['RM 1020|RM 1200|8.5折', 'RM 3145|RM 3700|8.5折', 'RM -||'])
    const final = { mode: 'final', finalByPeriod: { '1周': 1200, '4周': 2880 } }
    expect(apply(final, 'en')).toEqual(['RM 1,200||', 'RM 2880|RM 3700|SALE', 'RM -||'])
    expect(apply({ enabled: false, zhe: 5 })).toEqual(['RM 1,200||', 'RM 3700||', 'RM -||'])
    expect(discountedPriceText(readMoney('999'), 8.8)).toBe('RM 879.12')
    expect([
      formatZheBadge(8.5, 'en'),
      formatZheBadge(8, 'zh-Hans'),
      formatZheBadge(10, 'en'),
      formatZheBadge(NaN, 'en'),
    ]).toEqual(['15% OFF', '8折', '', ''])
  })

  it.each([
    ['2026-07-01', '2026-08-31', '2026.07.01 – 2026.08.31', '1 Jul 2026 – 31 Aug 2026', '7/1 – 8/31'],
    ['', '2026-08-31', '至 2026.08.31', 'Until 31 Aug 2026', 'to 8/31'],
    ['2026-07-01', '', '2026.07.01 起', 'From 1 Jul 2026', 'from 7/1'],
    ['soon', '', '', '', ''],
  ])('show their dates %s to %s', (startDate, endDate, chinese, english, shortEnglish) => {
    const discount = normalizeTuitionDiscount({ dateEnabled: true, startDate, endDate })
    expect(formatDiscountDateRange(discount, 'zh-Hans')).toBe(chinese)
    expect(formatDiscountDateRange(discount, 'en')).toBe(english)
    expect(formatDiscountDateRange(discount, 'en', true)).toBe(shortEnglish)
  })
})

describe('discount tags', () => {
  it('give every tag an id of its own and let built-in ones be renamed', () => {
    const library = [
      { id: 'a', label: '春季班', labelEn: 'Spring' },
      { id: 'a', label: '秋季班' },
      { id: 'winter-camp', label: '寒假营' },
      { id: 'b', label: ' ' },
      null,
    ]
    const tags = normalizeDiscountTagLibrary(library)
    expect(tags.map(tag => tag.label)).toEqual(['春季班', '秋季班', '寒假营'])
    expect(tags[1]!.id).toMatch(/^custom-秋季班-[0-9a-z]+$/)
    expect(normalizeDiscountTagLibrary(tags)).toEqual(tags)
    expect(mergeDiscountTagLibrary(tags).map(tag => tag.label)).toEqual(['夏令营', '寒假营', '春季班', '秋季班'])
    expect(discountTagLabel('winter-camp', 'en', tags)).toBe('寒假营')
    expect(discountTagLabel('gone', 'en')).toBe('')
  })
})
