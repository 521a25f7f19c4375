/** The banks that come with the app. Those of the three youngest bands hold questions; the others are the server's. */
import { CEFR_BAND_TABLE, type CefrBand } from '../bands'
import type { CefrQuestion } from '../questions'
import { bySection } from '../sections'
import { BANK_WORD_LISTS } from './word-lists'
import { questionsOfWordList } from './word-questions'

export interface CefrWritingReference {
  readonly stem: string
  readonly reference: string
  readonly explain: string
}

/**
 * The optional fields are filled in just for banks made from a word list. An empty bank lacks
 * them, so a reader has to cope with undefined there.
 */
export interface CefrBank {
  readonly ageKey: string
  readonly ageLabel: string
  readonly cefr: string
  readonly cefrNote: string
  readonly timeLimitMin: number
  readonly poolCap: number
  readonly bankFormat?: 'unified_vocab'
  readonly vocabCount?: number
  readonly sections: Readonly<Record<string, number>>
  readonly poolSize: number
  readonly bankRevision?: number
  /**
   * Taken from the list's declaredWords as typed, whereas vocabCount is worked out from the
   * questions made. Changing the words updates the second alone.
   */
  readonly sectionDeclared?: { readonly vocab: number }
  readonly questions: readonly CefrQuestion[]
  readonly writingReferences: readonly CefrWritingReference[]
}

/**
 * A band without a word list still gets a bank, with its labels, time limit and section sizes but
 * a poolSize of 0, so a caller has to look at the questions and not just at whether a bank exists.
 */
function bankOf(band: CefrBand): CefrBank {
  const { ageKey, cefrNote, timeLimitMin, poolCap = 0 } = band
  const head = { ageKey, ageLabel: band.rangeLabel, cefr: band.cefrDisplay, cefrNote, timeLimitMin, poolCap }
  const list = BANK_WORD_LISTS[ageKey]
  if (!list) {
    return {
      ...head,
      sections: { listening: 10, vocabulary: 10, reading: 10 },
      poolSize: 0,
      questions: [],
      writingReferences: [],
    }
  }
  const questions = questionsOfWordList(list)
  // The list's poolCap has to follow the spread to replace the band's: for "5-below" 200 takes the
  // place of 150. The division by 4 relies on four questions for each word, so 396 questions make
  // a vocabCount of 99. With another number per word it would be wrong.
  return {
    ...head,
    poolCap: list.poolCap,
    bankFormat: 'unified_vocab',
    vocabCount: questions.length / 4,
    sections: bySection(() => 10),
    poolSize: questions.length,
    bankRevision: list.revision,
    sectionDeclared: { vocab: list.declaredWords },
    questions,
    writingReferences: [],
  }
}

/**
 * Filled by the lookup below and not emptied here, so later calls get the same object. A caller
 * that changed a bank would change it for everyone.
 */
const madeBanks = new Map<string, CefrBank>()

/** A test needs one or two of them, so each is made when it is first asked for. */
export const BUILT_IN_BANK_BY_KEY: Pick<ReadonlyMap<string, CefrBank>, 'get'> = {
  get(bankKey) {
    const band = CEFR_BAND_TABLE.find(each => each.bankKey === bankKey)
    // An unknown key stores nothing and comes back as undefined. Known bands are stored even when
    // their bank is empty.
    if (band && !madeBanks.has(bankKey)) madeBanks.set(bankKey, bankOf(band))
    return madeBanks.get(bankKey)
  },
}
