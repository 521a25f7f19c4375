/** The stars that a person gives: one overall rating, and one for each of four aspects. All are whole, from 1 to 5. */
import { toNumber, toRecord } from '@/base/fields'
import { clamp } from '@/base/numbers'

export const REVIEW_DIMENSIONS = [
  { key: 'teachers', labelKey: 'reviewWrite.dimTeachers' },
  { key: 'materials', labelKey: 'reviewWrite.dimMaterials' },
  { key: 'students', labelKey: 'reviewWrite.dimStudents' },
  { key: 'environment', labelKey: 'reviewWrite.dimEnvironment' },
] as const

export type DimensionRatings = Record<(typeof REVIEW_DIMENSIONS)[number]['key'], number>

/** 5 for what is no number. */
export function clampPickerRating(value: unknown): number {
  return clamp(Math.round(toNumber(value) ?? 5), 1, 5)
}

/** An aspect without a valid rating takes the overall one. */
export function normalizeDimensionRatings(given: unknown, overall = 5): DimensionRatings {
  const fallback = clampPickerRating(Math.round(overall) || 5)
  const entries = REVIEW_DIMENSIONS.map(({ key }) => {
    const stars = Math.round(toNumber(toRecord(given)[key]) ?? 0)
    return [key, stars >= 1 && stars <= 5 ? stars : fallback]
  })
  return Object.fromEntries(entries) as DimensionRatings
}

export function overallRatingFromDimensions(ratings: DimensionRatings): number {
  const total = REVIEW_DIMENSIONS.reduce((sum, { key }) => sum + ratings[key], 0)
  return clampPickerRating(total / REVIEW_DIMENSIONS.length)
}

export const STUDENT_WEIGHT = 2

/** How much the stars of a review count while no moderator has said otherwise. */
export const usualWeight = (isStudentReview: boolean) => (isStudentReview ? STUDENT_WEIGHT : 0.5)

/** Only the overall rating of somebody with a verified phone number counts toward a school's score. */
export function canRateOverall(user: { phone?: string | null; needsPhoneReverify?: boolean } | null): boolean {
  return Boolean(user?.phone?.trim()) && !user?.needsPhoneReverify
}
