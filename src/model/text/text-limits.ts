/**
 * How long texts of teachers and teaching materials may be, in characters as a person counts them. Blanks at the
 * end stay: these run while somebody is typing.
 */
import { toNumber, toText } from '@/base/fields'
import { firstCodePoints } from '@/base/text'
import { normalizeTeacherCertificates } from '../faculty/teacher-certificates'

export function sliceCodePoints(text: unknown, max: unknown): string {
  return firstCodePoints(typeof text === 'string' ? text : toText(text), toNumber(max) ?? 0)
}

const clipTo = (max: number) => (text: unknown) => sliceCodePoints(text, max)

export const clipTeacherAchievements = clipTo(200)
export const clipTeacherAchievementsEn = clipTo(365)
export const clipMaterialSeriesText = clipTo(60)
export const clipTeachingMaterialNote = clipTo(200)
export const clipTeachingLevelName = clipTo(48)
export const clipDomesticStage = clipTo(48)

/** The specialty shares its line with the certificates. */
export function teacherSpecialtyMaxLength(certificates: unknown): number {
  return Math.max(0, 20 - 4 * normalizeTeacherCertificates(certificates).length)
}

export function clipTeacherSpecialty(text: unknown, certificates: unknown): string {
  return sliceCodePoints(text, teacherSpecialtyMaxLength(certificates))
}
