/** Changes to the packing preset. Ids never change, since families' ticks hang on them. */
import { genId, type PackingCategory, type PackingItem } from '@/model/travel/packing-preset'

type Categories = readonly PackingCategory[]

/** What the name dialog is about. Without an id of its own the entry is a new one. */
export type NameTarget = { kind: 'category'; id?: string } | { kind: 'item'; categoryId: string; id?: string }

export function renumberPackingSortOrders(categories: Categories): PackingCategory[] {
  return categories.map((category, sortOrder) => ({
    ...category,
    sortOrder,
    items: category.items.map((item, sortOrder) => ({ ...item, sortOrder })),
  }))
}

export function changeItems(
  categories: Categories,
  categoryId: string,
  change: (items: PackingItem[]) => PackingItem[],
) {
  return categories.map(each => (each.id === categoryId ? { ...each, items: change(each.items) } : each))
}

export function flipLevel(items: readonly PackingItem[], id: string): PackingItem[] {
  return items.map(item =>
    item.id === id ? { ...item, level: item.level === 'essential' ? 'optional' : 'essential' } : item,
  )
}

export function applyName(categories: Categories, target: NameTarget, name: string): PackingCategory[] {
  const rename = <Entry extends { id: string }>(entry: Entry) => (entry.id === target.id ? { ...entry, name } : entry)
  if (target.kind === 'category') {
    if (target.id) return categories.map(rename)
    return [...categories, { id: genId('cat'), name, sortOrder: categories.length, items: [] }]
  }
  return changeItems(categories, target.categoryId, items =>
    target.id ? items.map(rename) : [...items, { id: genId('item'), name, level: 'optional', sortOrder: items.length }],
  )
}

export const categoryKey = ({ id }: PackingCategory) => `cat:${id}`
export const itemKey = ({ id }: PackingItem) => `item:${id}`

export const KEEP_ONE_CATEGORY = '至少保留 1 个分类'

/** What deleting the ticked entries would leave, with the question to ask first; or why it can't be done. */
export function planDeletion(
  categories: Categories,
  ticked: ReadonlySet<string>,
): { refusal: string } | { question: string; skipsCategories: boolean; remaining: PackingCategory[] } {
  const tickedCategories = categories.filter(category => ticked.has(categoryKey(category)))
  const emptyOnes = tickedCategories.filter(({ items }) => items.length === 0)
  const items = categories
    .filter(category => !tickedCategories.includes(category))
    .flatMap(category => category.items.filter(item => ticked.has(itemKey(item))))
  const skipsCategories = emptyOnes.length < tickedCategories.length

  if (emptyOnes.length + items.length === 0) {
    return { refusal: skipsCategories ? '分类下有物品，请先删除全部物品' : '请先勾选分类或物品' }
  }
  if (emptyOnes.length === categories.length) return { refusal: KEEP_ONE_CATEGORY }

  const names = emptyOnes
    .slice(-2)
    .reverse()
    .map(({ name }) => name)
  const more = emptyOnes.length > 2 ? ` 等 ${emptyOnes.length} 个分类` : ''
  const parts = [names.length > 0 && `分类：${names.join('、')}${more}`, items.length > 0 && `物品 ${items.length} 项`]
  return {
    question: `确定删除 ${parts.filter(Boolean).join('；')}？`,
    skipsCategories,
    remaining: categories
      .filter(category => !emptyOnes.includes(category))
      .map(category => ({ ...category, items: category.items.filter(item => !items.includes(item)) })),
  }
}
