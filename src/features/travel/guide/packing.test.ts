/*
 * Checks the packing list from raw input to the journey's stages. Raw presets and states pass
 * through sortCategoriesList and toPackingState first, so the tests cover the view together with
 * the normalising it relies on.
 */
import { expect, test } from 'vitest'
import { sortCategoriesList } from '@/model/travel/packing-preset'
import { addCustomPackingItem, deleteCustomPackingItem, toPackingState } from '@/model/travel/packing-state'
import { journeyStages } from './journey-stages'
import { buildPackingView, summarizePackingProgress } from './packing-view'

const own = (id: string, categoryId: string) => ({ id, name: id, categoryId })
const ids = (entries: readonly { id: string }[]) => entries.map(({ id }) => id)

test('the view keeps the order, hides only optional items, and counts what it shows', () => {
  // "Essential" with a capital is no known level, so the hat ends up optional, while the passport
  // stays essential. The category without a sortOrder comes before the one with 2.
  const preset = sortCategoriesList([
    { id: 'last', sortOrder: 2 },
    {
      id: 'first',
      items: [
        { id: 'hat', level: 'Essential' },
        { id: 'pen', sortOrder: 3 },
        { id: 'passport', level: 'essential' },
      ],
    },
  ])
  // Both hat and passport are listed as hidden, but only the hat may go. The item "lost" belongs
  // to a category that the preset lacks.
  const state = toPackingState({
    checked: { hat: true, passport: true, kite: true },
    hiddenOptional: ['hat', 'passport'],
    customItems: [own('kite', 'first'), own('lost', 'removed')],
  })
  const { categories, recycleBin } = buildPackingView(preset, state)

  expect(categories.map(({ items }) => ids(items))).toEqual([['passport', 'pen', 'kite'], [], ['lost']])
  expect(ids(recycleBin)).toEqual(['hat'])
  // Shown are passport, pen, kite and lost; passport and kite are ticked. The hat's tick doesn't
  // count while it is hidden.
  expect(summarizePackingProgress(categories)).toEqual({ checked: 2, total: 4, percent: 50 })
  expect(summarizePackingProgress(categories.slice(1)).percent).toBe(0)
  // Deleting an own item takes its tick along, and leaves the others alone.
  expect(deleteCustomPackingItem(state, 'kite').checked).toEqual({ hat: true, passport: true })
})

test('an own item needs a name and a free place', () => {
  // The entries share one id, so the limit counts entries, not distinct ids.
  const withItems = (length: number) =>
    toPackingState({ customItems: Array.from({ length }, () => own('x', 'removed')) })
  // The twentieth item still fits; the next line shows the twenty-first refused.
  expect(addCustomPackingItem(withItems(19), 'a', '泳镜').ok).toBe(true)
  expect(addCustomPackingItem(withItems(20), 'a', '泳镜')).toEqual({ ok: false, message: '最多添加 20 个自定义物品' })
  expect(addCustomPackingItem(withItems(0), 'a', '  ')).toEqual({ ok: false, message: '请输入物品名称' })
})

// Each row holds the percent packed, the visits made and the stages that get a state. In the
// third, study is done although the airport was not visited, so both airport and after are active.
test.each([
  [0, {}, []],
  [40, { airport: true }, ['before active', 'airport done', 'study active']],
  [100, { study: true }, ['before done', 'airport active', 'study done', 'after active']],
  [0, { abroad: true }, ['after done', 'departure active']],
])('stages at %i percent with the visits %o', (percent, visited, expected) => {
  const visits = { airport: false, study: false, abroad: false, departure: false, ...visited }
  const stages = journeyStages({ checked: percent, total: 100, percent }, visits)
  // Stages without a state are filtered out, so a state too many fails the test as surely as a
  // missing one.
  expect(stages.filter(({ state }) => state).map(({ key, state }) => `${key} ${state}`)).toEqual(expected)
})
