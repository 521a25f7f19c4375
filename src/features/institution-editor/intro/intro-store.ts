import type { EditorCore } from '../core/editor-core'
import type { EditorStore } from '../core/editor-store'

export type IntroStore = ReturnType<typeof createIntroStore>

export function createIntroStore(_core: EditorCore) {
  const store = { load() {}, content: () => ({}) } satisfies EditorStore
  return { ...store }
}
