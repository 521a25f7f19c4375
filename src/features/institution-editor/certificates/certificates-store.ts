import type { EditorCore } from '../core/editor-core'
import type { EditorStore } from '../core/editor-store'

export type CertificatesStore = ReturnType<typeof createCertificatesStore>

export function createCertificatesStore(_core: EditorCore) {
  const store = { load() {}, content: () => ({}) } satisfies EditorStore
  return { ...store }
}
