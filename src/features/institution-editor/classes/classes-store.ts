import type { MaterialsStore } from '../materials/materials-store'
import type { EditorCore } from '../core/editor-core'
import type { EditorStore } from '../core/editor-store'

export type ClassesStore = ReturnType<typeof createClassesStore>

export function createClassesStore(_core: EditorCore, _materials: MaterialsStore) {
  const store = { load() {}, content: () => ({}) } satisfies EditorStore
  return { ...store }
}
