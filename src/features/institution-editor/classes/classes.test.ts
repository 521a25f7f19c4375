import { expect, test } from 'vitest'
import { normalizeTextbook } from '@/model/classes/class-textbook'
import { withOwnPrices } from '@/model/classes/own-prices'
import { resolveClassSchedule, resolveUniversalSchedule } from '@/model/classes/schedules'
import { normalizeTeachingMaterial } from '@/model/faculty/materials'
import { mergeTeachingMaterialTemplates } from '@/model/faculty/material-templates'
import { readInstitution } from '@/model/institution/read-institution'
import { createInstitutionEditor } from '../editor-context'
import { classDraftOf, withLimit } from './class-draft'
import { buildClassTextbook, buildTextbookPresetCatalog } from './textbooks/textbook-presets'

function editorOfTwoClasses() {
  const editor = createInstitutionEditor({ id: 1, isAdminMode: false })
  const enrollmentConfig = {
    scheduleLibrary: [{ key: 'morning' }, { key: 'evening' }],
    classDefs: [{ key: 'a' }, { key: 'b' }],
    classes: { a: { linkedScheduleKey: 'morning', tuitionTable: { '1周': 'RM 100' } }, b: { showClass: false } },
  }
  const content = readInstitution({ enrollmentConfig, homeShowcaseClassKeys: ['b'] })
  editor.form.fillForm(content, { published: null, draft: null })
  return editor
}

test('nothing points to a timetable or a class that was removed', () => {
  const { classes, form } = editorOfTwoClasses()
  classes.timetables.remove('morning')
  classes.removeClass('b')
  expect(classes.isEmpty.showcase()).toBe(true)
  expect(form.content.value).toMatchObject({
    homeShowcaseClassKeys: ['a'],
    enrollmentConfig: {
      universalScheduleKey: 'evening',
      scheduleLibrary: [{ isUniversal: true }],
      classes: { a: { linkedScheduleKey: '' } },
    },
  })
})

test('a timetable that only its class has is listed and changed like any other, and stays with its class', () => {
  const editor = createInstitutionEditor({ id: 1, isAdminMode: false })
  const { classes, form } = editor
  const { timetables } = classes
  const own = (time: string) => ({ schedule: [{ time, activity: 'Art' }] })
  const enrollmentConfig = {
    classDefs: [{ key: 'a' }, { key: 'b' }, { key: 'c' }],
    classes: { a: own('09:00'), b: { ...own('10:00'), showSchedule: false } },
  }
  const content = readInstitution({ enrollmentConfig })
  form.fillForm(content, { published: null, draft: null })
  const stored = () => form.content.value.enrollmentConfig!
  expect(stored().classes).toEqual(withOwnPrices(content).classes)
  expect(timetables.library.value.map(({ schedule }) => schedule[0]!.time)).toEqual(['09:00', '10:00'])

  const [first, second] = timetables.library.value
  timetables.update(first!.key, { schedule: [{ ...first!.schedule[0]!, time: '11:00' }] })
  expect(stored()).toMatchObject({ scheduleLibrary: [], classes: { a: { schedule: [{ time: '11:00' }] } } })
  expect(resolveClassSchedule(stored(), 'c') ?? resolveUniversalSchedule(stored())).toBeNull()

  classes.updateClass('c', { linkedScheduleKey: first!.key })
  timetables.remove(second!.key)
  expect(stored().scheduleLibrary).toHaveLength(1)
  expect(['a', 'b', 'c'].map(key => resolveClassSchedule(stored(), key)?.schedule[0]!.time)).toEqual([
    '11:00',
    undefined,
    '11:00',
  ])
  timetables.setUniversal(first!.key)
  classes.updateClass('c', { linkedScheduleKey: '' })
  expect(resolveUniversalSchedule(stored())?.schedule[0]!.time).toBe('11:00')
})

test('timetables keep their places when one is added or becomes the default, and the school is opened anew', () => {
  const { classes, form } = createInstitutionEditor({ id: 1, isAdminMode: false })
  const { timetables } = classes
  const own = (time: string) => ({ schedule: [{ time, activity: 'Art' }] })
  const enrollmentConfig = { classDefs: [{ key: 'a' }, { key: 'b' }], classes: { a: own('09:00'), b: own('10:00') } }
  form.fillForm(readInstitution({ enrollmentConfig }), { published: null, draft: null })
  timetables.add()
  timetables.update(timetables.active.value!.key, own('11:00') as object)
  timetables.setUniversal(timetables.library.value[0]!.key)
  form.fillForm(form.content.value, { published: null, draft: null })
  expect(timetables.library.value.map(({ schedule }) => schedule[0]!.time)).toEqual(['09:00', '10:00', '11:00'])
})

test('a class without a price is asked about, and has no place on the home card while it is hidden', () => {
  const { classes, tuition, form } = editorOfTwoClasses()
  expect(form.isDirty.value).toBe(false)
  expect([tuition.isEmpty.tuition(), tuition.lacking()]).toEqual([false, ''])
  expect(form.content.value).toMatchObject({ homeShowcaseClassKeys: ['a'], tuitionTable: { '1周': 'RM 100' } })
  classes.updateClass('b', { showClass: true, label: '成人班' })
  expect([tuition.isEmpty.tuition(), tuition.refuseRelease()]).toEqual([true, ''])
  expect(tuition.lacking()).toBe('成人班暂无学费')
})

test('a fee that is no amount stays as it was, and is asked for before a save', () => {
  const { tuition, form } = editorOfTwoClasses()
  tuition.typeFee('bookFee', '1 200')
  tuition.typeFee('bookFee', '1 200 Books')
  expect(form.content.value.bookFee).toBe('RM 1200')
  expect(tuition.refuseSave()).toContain('1 200 Books')
  tuition.typeFee('bookFee', '')
  expect([tuition.refuseSave(), form.content.value.bookFee]).toEqual(['', ''])
})

test('one end of a range takes the other along, unless that is open', () => {
  expect(withLimit(classDraftOf(), 'minCount', 12)).toMatchObject({ minCount: 12, maxCount: 12 })
  expect(withLimit(withLimit(classDraftOf(), 'minAge', 9), 'maxAge', 5)).toMatchObject({ minAge: 5, maxAge: 5 })
  expect(withLimit(classDraftOf(), 'minAge', 9)).toMatchObject({ minAge: 9, maxAge: 0 })
})

test('each series is offered once, and takes its units from the material of its name', () => {
  const levels = [{ units: ['Hello', 'Family'] }, { units: ['Family', 'Farm'] }]
  const materials = ['Power Up', 'Our Own'].map(text => normalizeTeachingMaterial({ text, levels }))
  const fromServer = [{ id: 'new', name: 'New' }, { id: 'big_english_2nd', name: 'Big' }, { name: 'No id' }]
  const catalog = buildTextbookPresetCatalog(fromServer, mergeTeachingMaterialTemplates([], materials))
  expect(catalog.map(preset => preset.name)).toEqual(['Cambridge Power Up', 'Big', 'New', 'Our Own'])
  expect(buildClassTextbook('Power Up', materials).units.map(unit => unit.title)).toEqual(['Hello', 'Family', 'Farm'])
  expect(buildClassTextbook('New', materials)).toMatchObject({ added: true, units: [] })
})

test('a textbook keeps its units until another one is chosen, and gets those of its material while it has none', () => {
  const { classes, materials } = createInstitutionEditor({ id: 1, isAdminMode: false })
  const { textbookNamed } = classes.textbooks
  materials.teachingMaterialsList.value = [
    normalizeTeachingMaterial({ text: 'Our Own', levels: [{ units: ['Hello'] }, { units: ['Farm'] }] }),
  ]
  const ofOneLevel = normalizeTextbook({ name: 'Our Own', added: true, units: ['Hello'] })
  const withoutName = normalizeTextbook({ catalog: 'Hello' })
  for (const before of [ofOneLevel, withoutName]) expect(textbookNamed(before.name, before)).toBe(before)
  expect(textbookNamed('Power Up', ofOneLevel).units).toEqual([])
  const hidden = normalizeTextbook({ name: 'Our Own', added: true, showTextbook: false })
  const units = [{ title: 'Hello' }, { title: 'Farm' }]
  expect(textbookNamed('Our Own', hidden)).toMatchObject({ showTextbook: false, units })
})
