/** The panel has one of each sheet, which its cards open. */
import { inject, type InjectionKey } from 'vue'
import type { SeenText } from '@/model/reviews/calls'
import type { AuditFollowup, AuditReviewItem } from './audit-reviews'

export interface TextToEdit {
  title: string
  label: string
  text: string
  /** Shown above a translation. */
  original?: string
  /** Shown below an original: it may have to be corrected too. */
  translation?: string
  maxLength: number
  confirmText: string
  /** The toasts for an empty text, and for a saved one. */
  missing: string
  done: string
  /** What is busy meanwhile. */
  mark: string
  save: (text: string, seen: SeenText) => Promise<unknown>
}

interface ReviewSheets {
  /** Approves a waiting review, or changes the weight of an approved one. */
  weigh(review: AuditReviewItem): void
  /** The follow-up when one is given, else the review. */
  reject(review: AuditReviewItem, followup?: AuditFollowup): void
  edit(review: AuditReviewItem): void
  editText(request: TextToEdit): void
}

export const REVIEW_SHEETS: InjectionKey<ReviewSheets> = Symbol('review sheets')

export const useReviewSheets = (): ReviewSheets => inject(REVIEW_SHEETS)!
