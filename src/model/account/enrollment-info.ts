/** What institutions need to know of a family to arrange classes and lunch. The fields stand flat in the user's record. */
import { scalarTextOrEmpty, toRecord } from '@/base/fields'

export const GUARDIAN_RELATIONS = ['父亲', '母亲', '祖父/外祖父', '祖母/外祖母', '其他监护人'] as const

const TEXT_FIELDS = [
  'childNameZh',
  'childNameEn',
  'childBirthDate',
  'childGender',
  'childNationality',
  'city',
  'guardianName',
  'guardianRelation',
  'classStartTime',
  'classEndTime',
  'childEnglishLevel',
] as const

type EnrollmentTexts = Record<(typeof TEXT_FIELDS)[number], string>

export interface EnrollmentInfo extends EnrollmentTexts {
  childProfileVisible: boolean
  childDisplayNameMode: 'zh' | 'en'
  /** Null until the family has said yes or no. */
  lunchOrdered: boolean | null
}

type SentTexts = Record<Exclude<keyof EnrollmentTexts, 'childGender' | 'guardianRelation'>, string> & {
  childGender: 'male' | 'female'
  guardianRelation: (typeof GUARDIAN_RELATIONS)[number]
}

/** What stays as it is, is left out. A text that is empty now is null. */
export type EnrollmentInfoChange = { [Name in keyof SentTexts]?: SentTexts[Name] | null } & Partial<
  Omit<EnrollmentInfo, keyof SentTexts>
>

export function normalizeEnrollmentInfo(user: unknown): EnrollmentInfo {
  const record = toRecord(user)
  return {
    ...(Object.fromEntries(TEXT_FIELDS.map(field => [field, scalarTextOrEmpty(record[field])])) as EnrollmentTexts),
    childProfileVisible: record.childProfileVisible !== false,
    childDisplayNameMode: record.childDisplayNameMode === 'en' ? 'en' : 'zh',
    lunchOrdered: (record.lunchOrdered ?? null) === null ? null : Boolean(record.lunchOrdered),
  }
}

/** Only what was changed, since another phone may have saved the rest anew. */
export function enrollmentInfoPayload(info: EnrollmentInfo, stored: EnrollmentInfo): EnrollmentInfoChange {
  const fields = (Object.keys(info) as (keyof EnrollmentInfo)[]).filter(field => info[field] !== stored[field])
  const sentAs = (value: unknown) => (typeof value === 'string' ? value.trim() || null : value)
  return Object.fromEntries(fields.map(field => [field, sentAs(info[field])]))
}

export function childDisplayName({ childNameZh, childNameEn, childDisplayNameMode }: EnrollmentInfo): string {
  const [zh, en] = [childNameZh.trim(), childNameEn.trim()]
  return childDisplayNameMode === 'en' ? en || zh : zh || en
}
