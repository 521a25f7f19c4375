import type { LooseRecord } from '@/base/fields'
import { defineCollection } from '../core/documents'

interface StoredResult {
  /** Whoever owns the profile owns the result, also after the profile has moved to another account. */
  profileId: number
  finishedAt: number
  /** As the phone has built it. */
  result: LooseRecord
}

export const AssessmentResults = defineCollection<StoredResult>('assessment-results', ['profileId'])
