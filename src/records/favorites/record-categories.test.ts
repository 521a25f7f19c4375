/*
 * Checks how a record's type, module and sub decide its labels, its filter and its partners in a
 * comparison, and how its subtitle is told in each language.
 */
import { afterEach, expect, test } from 'vitest'
import { applyLocale } from '@/locale/lookup'
import {
  contentRecordTypeLabel,
  filterRecordsByCategory,
  isCompareCompatible,
  recordCategoryLabel,
  recordDisplaySubtitle,
} from './record-categories'

// The locale is shared by all tests: left at English, it would break the next row, which first
// expects the Chinese subtitle.
afterEach(() => applyLocale('zh-Hans'))

/**
 * The type outweighs the module: this one counts as "english", not "stay".
 */
const school = { type: 'institution', module: 'stay' }
const intlSchool = { type: 'hub', sub: 'intl-school' }
const swim = { type: 'hub', sub_category: 'swim' }
const unknown = { type: 'hub' }

test('a record is labelled and filtered by its section and kind', () => {
  expect([school, swim].map(recordCategoryLabel)).toEqual(['英语 · 语言机构', '运动 · 体适能'])
  expect([school, intlSchool, unknown].map(contentRecordTypeLabel)).toEqual(['语言机构', '国际学校', '内容'])
  expect(filterRecordsByCategory([school, intlSchool, swim, unknown], 'english')).toEqual([school, intlSchool])
})

// An empty list takes even an unknown kind. After that the first entry decides, and two unknown
// kinds don't match, since their key is "".
test.each([
  [[], unknown, true],
  [[swim, school], swim, true],
  [[school], intlSchool, false],
  [[unknown], unknown, false],
])('%j can be compared with %j: %s', (list, record, result) => {
  expect(isCompareCompatible(list, record)).toBe(result)
})

test.each([
  [{ type: 'hub', subtitle: '夜景全开', region: '吉隆坡满家乐' }, 'Mont Kiara, Kuala Lumpur'],
  [{ type: 'hub', subtitle: '夜景全开' }, '夜景全开'],
  [{ type: 'institution', subtitle: '先敢开口', homeSloganEn: 'First the courage' }, 'First the courage'],
  [{ type: 'institution', subtitle: '先敢开口' }, '先敢开口'],
])('%j is told in English as far as its words are known: %s', (record, english) => {
  expect(recordDisplaySubtitle(record)).toBe(record.subtitle)
  applyLocale('en')
  expect(recordDisplaySubtitle(record)).toBe(english)
})
