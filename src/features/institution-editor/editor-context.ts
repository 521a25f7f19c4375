/**
 * One editor for each opened page: the core, and a store for each section.
 *
 *     const { fieldDisabled, guide, names } = useEditor()
 *     const { slogan } = names
 *
 *     <BilingualInput v-if="guide.shows('slogan')" v-model="slogan" :disabled="fieldDisabled" />
 */
import { inject, provide, type InjectionKey } from 'vue'
import { createCertificatesStore } from './certificates/certificates-store'
import { createClassesStore } from './classes/classes-store'
import { createEditorCore, type EditorEntry } from './core/editor-core'
import { createGalleryStore } from './gallery/gallery-store'
import { createHomeStore } from './home/home-store'
import { createHoursStore } from './hours/hours-store'
import { createIntroStore } from './intro/intro-store'
import { createMaterialsStore } from './materials/materials-store'
import { createNamesStore } from './names/names-store'
import { createTeachersStore } from './teachers/teachers-store'
import { createTuitionStore } from './tuition/tuition-store'

export type InstitutionEditor = ReturnType<typeof createInstitutionEditor>

export function createInstitutionEditor(entry: EditorEntry) {
  const core = createEditorCore(entry)
  const { add } = core.form
  // They are loaded in this order, so a store may read those before it.
  const names = add(createNamesStore(core))
  const home = add(createHomeStore(core))
  const hours = add(createHoursStore(core))
  const certificates = add(createCertificatesStore(core))
  const intro = add(createIntroStore(core))
  const gallery = add(createGalleryStore(core))
  add(gallery.uploads)
  const teachers = add(createTeachersStore(core))
  const materials = add(createMaterialsStore(core))
  const classes = add(createClassesStore(core, materials))
  const tuition = add(createTuitionStore(core, classes))
  return { ...core, names, home, hours, certificates, intro, gallery, teachers, materials, classes, tuition }
}

const EDITOR: InjectionKey<InstitutionEditor> = Symbol('institution editor')

export function provideEditor(editor: InstitutionEditor): void {
  provide(EDITOR, editor)
}

export function useEditor(): InstitutionEditor {
  const editor = inject(EDITOR)
  if (!editor) throw new Error('useEditor() outside of the editor of a school')
  return editor
}
