/** What one family has made of the packing list. It names the preset's entries by id, so it outlives their renaming. */
import { toList, toNumber, toRecord, toText } from '@/base/fields'
import { genId, type TravelPackingPreset } from './packing-preset'

interface CustomPackingItem {
  id: string
  name: string
  categoryId: string
  /** Always false: the tick of an own item stands in the state's `checked` like any other. */
  checked: false
}

export interface TravelPackingState {
  presetRev: number
  checked: Record<string, true>
  hiddenOptional: string[]
  customItems: CustomPackingItem[]
}

export interface TravelPackingAnswer {
  preset?: TravelPackingPreset
  state?: TravelPackingState
}

export const MAX_CUSTOM_ITEMS = 20

/** Without a value it gives the empty state. */
export function toPackingState(value?: unknown): TravelPackingState {
  const { presetRev, checked, hiddenOptional, customItems } = toRecord(value)
  const ticks = Object.entries(toRecord(checked)).filter(([, isChecked]) => isChecked)
  return {
    presetRev: toNumber(presetRev) ?? 0,
    checked: Object.fromEntries(ticks.map(([id]) => [id, true])),
    hiddenOptional: toList(hiddenOptional).map(toText),
    customItems: toList(customItems)
      .map(toRecord)
      .map(item => ({
        id: toText(item.id),
        name: toText(item.name),
        categoryId: toText(item.categoryId),
        checked: false,
      })),
  }
}

export function setPackingItemChecked(state: TravelPackingState, id: string, isChecked: boolean): TravelPackingState {
  const checked = { ...state.checked }
  if (isChecked) checked[id] = true
  else delete checked[id]
  return { ...state, checked }
}

export function hideOptionalPackingItem(state: TravelPackingState, id: string): TravelPackingState {
  return state.hiddenOptional.includes(id) ? state : { ...state, hiddenOptional: [...state.hiddenOptional, id] }
}

export function restoreHiddenPackingItem(state: TravelPackingState, id: string): TravelPackingState {
  return { ...state, hiddenOptional: state.hiddenOptional.filter(hidden => hidden !== id) }
}

/** Own items of a category that has left the preset count too. */
export function canAddCustomPackingItem(state: TravelPackingState): boolean {
  return state.customItems.length < MAX_CUSTOM_ITEMS
}

export function addCustomPackingItem(
  state: TravelPackingState,
  categoryId: string,
  name: string,
): { ok: true; state: TravelPackingState } | { ok: false; message: string } {
  if (!canAddCustomPackingItem(state)) return { ok: false, message: `最多添加 ${MAX_CUSTOM_ITEMS} 个自定义物品` }
  if (!name.trim()) return { ok: false, message: '请输入物品名称' }
  const item: CustomPackingItem = { id: genId('custom'), name: name.trim(), categoryId, checked: false }
  return { ok: true, state: { ...state, customItems: [...state.customItems, item] } }
}

export function deleteCustomPackingItem(state: TravelPackingState, id: string): TravelPackingState {
  return { ...setPackingItemChecked(state, id, false), customItems: state.customItems.filter(item => item.id !== id) }
}
