/** Makes the four questions of every word of a word list. */
import { defaultBankCategories, findBankSubCategoryById, joinCategoryLabel, MAIN_CATEGORY_ALIASES } from '../categories'
import { primaryEmojiOf, vocabImagePathForWord } from '../pictures/picture-hints'
import { ADDED_WORDS } from '../question-texts'
import { LISTENING_STEM, READING_STEM, type CefrQuestion } from '../questions'

export interface WordList {
  readonly idPrefix: string
  /** Raise it with every change of the words: the manager then replaces the server's copy. */
  readonly revision: number
  readonly poolCap: number
  readonly declaredWords: number
  /** Sub-categories that this bank calls by a name of its own. */
  readonly subNames?: Readonly<Record<string, string>>
  /** Its sub-categories read "动物(10)". */
  readonly countsInSubNames?: boolean
  /**
   * A line is `sub-category | words | spoken question | model answer`, the last one optional.
   * A word marked "*" shows its drawn picture, every other one its emoji.
   */
  readonly lines: string
}

interface BankWord {
  /** "3-1" is the first sub-category of the third category. */
  readonly sub: string
  readonly subName?: string
  readonly word: string
  readonly picture: string
  readonly question: string
}

const CATEGORIES = defaultBankCategories()

const subNameOf = (sub: string) => findBankSubCategoryById(CATEGORIES, `sub-default-${sub}`).sub?.name ?? ''

/** The banks were written under the older names. */
function mainNameOf(main: number): string {
  const name = CATEGORIES[main - 1]?.name ?? ''
  return [...MAIN_CATEGORY_ALIASES].find(([, present]) => present === name)?.[0] ?? name
}

export function questionsOfWord(entry: BankWord, idPrefix: string, number: number): CefrQuestion[] {
  const { sub, word, picture, question, subName = subNameOf(sub) } = entry
  const main = Number.parseInt(sub)
  const mainName = mainNameOf(main)
  const item = (section: string, type: string, stem: string, media: Partial<CefrQuestion> = {}): CefrQuestion => ({
    section,
    type,
    stem,
    explain: `${mainName}·${subName}看图认读单词${word}，英文提问：${question}`,
    category: joinCategoryLabel(mainName, subName),
    categoryId: `cat-default-${main}`,
    subCategory: subName,
    subCategoryId: `sub-default-${sub}`,
    vocabWord: word,
    ...media,
    options: [],
    answer: 0,
    poolId: `${idPrefix}-${section}-${number}`,
  })
  return [
    item('listening', 'single_choice', LISTENING_STEM, { listenText: word }),
    item('speaking', 'word_read', question, { listenText: question, imageHint: picture }),
    item('reading', 'image_match', READING_STEM, { imageHint: picture }),
    item('writing', 'letter_fill', ''),
  ]
}

function wordsOfLine(line: string): BankWord[] {
  const [sub = '', words = '', question = '', answer] = line.split('|').map(cell => cell.trim())
  return words.split(' ').map(marked => {
    const word = marked.replace('*', '')
    const picture = word === marked ? primaryEmojiOf(word) : vocabImagePathForWord(word)
    return { sub, word, picture, question: answer ? question + ADDED_WORDS.answer[0] + answer : question }
  })
}

export function questionsOfWordList({ lines, idPrefix, subNames, countsInSubNames }: WordList): CefrQuestion[] {
  const words = lines.trim().split('\n').flatMap(wordsOfLine)
  const nameOf = (sub: string) =>
    countsInSubNames ? `${subNameOf(sub)}(${words.filter(each => each.sub === sub).length})` : subNames?.[sub]
  return words.flatMap((entry, index) => questionsOfWord({ ...entry, subName: nameOf(entry.sub) }, idPrefix, index + 1))
}
