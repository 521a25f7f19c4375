import { beforeEach, expect, test, vi } from 'vitest'
import type { TeacherProfile } from '@/model/faculty/teachers'
import { showToast } from '@/phone/layers/feedback'
import { createEditorCore } from '../core/editor-core'
import { selectedSlotState, withTake, withVideoCleared, withVoiceCleared } from './clip-slots'
import { toTeacherEntry, withCertificateToggled, withNameTyped } from './teacher-entry'
import { createTeachersStore } from './teachers-store'

const upload = vi.hoisted(() => vi.fn<(path: string) => Promise<{ url: string }>>())

vi.mock('@/media/upload/institution-uploads', async original => ({
  ...(await original<object>()),
  uploadMerchantInstitutionAudio: upload,
  uploadFacultyVideo: upload,
}))
vi.mock('@/media/cache/prefetch', () => ({ invalidateStaleMediaForRecord: () => [] }))
vi.mock('@/phone/layers/feedback', () => ({
  showToast: vi.fn(),
  whileLoading: (_text: string, work: () => unknown) => work(),
}))

const urlOf = (path: string) => path.replace('_doc', 'https://cdn.example.com')

beforeEach(() => {
  vi.clearAllMocks()
  upload.mockImplementation(async path => ({ url: urlOf(path) }))
})

function open(teachers: object[]) {
  const store = createTeachersStore(createEditorCore({ id: 1, isAdminMode: false }))
  store.load({ teachers: teachers as TeacherProfile[] })
  return store
}

test('the first teacher shows the section, the last one hides it, and the open card stays on its teacher', () => {
  const store = open([])
  for (let count = 0; count < 9; count++) store.addTeacher()
  const keys = store.teachersList.value.map(({ key }) => key)
  expect([keys.length, store.content()]).toEqual([8, { showTeachers: true, teachers: [] }])

  store.removeTeacher(keys[0]!)
  expect(store.activeTeacher.value?.key).toBe(keys[7])
  store.removeTeacher(keys[7]!)
  expect(store.activeTeacher.value?.key).toBe(keys[6])
  keys.forEach(store.removeTeacher)
  expect([store.showTeachers.value, store.activeTeacherIdx.value]).toEqual([false, 0])
})

test('the open card stays on its teacher when others have changed the list', () => {
  const store = open([{ name: 'Amy' }, { name: 'Ben', slogan: '先敢开口', nationality: 'MYS' }])
  store.activeTeacherIdx.value = 1
  const open1 = store.activeTeacher.value!.key
  const newer = [{ name: 'Cho' }, { name: 'Ben Ong', slogan: '先敢开口', nationality: 'MYS' }, { name: 'Amy' }]
  store.load({ teachers: newer as TeacherProfile[] })
  expect([store.activeTeacher.value?.key, store.activeTeacher.value?.name]).toEqual([open1, 'Ben Ong'])
  expect(new Set(store.teachersList.value.map(({ key }) => key)).size).toBe(3)
})

test('a teacher who lacks only a name keeps a save from dropping them, and stays on this phone until then', () => {
  const store = open([{ name: 'Amy' }, {}, { slogan: '先敢开口' }])
  expect([store.refuseSave(), store.activeTeacherIdx.value]).toEqual(['请先填写老师的姓名', 2])
  expect(store.content().teachers).toHaveLength(1)

  const reopened = open(store.localDrafts()!.teachers)
  const { key } = reopened.teachersList.value[2]!
  reopened.editTeacher(key, { nameEn: 'Ben' })
  expect([reopened.refuseSave(), reopened.localDrafts()]).toEqual(['', null])
  expect(reopened.content().teachers).toMatchObject([{ name: 'Amy' }, { name: 'Ben', slogan: '先敢开口' }])
})

test.each<[string, { zh?: string[]; en?: string[] }, string, string]>([
  ['Amy Tann', { zh: ['A', 'Amy Tan'] }, 'Amy Tan', 'Amy Tan'],
  ['Amy', { zh: ['', 'ai', '艾米'] }, '艾米', 'Amy'],
  ['艾米', { en: ['', 'Amy'] }, '艾米', 'Amy'],
  ['Amy', { zh: ['艾米'], en: ['Amy T', 'Amy Tan'] }, '艾米', 'Amy Tan'],
])('%s, the only name, is typed anew: %j', (only, typed, name, nameEn) => {
  const store = open([{ name: only, nameEn: only }])
  for (const language of ['zh', 'en'] as const) {
    for (const text of typed[language] ?? []) {
      const entry = store.activeTeacher.value!
      const names = withNameTyped(entry, { zh: entry.name, en: entry.nameEn, [language]: text }, language)
      store.editTeacher(entry.key, { name: names.zh, nameEn: names.en })
    }
  }
  expect(store.content().teachers).toMatchObject([{ name, nameEn }])
})

test('a certificate cuts the Chinese specialty only', () => {
  const entry = toTeacherEntry({ specialty: '😀'.repeat(20), specialtyEn: 'x'.repeat(20) })
  expect(withCertificateToggled(entry, 'TEFL')).toEqual({ certificates: ['TEFL'], specialty: '😀'.repeat(16) })
})

test('takes push each other on, and clearing a voice always clears something', () => {
  const { audio } = toTeacherEntry({ introAudio: urlOf('_doc/old') })
  const slots = ['_doc/a', '_doc/b', '_doc/c'].reduce((before, path) => withTake(before, path, 3), audio)
  expect([slots[1].draft, slots[2].draft]).toEqual(['_doc/c', '_doc/b'])

  const once = withVoiceCleared(slots)
  expect([once[1].draft, once[1].uploaded]).toEqual(['', audio[1].uploaded])
  expect([withVoiceCleared(once), withVideoCleared(slots)].map(selectedSlotState)).toEqual(['empty', 'empty'])
})

test('a save uploads voices before videos; what fails stays a draft on this phone and out of the record', async () => {
  const store = open([
    { nameEn: 'Amy', avatar: '_doc/face', introVideoDraft: '_doc/v', introAudioDraftBackup: '_doc/a2' },
    { name: '本', introAudioDraft: '_doc/b1', introAudioDraftSec: 4 },
  ])
  upload.mockImplementation(async path => {
    if (path === '_doc/b1') throw new Error('网络错误')
    return { url: urlOf(path) }
  })
  await store.beforeSave()

  expect(upload.mock.calls.map(([path]) => path)).toEqual(['_doc/a2', '_doc/b1', '_doc/v'])
  expect(showToast).toHaveBeenCalledExactlyOnceWith('网络错误', { duration: 3500 })
  expect(JSON.stringify(store.content())).not.toContain('_doc')
  expect(store.content().teachers).toMatchObject([
    { name: 'Amy', introAudioBackup: urlOf('_doc/a2'), introVideo: urlOf('_doc/v') },
    { nameEn: '本', introAudio: '' },
  ])

  const reopened = open(store.localDrafts()!.teachers)
  expect(reopened.content().teachers).toEqual(store.content().teachers)
  expect(reopened.teachersList.value[1]!.audio[1]).toMatchObject({ draft: '_doc/b1', draftSec: 4 })
})

test('a take that ends during an upload is not lost to it', async () => {
  const store = open([{ name: 'Amy', introAudioDraft: '_doc/first' }])
  const { key } = store.activeTeacher.value!
  const uploading = store.finishTeacherVoiceUpload(key)
  store.changeSlots(key, 'audio', slots => withTake(slots, '_doc/second', 60))
  await uploading
  expect(store.activeTeacher.value!.audio[1]).toMatchObject({ uploaded: urlOf('_doc/first'), draft: '_doc/second' })
})
