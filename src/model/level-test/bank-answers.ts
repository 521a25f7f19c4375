/** What the server answers about bands and question banks. */
import type { CefrBand } from './bands'
import type { BankCategory, CategoryTag } from './categories'
import type { CefrQuestion } from './questions'

export interface BandListAnswer {
  readonly list: readonly CefrBand[]
}

export interface SavedBandAnswer {
  readonly item?: CefrBand
}

export interface BankCategoriesAnswer {
  readonly list: readonly BankCategory[]
}

export interface BankQuestionsAnswer {
  readonly list: readonly CefrQuestion[]
  /** All that match, which may be more than the list holds. */
  readonly total: number
}

export interface BankStatusAnswer {
  readonly poolSize: number
  readonly bankRevision: number | null
}

export interface SeedCheckAnswer {
  /** Questions that would have to be approved again. */
  readonly lostApprovals: number
}

export interface AdminBankQuestionsAnswer extends BankQuestionsAnswer {
  readonly poolSize: number
  readonly categories: readonly CategoryTag[]
}

export interface BulkApprovalAnswer {
  readonly poolIds?: readonly string[]
  readonly count?: number
}
