import type { LooseRecord } from '@/base/fields'
import { defineCollection } from '../core/documents'

interface StoredResult {
  /** It follows the profile, also to another account. */
  profileId: number
  finishedAt: number
  /** As the phone has built it. */
  result: LooseRecord
}

export const AssessmentResults = defineCollection<StoredResult>('assessment-results', ['profileId'])
