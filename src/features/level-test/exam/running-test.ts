/**
 * Keeps the tests that were not handed in: phones close a hidden browser and reload it when it returns, and a child's
 * thumb goes back by mistake.
 */
import { isRecord, toList } from '@/base/fields'
import type { CefrPaper } from '@/model/level-test/paper/assembly'
import { ownerStore } from '@/session/owner/owner-store'
import type { SheetProgress } from './answer-sheet'

/** So that one child's test doesn't push out that of another. */
const MAX_KEPT = 3

export interface RunningTest {
  /** Which level, and for whom. */
  readonly exam: string
  readonly elapsedSec: number
  readonly paper: CefrPaper
  readonly progress: SheetProgress
}

const kept = ownerStore('cefr_running_tests_v2_', stored => toList(stored).filter(isRecord) as unknown as RunningTest[])
const othersThan = (exam: string, owner: string) => kept.read(owner).filter(each => each.exam !== exam)

export const runningTests = {
  find: (exam: string, owner: string) => kept.read(owner).find(each => each.exam === exam),
  keep: (test: RunningTest, owner: string) =>
    kept.write([test, ...othersThan(test.exam, owner)].slice(0, MAX_KEPT), owner),
  drop: (exam: string, owner: string) => kept.write(othersThan(exam, owner), owner),
}
