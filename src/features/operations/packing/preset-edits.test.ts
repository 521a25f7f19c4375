import { expect, test } from 'vitest'
import { sortCategoriesList } from '@/model/travel/packing-preset'
import { applyName, planDeletion } from './preset-edits'

const empty = ['a', 'b', 'c'].map(id => ({ id, name: id.toUpperCase() }))
const preset = sortCategoriesList([...empty, { id: 'd', items: [{ id: 'hat', note: 'kept' }, { id: 'pen' }] }])

test.each([
  [preset, [], '请先勾选分类或物品'],
  [preset, ['cat:d', 'item:hat'], '分类下有物品，请先删除全部物品'],
  [sortCategoriesList(empty), ['cat:a', 'cat:b', 'cat:c'], '至少保留 1 个分类'],
])('a deletion that cannot be is refused (%#)', (categories, ticked, refusal) => {
  expect(planDeletion(categories, new Set(ticked))).toEqual({ refusal })
})

test('categories and the items behind them go together', () => {
  expect(planDeletion(preset, new Set(['cat:a', 'cat:b', 'cat:c', 'item:hat']))).toMatchObject({
    question: '确定删除 分类：C、B 等 3 个分类；物品 1 项？',
    remaining: [{ id: 'd', items: [{ id: 'pen' }] }],
  })
})

test('a renamed item keeps its id and the fields that only the server knows', () => {
  const renamed = applyName(preset, { kind: 'item', categoryId: 'd', id: 'hat' }, '帽子')
  expect(renamed[3]!.items[0]).toEqual({ id: 'hat', name: '帽子', level: 'optional', sortOrder: 0, note: 'kept' })
})
