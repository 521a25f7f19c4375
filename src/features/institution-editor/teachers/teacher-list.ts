/** The teachers in their order, and whose card is open. Nothing changes while the form is locked. */
import { computed, ref, shallowRef } from 'vue'
import { MAX_TEACHERS, type TeacherMediaKind } from '@/model/faculty/teachers'
import type { EditorCore } from '../core/editor-core'
import type { ClipSlots } from './clip-slots'
import { toTeacherEntry, type TeacherEntry } from './teacher-entry'

export type TeacherList = ReturnType<typeof createTeacherList>

export function createTeacherList({ fieldDisabled, edit }: EditorCore) {
  const teachersList = shallowRef<readonly TeacherEntry[]>([])
  const activeTeacherIdx = ref(0)
  const showTeachers = ref(false)
  const canAddTeacher = computed(() => !fieldDisabled.value && teachersList.value.length < MAX_TEACHERS)

  const findTeacher = (key: number) => teachersList.value.find(entry => entry.key === key)

  function changeTeacher(key: number, changes: Partial<TeacherEntry>): void {
    if (fieldDisabled.value) return
    teachersList.value = teachersList.value.map(entry => (entry.key === key ? { ...entry, ...changes } : entry))
  }

  return {
    teachersList,
    activeTeacherIdx,
    activeTeacher: computed(() => teachersList.value[activeTeacherIdx.value]),
    showTeachers,
    canAddTeacher,
    findTeacher,
    changeTeacher,

    /** A change that the editor comes back to at its next opening. */
    editTeacher(key: number, changes: Partial<TeacherEntry>): void {
      edit('edit-anchor-teachers', () => changeTeacher(key, changes))
    },

    changeSlots(key: number, kind: TeacherMediaKind, change: (slots: ClipSlots) => ClipSlots): void {
      const entry = findTeacher(key)
      if (entry) changeTeacher(key, { [kind]: change(entry[kind]) })
    },

    addTeacher(): void {
      if (!canAddTeacher.value) return
      activeTeacherIdx.value = teachersList.value.length
      if (activeTeacherIdx.value === 0) showTeachers.value = true
      teachersList.value = [...teachersList.value, toTeacherEntry({})]
    },

    removeTeacher(key: number): void {
      const index = teachersList.value.findIndex(entry => entry.key === key)
      if (fieldDisabled.value || index < 0) return
      teachersList.value = teachersList.value.filter(entry => entry.key !== key)
      const left = teachersList.value.length
      if (left === 0) showTeachers.value = false
      if (index < activeTeacherIdx.value || (left > 0 && activeTeacherIdx.value === left)) activeTeacherIdx.value--
    },
  }
}
