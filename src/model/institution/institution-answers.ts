/** What the server answers about schools. The app's calls and the server's routes are both checked against these. */
import type { InstitutionRecord } from './institution'

export interface InstitutionListAnswer {
  list: InstitutionRecord[]
}

export interface InstitutionAnswer {
  institution: InstitutionRecord
}
