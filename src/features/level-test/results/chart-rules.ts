import { clamp } from '@/base/numbers'
import type { ShownResult, ShownSectionScores } from '@/model/level-test/results/result-record'
import type { CefrSectionKey } from '@/model/level-test/sections'

export const GRID_SCORES = [0, 25, 50, 75, 100]

export type ScoredTest = Pick<ShownResult, 'score' | 'finishedAt'>

export function axisScore(scores: ShownSectionScores | undefined, key: CefrSectionKey): number {
  return scores?.[key]?.chartScore ?? 4 * (scores?.[key]?.rawScore ?? 0)
}

/** Oldest first. The current test is among them once, whether or not the server lists it yet. */
export function growthPoints(history: readonly ScoredTest[], current?: ScoredTest) {
  const isNew = current?.finishedAt && !history.some(test => test.finishedAt === current.finishedAt)
  return [...history, ...(isNew ? [current] : [])]
    .sort((a, b) => a.finishedAt - b.finishedAt)
    .flatMap(({ score, finishedAt }) => {
      const day = new Date(finishedAt || Date.now())
      return score === undefined ? [] : [{ score, label: `${day.getMonth() + 1}/${day.getDate()}` }]
    })
}

/** How full each of five stars is. A star is worth 20 points and fills in eighths. */
export function starFills(score: number): number[] {
  const eighths = Math.round(clamp(score, 0, 100) / 2.5)
  return [0, 1, 2, 3, 4].map(star => clamp(eighths - 8 * star, 0, 8) / 8)
}
