import { expect, test } from 'vitest'
import { INSTITUTION_FIELD_DIFF_TABLE } from '@/model/institution/audit/institution-changes'
import { createInstitutionEditor } from './editor-context'

/** What reviewers need no row for, and why. */
const NOT_COMPARED = {
  'the same for every school': ['category', 'classSize', 'classType', 'reviews'],
  'in the row of another field': ['classMaxCount', 'businessHoursSchedule', 'galleryRestoreBackups'],
  'a copy of another field': ['tuitionPerWeek', 'tuitionWeekPrices'],
  'how a picture is framed': ['homeCoverFocus', 'galleryImageFocus'],
  'only choices; what is chosen has its row': [
    ...['certTagLibrary', 'galleryTagLibrary', 'tuitionDiscountTagLibrary', 'tuitionDiscountOfferTagLibrary'],
  ],
  'the order of the tabs over the pictures': ['galleryTagOrder'],
  'for the editor alone': ['galleryIntroVideoRestoreBackup'],
}

test('every field that the editor saves is compared for the reviewers, or named here with the reason why not', () => {
  const { form } = createInstitutionEditor({ id: 1, isAdminMode: false })
  form.fillForm({}, { published: null, draft: null })
  const compared = INSTITUTION_FIELD_DIFF_TABLE.map(({ key }) => key as string)
  const known = [...compared, ...Object.values(NOT_COMPARED).flat()]
  expect(Object.keys(form.content.value).filter(name => !known.includes(name))).toEqual([])
  expect(new Set(known).size).toBe(known.length)
})
