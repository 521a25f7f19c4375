import type { ClassesStore } from '../classes/classes-store'
import type { EditorCore } from '../core/editor-core'
import type { EditorStore } from '../core/editor-store'

export type TuitionStore = ReturnType<typeof createTuitionStore>

export function createTuitionStore(_core: EditorCore, _classes: ClassesStore) {
  const store = { load() {}, content: () => ({}) } satisfies EditorStore
  return { ...store }
}
