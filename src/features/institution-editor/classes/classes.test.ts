import { expect, test } from 'vitest'
import { normalizeTeachingMaterial } from '@/model/faculty/materials'
import { mergeTeachingMaterialTemplates } from '@/model/faculty/material-templates'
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
  editor.form.fillForm({ enrollmentConfig, homeShowcaseClassKeys: ['b'] } as object, { published: null, draft: null })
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

test('the guide asks for a price only of classes that are shown', () => {
  const { classes, tuition } = editorOfTwoClasses()
  expect(tuition.isEmpty.tuition()).toBe(false)
  classes.updateClass('b', { showClass: true })
  expect(tuition.isEmpty.tuition()).toBe(true)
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
