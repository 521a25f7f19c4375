/** Keeps the running test while its page is open, since phones close a hidden browser and reload it when it returns. */
import { isRecord } from '@/base/fields'
import type { CefrPaper } from '@/model/level-test/paper/assembly'
import { ownerStore } from '@/session/owner/owner-store'
import type { SheetProgress } from './answer-sheet'

interface RunningTest {
  readonly url: string
  readonly startedAt: number
  readonly paper: CefrPaper
  readonly progress: SheetProgress
}

export const runningTest = ownerStore('cefr_running_test_v1_', stored =>
  isRecord(stored) ? (stored as unknown as RunningTest) : undefined,
)
