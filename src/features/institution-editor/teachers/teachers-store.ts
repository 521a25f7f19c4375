import { ref, shallowRef } from 'vue'
import { placesOf } from '@/base/changes'
import { firstText } from '@/base/fields'
import { localText, t } from '@/locale/lookup'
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

const toRecordText = (entry: TeacherEntry) => JSON.stringify(toTeacherRecord(entry))
const BLANK = toRecordText(toTeacherEntry({}))
const hasName = (entry: TeacherEntry) => firstText(entry, 'name', 'nameEn') !== ''
const lacksOnlyName = (entry: TeacherEntry) => !hasName(entry) && toRecordText(entry) !== BLANK

/** The teachers of the school. Only those with a name are saved; what is entered of others stays on this phone. */
export function createTeachersStore(core: EditorCore) {
  const list = createTeacherList(core)
  const { teachersList, activeTeacher, activeTeacherIdx, showTeachers } = list
  /** The teacher whose missing name has kept the school from being saved. */
  const refusedTeacher = shallowRef<TeacherEntry>()
  const { uploadPendingDrafts, ...uploads } = createTeacherUploads(core, list)
  const records = () => teachersList.value.map(toTeacherRecord)
  const nobody = (has: (entry: TeacherEntry) => unknown) => () => !teachersList.value.some(has)

  const store = {
    load(content: InstitutionRecord) {
      showTeachers.value = shouldShowTeachersSection(content.showTeachers, content.teachers)
      const loaded = (content.teachers ?? []).slice(0, MAX_TEACHERS).map(toTeacherEntry)
      // Who is still there keeps the key, so that an open card stays open and a voice goes on being recorded.
      const before = [teachersList.value, activeTeacher.value?.key] as const
      const places = placesOf(loaded.map(toTeacherRecord), records())
      teachersList.value = loaded.map((entry, index) => ({
        ...entry,
        key: before[0][places.get(index) ?? -1]?.key ?? entry.key,
      }))
      activeTeacherIdx.value = Math.max(
        0,
        teachersList.value.findIndex(({ key }) => key === before[1]),
      )
    },
    content: () => ({ showTeachers: showTeachers.value, teachers: normalizeTeacherList(records()) }),
    beforeSave: uploadPendingDrafts,
    leftBehind() {
      const entry = teachersList.value.find(hasLocalDraft)
      if (!entry) return ''
      return t('instEdit.teacherClipFailed', {
        name: localText([firstText(entry, 'name', 'nameEn'), firstText(entry, 'nameEn', 'name')]),
      })
    },
    localDrafts: () =>
      teachersList.value.some(entry => hasLocalDraft(entry) || lacksOnlyName(entry)) ? { teachers: records() } : null,
    refuseSave() {
      const index = teachersList.value.findIndex(lacksOnlyName)
      if (index < 0) return ''
      activeTeacherIdx.value = index
      // A copy, so that the second refusal in a row leads there too.
      refusedTeacher.value = { ...teachersList.value[index]! }
      core.openTabsOf('edit-anchor-teachers')
      if (core.guide.isOn.value) core.guide.field.value = 'teacher'
      return t('instEdit.enterTheName')
    },
    isEmpty: {
      teacher: nobody(hasName),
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
    refusedTeacher,
    showTeachers: core.editable('edit-anchor-teachers', showTeachers),
    /** The same for all teachers. */
    teacherMediaEditTab: ref<TeacherMediaKind>('audio'),
  }
}
