import type { EditorCore } from '../core/editor-core'
import type { EditorStore } from '../core/editor-store'

export type HomeStore = ReturnType<typeof createHomeStore>

export function createHomeStore(_core: EditorCore) {
  const store = { load() {}, content: () => ({}) } satisfies EditorStore
  return { ...store }
}
