import type { LooseRecord } from '@/base/fields'
import { defineCollection } from '../core/documents'

export interface StoredResult {
  /** The account that holds the profile. */
  uid: number
  profileId: number
  finishedAt: number
  /** As the phone has built it. */
  result: LooseRecord
}

/** Whoever deletes a learner profile deletes its results too. */
export const AssessmentResults = defineCollection<StoredResult>('assessment-results', ['uid', 'profileId'])
