import { ref } from 'vue'
import { firstText, toList } from '@/base/fields'
import { refreshMicPermissionFlag } from '@/media/upload/mic-permission'
import {
  MAX_TEACHERS,
  normalizeTeacherList,
  shouldShowTeachersSection,
  type TeacherMediaKind,
} from '@/model/faculty/teachers'
import type { InstitutionRecord } from '@/model/institution/institution'
import { canRecord } from '@/phone/capture/media-devices'
import type { EditorCore } from '../core/editor-core'
import type { EditorStore } from '../core/editor-store'
import { hasAnyClip, localDraftOf } from './clip-slots'
import { toTeacherEntry, toTeacherRecord, type TeacherEntry } from './teacher-entry'
import { createTeacherList } from './teacher-list'
import { createTeacherUploads } from './teacher-uploads'

const INTRO_TEXTS = ['specialty', 'specialtyEn', 'achievements', 'achievementsEn', 'slogan', 'sloganEn']

const hasLocalDraft = ({ audio, video }: TeacherEntry) => [audio[1], audio[2], video[1], video[2]].some(localDraftOf)

/** The teachers of the school. One without a name stays in the form, but is not saved. */
export function createTeachersStore(core: EditorCore) {
  const list = createTeacherList(core)
  const { teachersList, activeTeacherIdx, showTeachers } = list
  const { uploadPendingDrafts, ...uploads } = createTeacherUploads(core, list)
  const records = () => teachersList.value.map(toTeacherRecord)
  const nobody = (has: (entry: TeacherEntry) => unknown) => () => !teachersList.value.some(has)

  const store = {
    load(content: InstitutionRecord) {
      showTeachers.value = shouldShowTeachersSection(content.showTeachers, content.teachers)
      teachersList.value = toList(content.teachers).slice(0, MAX_TEACHERS).map(toTeacherEntry)
      activeTeacherIdx.value = 0
    },
    content: () => ({ showTeachers: showTeachers.value, teachers: normalizeTeacherList(records()) }),
    beforeSave: uploadPendingDrafts,
    localDrafts: () => (teachersList.value.some(hasLocalDraft) ? { teachers: records() } : null),
    isEmpty: {
      teacher: nobody(entry => firstText(entry, 'name', 'nameEn')),
      teacherIntro: nobody(entry => firstText(entry, ...INTRO_TEXTS)),
      teacherMedia: nobody(({ audio, video }) => hasAnyClip(audio) || hasAnyClip(video)),
    },
    onShow() {
      if (canRecord()) void refreshMicPermissionFlag()
    },
  } satisfies EditorStore

  return {
    ...store,
    ...list,
    ...uploads,
    showTeachers: core.editable('edit-anchor-teachers', showTeachers),
    /** The same for all teachers. */
    teacherMediaEditTab: ref<TeacherMediaKind>('audio'),
  }
}
