import { ref, shallowRef } from 'vue'
import type { TeachingMaterial, TeachingMaterialTemplate } from '@/model/faculty/materials'
import type { EditorCore } from '../core/editor-core'
import type { EditorStore } from '../core/editor-store'

export type MaterialsStore = ReturnType<typeof createMaterialsStore>

export function createMaterialsStore({ editable }: EditorCore) {
  const showTeachingMaterials = ref(false)
  const teachingMaterialsList = shallowRef<TeachingMaterial[]>([])
  const teachingMaterialTemplates = shallowRef<TeachingMaterialTemplate[]>([])

  const store = { load() {}, content: () => ({}) } satisfies EditorStore
  return {
    ...store,
    showTeachingMaterials: editable('edit-anchor-teaching-materials', showTeachingMaterials),
    teachingMaterialsList,
    teachingMaterialTemplates,
  }
}
