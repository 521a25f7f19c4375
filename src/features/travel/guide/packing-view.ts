/** The preset and a family's state, merged into what the checklist draws. */
import type { PackingCategory, PackingItem } from '@/model/travel/packing-preset'
import type { TravelPackingState } from '@/model/travel/packing-state'

export interface PackingViewItem {
  id: string
  name: string
  /** Optional items can be hidden, custom ones deleted. */
  level: PackingItem['level'] | 'custom'
  checked: boolean
  /**
   * Tied to the preset id i_mdac, so the link disappears if the preset renames that item.
   */
  mdacFillLink: boolean
}

export interface PackingViewCategory {
  /** "" for own items whose category has left the preset. */
  id: string
  /**
   * Empty together with the id, so the view has to supply a heading of its own.
   */
  name: string
  items: PackingViewItem[]
}

export interface PackingProgress {
  checked: number
  total: number
  /**
   * A whole number from 0 to 100, and 0 for an empty list.
   */
  percent: number
}

/**
 * Changes neither argument. What is hidden goes into recycleBin instead of its category, and so
 * drops out of the progress too.
 */
export function buildPackingView(preset: readonly PackingCategory[], state: TravelPackingState) {
  // The level is checked as well, so an essential item stays visible even if its id is among the
  // hidden ones.
  const isHidden = ({ id, level }: PackingItem) => level === 'optional' && state.hiddenOptional.includes(id)
  const toViewItem = ({ id, name, level }: Pick<PackingViewItem, 'id' | 'name' | 'level'>): PackingViewItem => ({
    id,
    name,
    level,
    checked: state.checked[id] === true,
    mdacFillLink: id === 'i_mdac',
  })
  const ownItemsOf = (categoryId: string) =>
    state.customItems
      .filter(item => item.categoryId === categoryId)
      .map(item => ({ ...item, level: 'custom' as const }))

  // Own items follow the preset's items in each category, and a category with no items is kept.
  const categories = preset.map(({ id, name, items }): PackingViewCategory => ({
    id,
    name,
    items: [...items.filter(item => !isHidden(item)), ...ownItemsOf(id)].map(toViewItem),
  }))
  const isShown = (categoryId: string) => preset.some(({ id }) => id === categoryId)
  const homeless = state.customItems.filter(({ categoryId }) => !isShown(categoryId))
  // With an empty preset every own item would look homeless, so the extra category waits until
  // there is a preset to compare with.
  if (preset.length > 0 && homeless.length > 0) {
    const items = homeless.map(item => toViewItem({ ...item, level: 'custom' }))
    categories.push({ id: '', name: '', items })
  }
  return { categories, recycleBin: preset.flatMap(({ items }) => items.filter(isHidden)).map(toViewItem) }
}

export function summarizePackingProgress(categories: readonly PackingViewCategory[]): PackingProgress {
  const items = categories.flatMap(category => category.items)
  const checked = items.filter(item => item.checked).length
  // The length in front yields 0 for an empty list, where the division would give NaN. One ticked
  // item of three gives 33.
  return { checked, total: items.length, percent: items.length && Math.round((checked / items.length) * 100) }
}

/**
 * Counts hidden optional items too, since it knows nothing of the family's state.
 */
export function countPresetItems(categories: readonly PackingCategory[]): number {
  return categories.flatMap(({ items }) => items).length
}
