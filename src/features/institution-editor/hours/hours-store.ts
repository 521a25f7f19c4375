import type { EditorCore } from '../core/editor-core'
import type { EditorStore } from '../core/editor-store'

export type HoursStore = ReturnType<typeof createHoursStore>

export function createHoursStore(_core: EditorCore) {
  const store = { load() {}, content: () => ({}) } satisfies EditorStore
  return { ...store }
}
