import { expect, test, vi } from 'vitest'
import { nextTick, reactive } from 'vue'
import { showToast } from '@/phone/layers/feedback'
import { createEditorCore } from '../core/editor-core'
import { createGuideNavigation } from './guide-navigation'
import { GUIDE_STEPS, guideTextsOf, type GuideField } from './guide-steps'

vi.mock('@/phone/layers/feedback', () => ({ showToast: vi.fn() }))

const FIELDS = Object.keys(GUIDE_STEPS) as GuideField[]

function openGuide(...emptyFields: GuideField[]) {
  const empty = reactive(new Set(emptyFields))
  const editor = createEditorCore({ id: 7, isAdminMode: false })
  const isEmpty = Object.fromEntries(FIELDS.map(field => [field, () => empty.has(field)]))
  editor.form.add({ load() {}, content: () => ({}), isEmpty, offers: { cert: () => true } })
  const exits = { saveDraft: vi.fn(async () => true), submit: vi.fn(async () => {}) }
  return { editor, empty, exits, field: editor.guide.field, ...createGuideNavigation(editor, exits) }
}

test('it leads through every offered step, saves each stage, and stops at a required gap', async () => {
  const { editor, field, next, empty, exits, openStage } = openGuide('slogan', 'galleryVideo')
  openStage('gallery')
  field.value = 'hours'
  openStage('home')
  const visited: string[] = []
  for (let step = 0; step < 23; step++) {
    visited.push(field.value)
    await next()
    if (step === 2) empty.delete('slogan')
    expect(editor.editTab.value).toBe(GUIDE_STEPS[field.value].tab)
  }
  expect(visited.slice(0, 6)).toEqual(['name', 'cover', 'slogan', 'slogan', 'address', 'galleryAlbum'])
  expect(FIELDS.filter(each => !visited.includes(each))).toEqual(['tags'])
  expect([exits.saveDraft.mock.calls.length, editor.facultyEditTab.value]).toEqual([6, 'materials'])
})

test('the extras and the submission wait for everything required', async () => {
  const { field, empty, stages, exits, submit, openStage, saveStage } = openGuide('cover', 'tuition', 'students')
  await submit()
  expect(showToast).toHaveBeenLastCalledWith('还差：封面图、学习费用', { duration: 2800 })
  field.value = 'students'
  await saveStage()
  expect([stages.value.length, field.value, exits.submit.mock.calls.length]).toEqual([3, 'students', 0])

  empty.clear()
  await submit()
  openStage('teachers')
  await nextTick()
  expect([stages.value.length, field.value, exits.submit.mock.calls.length]).toEqual([6, 'teacher', 1])

  empty.add('galleryAlbum')
  await nextTick()
  expect(field.value).toBe('students')
})

test('a stage that could not be saved is not left', async () => {
  const { field, next, exits } = openGuide()
  exits.saveDraft.mockResolvedValue(false)
  field.value = 'address'
  await next()
  expect(field.value).toBe('address')
})

test('every step has its texts', () => {
  const photoKinds = (['door', 'reception', 'classroom', 'custom'] as const).map(kind =>
    guideTextsOf('galleryAlbum', kind),
  )
  const texts = [...FIELDS.map(field => guideTextsOf(field, 'album')), ...photoKinds].flatMap(Object.values)
  expect(texts.filter(text => /instEdit\.|\{/.test(text))).toEqual([])
})
