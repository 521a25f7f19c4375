/** The words in which the school editor and the template manager differ. */
export interface LevelWords {
  addLevel: string
  removeLevel: string
  sort: string
  /** The first row of the age pickers. */
  noAge: string
  cefr: string
  cambridge: string
  domesticPlaceholder: string
  parse: string
}
