import type { EditorCore } from '../core/editor-core'
import type { EditorStore } from '../core/editor-store'

export type TeachersStore = ReturnType<typeof createTeachersStore>

export function createTeachersStore(_core: EditorCore) {
  const store = { load() {}, content: () => ({}) } satisfies EditorStore
  return { ...store }
}
