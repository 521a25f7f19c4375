import { expect, test } from 'vitest'
import { normalizeQuickReplyBundle } from '@/model/chat/cs-config'
import { inSortOrder, newCategory, withCategory, withoutCategory, withReply, withReplyText } from './reply-bundle'

const bundle = normalizeQuickReplyBundle({
  categories: [
    { id: 'fees', title: '学费', sortOrder: 1, replies: [{ id: 'a', content: '甲' }] },
    { id: 'visa', title: '签证', sortOrder: 5, replies: [{ id: 'b', content: '乙' }] },
  ],
  usage: { a: { count: 2 }, b: { count: 3 } },
})

test('a new category pairs its rows by place and skips empty pairs', () => {
  const category = newCategory(bundle, '接机', { zh: ['甲', ' ', ''], en: ['', '', ' B ', 'C'] })
  expect(category.replies).toMatchObject([
    { content: '甲', contentEn: '', sortOrder: 1 },
    { content: '', contentEn: 'B', sortOrder: 2 },
    { content: '', contentEn: 'C', sortOrder: 3 },
  ])
  expect(inSortOrder(withCategory(bundle, category).categories).map(({ title }) => title)).toEqual([
    '学费',
    '接机',
    '签证',
  ])
})

test('a deleted category takes only its own counts along', () => {
  const rest = withoutCategory(bundle, bundle.categories[0]!)
  expect(rest).toEqual({ ...bundle, categories: [bundle.categories[1]], usage: { b: bundle.usage.b } })
})

test('a text goes into one language and leaves everything else', () => {
  expect(withReply(bundle, 'en', 'Hi')).toMatchObject({ ...bundle, customReplies: [{ content: '', contentEn: 'Hi' }] })
  expect(withReplyText(bundle, 'a', 'en', 'A').categories[0]!.replies).toMatchObject([
    { content: '甲', contentEn: 'A' },
  ])
})
