import { expect, test } from 'vitest'
import { readInstitution } from '@/model/institution/read-institution'
import { createInstitutionEditor } from '../editor-context'

test('the open material stays open when somebody else removes one before it', () => {
  const { form, materials } = createInstitutionEditor({ id: 1, isAdminMode: true })
  const schoolWith = (...names: string[]) =>
    readInstitution({ teachingMaterials: names.map(text => ({ text, note: `${text}说明` })) })
  form.fillForm(schoolWith('甲', '乙', '丙'), { published: null, draft: null })
  materials.switchMaterialTab(1)
  form.takeNewer(schoolWith('乙', '丙'), { published: null, draft: null })
  expect(materials.activeTeachingMaterial.value?.text).toBe('乙')
})
