/** A writing question: the word with letters missing, answered by letters, by a word or by typing. */
import { shuffleArrayCopy } from '@/base/lists'
import type { BankCategory } from '../categories'
import { ADDED_WORDS } from '../question-texts'
import type { CefrQuestion, WritingCaseMode, WritingFillMode } from '../questions'
import type { CefrSectionParams } from '../section-params'
import { buildWordChoice, capitalizeWord, promptPicture, questionTargetWord, sameCategoryWords } from './word-choice'

/** Wrong letters to offer when the word's own are too few, the first ones first. */
export const FILLER_LETTERS: readonly string[] = [...'aeiourtnsl']

export function applyCaseMode(text: string, caseMode: WritingCaseMode): string {
  // Each part between spaces is cased by itself, so the letter pair "a t" becomes "A T" and not "A
  // t".
  return caseMode === 'capitalize' ? text.split(' ').map(capitalizeWord).join(' ') : text.toLowerCase()
}

/**
 * Keeps spaces, hyphens and apostrophes from becoming gaps; accented letters count as letters.
 */
const isLetter = (text: string) => /\p{L}/u.test(text)

function gapCount(mode: WritingFillMode, length: number): number {
  // Leaves one letter standing, so 5 letters give 4 gaps and 2 give 1, but a word of three loses
  // them all.
  if (mode === 'multi') return length === 3 ? 3 : length - 1
  return mode === 'double' ? 2 : 1
}

function wrongLetters(letters: readonly string[], correct: string): string[] {
  const own = [...new Set(letters)].filter(letter => letter !== correct && isLetter(letter))
  // No more than are missing: any other vowel would make a word of "d_d" too.
  const fillers = FILLER_LETTERS.filter(letter => letter !== correct && !own.includes(letter))
  // For "dad" without its "a", own holds just "d", so one filler joins it: "e", as "a" is the
  // right answer. "cat" without its "a" has "c" and "t" and takes none.
  return [...own, ...fillers.slice(0, Math.max(0, 2 - own.length))]
}

function wrongPairs(letters: readonly string[], correct: string): string[] {
  const pool = [...new Set([...letters, ...FILLER_LETTERS])].filter(isLetter)
  // Order counts, so "a t" and "t a" are two pairs. The ten fillers alone make 90, which leaves
  // enough for two wrong ones whatever the word.
  return pool
    .flatMap(first => pool.filter(second => second !== first).map(second => `${first} ${second}`))
    .filter(pair => pair !== correct)
}

/** For one gap or two; more have no letter options. */
function letterOptions(letters: readonly string[], gaps: readonly number[], caseMode: WritingCaseMode) {
  if (gaps.length > 2) return undefined
  const missing = gaps.map(gap => letters[gap]!)
  const correct = missing.join(' ')
  const isSingle = gaps.length === 1
  const wrong = isSingle ? wrongLetters(letters, correct) : wrongPairs(letters, correct)
  // The inner shuffle picks which two wrong answers appear, the outer one where the right one
  // stands.
  const options = shuffleArrayCopy([correct, ...shuffleArrayCopy(wrong).slice(0, 2)])
  // The answer is looked up among the uncased options; in capitalize mode "a" has become "A" in
  // the finished list and would not be found.
  return {
    options: options.map(option => applyCaseMode(option, caseMode)),
    answer: options.indexOf(correct),
    gapIndex: gaps[0],
    gapLetter: isSingle ? correct : '',
    gapLetters: isSingle ? [] : missing,
  }
}

/** Draws new gaps each time. */
export function buildWritingGapQuestion(
  question: CefrQuestion,
  pool: readonly CefrQuestion[],
  categories: readonly BankCategory[],
  params: CefrSectionParams,
): CefrQuestion {
  // Passing 'writing' keeps questionTargetWord from falling back to listenText, whatever the
  // question's own section.
  const word = questionTargetWord(question, 'writing')
  const letters = [...word]
  const places = [...letters.keys()].filter(place => isLetter(letters[place]!))
  if (places.length < 2) return question

  const { promptMode, manualInput, caseMode, fillModes } = params.writing
  const fillMode = shuffleArrayCopy(fillModes)[0] ?? 'single'
  // Sorted by number, as the default sort compares text and would put 10 before 2. letterOptions
  // needs this order for a missing pair to read from left to right.
  const gapIndices = shuffleArrayCopy(places)
    .slice(0, gapCount(fillMode, places.length))
    .sort((a, b) => a - b)
  // Spaces keep neighbouring blanks countable: "cat" with gaps 0 and 1 shows "_ _ t", with gap 1
  // alone "c_t".
  const fillDisplay = [...(caseMode === 'capitalize' ? capitalizeWord(word) : word)]
    .map((letter, index) => (gapIndices.includes(index) ? '_' : letter))
    .join(gapIndices.length > 1 ? ' ' : '')
  const gapped: CefrQuestion = {
    ...question,
    type: manualInput ? 'word_fill' : 'letter_fill',
    stem: ADDED_WORDS[manualInput ? 'spell' : 'complete'][0] + fillDisplay,
    fillDisplay,
    fillMode,
    gapIndices,
    vocabWord: word,
    correctWord: word,
    manualInput,
    caseMode,
  }
  const imageHint = promptPicture(question, word, promptMode)
  if (manualInput) return { ...gapped, options: [], answer: 0, imageHint }

  const choice = fillMode === 'multi' && buildWordChoice(sameCategoryWords(question, pool, categories), word)
  if (choice) {
    return {
      ...gapped,
      options: choice.words.map(each => applyCaseMode(each, caseMode)),
      answer: choice.answer,
      imageHint,
    }
  }
  // A two-letter word in multi mode has one gap and can get letters here; a longer one has at
  // least three gaps and gets undefined.
  const byLetters = letterOptions(letters, gapIndices, caseMode)
  return byLetters ? { ...gapped, ...byLetters, imageHint } : gapped
}
