/** The four things that a seat tells of its student. */
import { getAppLocale, t, type MessageKey } from '@/locale/lookup'
import type { ClassStudent, StudentDisplayFlags } from '@/model/classes/class-students'
import { resolveNationalityNames } from '@/model/countries/countries'
import { pickByLocale } from '@/model/text/bilingual'

export const STUDENT_FIELDS = {
  nameEn: { label: 'learner.nameEn', flag: 'showName' },
  gender: { label: 'learner.gender', flag: 'showGender' },
  age: { label: 'instEdit.studentAge', flag: 'showAge' },
  nationality: { label: 'learner.nationality', flag: 'showNationality' },
} as const satisfies { [Field in keyof ClassStudent]?: { label: MessageKey; flag: keyof StudentDisplayFlags } }

export type StudentField = keyof typeof STUDENT_FIELDS

/** In the person's language; "" for what is not filled in. */
export function studentFieldText(field: StudentField, student: ClassStudent): string {
  const value = student[field]
  if (!value || field === 'nameEn') return value
  if (field === 'age') return t('instEdit.detailAgeYears', { n: value })
  if (field === 'gender') return t(value === 'male' ? 'instEdit.detailGenderMale' : 'instEdit.detailGenderFemale')
  const { zh, en } = resolveNationalityNames(value)
  return pickByLocale(zh, en, getAppLocale())
}
