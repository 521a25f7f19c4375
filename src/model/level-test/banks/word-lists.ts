import type { WordList } from './word-questions'

export const BANK_WORD_LISTS: Readonly<Record<string, WordList>> = {
  '5-below': {
    idPrefix: 'prea1',
    revision: 1,
    poolCap: 200,
    declaredWords: 3,
    lines: '3-1 | cat dog fish | What animal is this?',
  },
}
