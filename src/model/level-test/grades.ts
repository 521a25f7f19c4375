/** The scales that turn a score into what the learner sees. */
import { atLeastZero, toNumber } from '@/base/fields'
import { clamp } from '@/base/numbers'

/**
 * The ranges hold whole numbers only: 95.5 lies between two of them, so a score must be rounded
 * before the lookup.
 */
export const CEFR_LETTER_GRADES = (
  [
    ['A+', 96, 100],
    ['A', 91, 95],
    ['B+', 86, 90],
    ['B', 81, 85],
    ['C+', 76, 80],
    ['C', 71, 75],
    ['D+', 66, 70],
    ['D', 61, 65],
    ['E+', 56, 60],
    ['E', 51, 55],
    ['F', 0, 50],
  ] as const
).map(([key, min, max]) => ({ key, label: key, min, max }))

export const CEFR_SCORE_TIERS = { weak: '薄弱', pass: '达标', good: '良好' } as const
export type CefrScoreTier = keyof typeof CEFR_SCORE_TIERS

export const TIME_TIER_LABELS = { fast: '快速完成', normal: '正常用时', overtime: '超时完成' } as const
export type CefrTimeTier = keyof typeof TIME_TIER_LABELS
/**
 * Looks at own keys only, so "toString" doesn't pass as a tier.
 */
export const isTimeTier = (tier: string): tier is CefrTimeTier => Object.hasOwn(TIME_TIER_LABELS, tier)

/**
 * Highest first, because the lookup takes the first threshold reached: 949 points earn "S".
 */
const SPEAKING_BONUSES = [
  { bonus: 'SSS', points: 1000 },
  { bonus: 'SS', points: 950 },
  { bonus: 'S', points: 900 },
]

const wholeScore = (score: number) => Math.round(toNumber(score) ?? 0)

/**
 * A rounded score outside 0 to 100 fits no range and gets "F", as 101 does.
 */
export function letterGradeForScore(score: number): string {
  const whole = wholeScore(score)
  return CEFR_LETTER_GRADES.find(grade => whole >= grade.min && whole <= grade.max)?.key ?? 'F'
}

/** Only a full score can earn a bonus. */
export function gradeWithSpeakingBonus(
  score: number,
  speakingPoints: number,
): { letterGrade: string; speakingBonus: string } {
  // The score is rounded before the comparison, so 99.5 counts as full; the speaking points are
  // compared unrounded.
  const earned = wholeScore(score) >= 100 ? SPEAKING_BONUSES.find(each => speakingPoints >= each.points) : undefined
  return { letterGrade: letterGradeForScore(score), speakingBonus: earned?.bonus ?? '' }
}

/**
 * Without a grade the bonus is dropped too.
 */
export function joinGradeAndBonus(grade: string, bonus: string): string {
  return grade && bonus ? `${grade} · ${bonus}` : grade
}

/** A section's 0 to 25 points on the chart's scale of 100. */
export function sectionChartScore(rawScore: number): number {
  // Clamping comes before scaling, so 30 points give 100 and not 120.
  return Math.round(clamp(toNumber(rawScore) ?? 0, 0, 25) * 4)
}

export function tierLabelFor(tierKey: string): string {
  return Object.entries(CEFR_SCORE_TIERS).find(([key]) => key === tierKey)?.[1] ?? ''
}

/**
 * Part seconds are cut off, and minutes run on past an hour: 125.9 gives "2分05秒", 3600 gives
 * "60分00秒".
 */
export function formatElapsedMinSec(seconds: number): string {
  const whole = Math.floor(atLeastZero(seconds))
  return `${Math.floor(whole / 60)}分${String(whole % 60).padStart(2, '0')}秒`
}
