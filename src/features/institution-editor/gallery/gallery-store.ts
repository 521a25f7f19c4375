import type { EditorCore } from '../core/editor-core'
import type { EditorStore } from '../core/editor-store'

export type GalleryStore = ReturnType<typeof createGalleryStore>

export function createGalleryStore(_core: EditorCore) {
  const store = { load() {}, content: () => ({}) } satisfies EditorStore
  return { ...store }
}
