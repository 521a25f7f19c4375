/** What the server answers about schools. The app's calls and the server's routes are both checked against these. */
import type { InstitutionRecord } from './institution'

export interface InstitutionListAnswer {
  list: InstitutionRecord[]
}

/** What the home page asks for: rows with no more than cards, search and order need. */
export interface InstitutionCardsAnswer extends Partial<InstitutionListAnswer> {
  /** The same as long as the list is. A phone that names it gets no list again. */
  revision?: string
  isUnchanged?: boolean
  /** With the schools at the top alone: the first picture of the page needs no request for its address. */
  firstCover?: { key: string; signed: string; /** The address under which the page shows it. */ shown: string }
}

export const INSTITUTION_SCOPES = ['full', 'core', 'faculty'] as const
/** How much of a school is asked for: "core" leaves out teachers and materials, "faculty" brings only them. */
export type InstitutionScope = (typeof INSTITUTION_SCOPES)[number]

export interface InstitutionAnswer {
  institution: InstitutionRecord
}
