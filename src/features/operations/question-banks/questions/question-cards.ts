/** A question as its card shows it, and as it is copied for correction. */
import type { BankCategory } from '@/model/level-test/categories'
import {
  completeExamQuestion,
  questionNeedsExamCompletion,
  questionUsesRandomOptions,
} from '@/model/level-test/paper/completion'
import { questionTargetWord } from '@/model/level-test/paper/word-choice'
import { applyCaseMode } from '@/model/level-test/paper/writing-gaps'
import {
  GENERIC_PICTURE,
  isVocabImageUrl,
  pictureHintForWord,
  vocabImagePathForWord,
} from '@/model/level-test/pictures/picture-hints'
import { isGenericListenInstruction } from '@/model/level-test/question-texts'
import { filledTexts, READING_STEM, type CefrQuestion } from '@/model/level-test/questions'
import { normalizeCaseMode, type CefrSectionParams } from '@/model/level-test/section-params'
import { CEFR_SECTION_KEYS, cefrSectionLabel } from '@/model/level-test/sections'

export interface QuestionCardRecord extends CefrQuestion {
  /** The test completes this question, and the card shows one possible outcome. */
  readonly isPreview: boolean
  /** The stem before a preview has replaced it. */
  readonly storedStem: string
}

export interface PreviewSettings {
  readonly ageKey: string
  readonly categories: readonly BankCategory[]
  readonly params: CefrSectionParams
}

export const OPTION_LETTERS: readonly string[] = ['A', 'B', 'C']

/** The word's first picture; "" for one that the dictionary does not know. */
export function dictionaryPictureOf(word: string, explain = ''): string {
  const picture = pictureHintForWord(word, explain)
  return picture === GENERIC_PICTURE ? '' : picture
}

/**
 * An image for the word wins, then a stored image, then the dictionary's picture, and last
 * whatever else is stored. A stored emoji therefore gives way to the dictionary, but a stored
 * image doesn't.
 */
function patchVocabImageLocal(question: CefrQuestion): CefrQuestion {
  const word = questionTargetWord(question)
  const stored = question.imageHint ?? ''
  const imageHint =
    vocabImagePathForWord(word) ||
    (isVocabImageUrl(stored) ? stored : dictionaryPictureOf(word, question.explain) || stored)
  return { ...question, imageHint, vocabWord: word || question.vocabWord }
}

/** The wrong answers of a preview come from the other questions handed in. */
export function toCardRecords(
  questions: readonly CefrQuestion[],
  { ageKey, categories, params }: PreviewSettings,
): QuestionCardRecord[] {
  // Pictures are settled before the preview is made, so a completed question starts from the
  // patched word and picture. A stored `fillDisplay` is withheld from the completion.
  return questions.map(patchVocabImageLocal).map(question => {
    const isPreview = questionNeedsExamCompletion(question, ageKey)
    const shown = isPreview
      ? completeExamQuestion({ ...question, fillDisplay: undefined }, questions, categories, params)
      : question
    // `storedStem` is read from the question and not from `shown`, whose stem the completion may
    // have replaced. The editor needs it for reading tasks.
    return { ...shown, isPreview, storedStem: question.stem }
  })
}

export function displayAdminWord(question: CefrQuestion): string {
  return questionTargetWord(question) || question.vocabWord.trim()
}

/**
 * Takes the first of stem and spoken text that has a question mark and is more than the word
 * itself. Failing that, it reads the explanation: "英文提问：Who is this?" gives "Who is this?". The
 * result is empty when neither has a prompt.
 */
export function questionEnglishPrompt(question: CefrQuestion): string {
  const word = displayAdminWord(question).toLowerCase()
  const asked = filledTexts([question.stem, question.listenText ?? '']).find(
    text => /[?？]/.test(text) && text.toLowerCase() !== word,
  )
  return asked ?? /英文提问[：:](.+)$/.exec(question.explain)?.[1]?.trim() ?? ''
}

export function displayStem(question: CefrQuestion): string {
  const { section, stem } = question
  const word = displayAdminWord(question)
  const prompt = questionEnglishPrompt(question)
  const isBareWord = word !== '' && questionUsesRandomOptions(question)
  const plainStem = stem || '—'
  switch (section) {
    case 'listening':
      if (isBareWord) return word
      // A generic instruction says nothing about the question, so the card shows what is read out
      // instead.
      return isGenericListenInstruction(stem) ? question.listenText || word || '听力题' : plainStem
    case 'speaking':
      return prompt || word || plainStem
    case 'reading':
      if (isBareWord) return `${word} · ${prompt || (stem !== READING_STEM && stem) || '看图选词'}`
      // The stem counts only when there is no word. Pictures are stripped from it, but a stem of
      // nothing else is shown as it is: "🍎" becomes empty and then falls back to "🍎".
      return word || stem.replace(/[\u{1F300}-\u{1FAFF}\u2600-\u27BF]/gu, '').trim() || plainStem
    case 'writing':
      return word ? `${word} · ${prompt || '字母补全'}` : plainStem
    default:
      return isBareWord ? word : plainStem
  }
}

/**
 * The word gets its own line only when `displayStem` shows the prompt. Without a prompt the word
 * is already the main line and would stand there twice.
 */
export function displayStemSub(question: CefrQuestion): string {
  const word = displayAdminWord(question)
  return question.section === 'speaking' && word && questionEnglishPrompt(question) ? `单词：${word}` : ''
}

export function displayWritingPrompt(question: CefrQuestion): string {
  // Takes everything after the first colon of either width, across line breaks too: "补全：c_t" gives
  // "c_t".
  return question.fillDisplay || /[：:](.*)/s.exec(question.stem)?.[1]?.trim() || '—'
}

/**
 * With options, the right one is the answer. Otherwise it is the missing letter, or the whole word
 * where it is typed in by hand, written in the question's case mode.
 */
export function displayWritingAnswer(question: CefrQuestion): string {
  const missing = question.gapLetter || (question.manualInput ? displayAdminWord(question) : '')
  return (
    filledTexts(question.options)[question.answer] ??
    (applyCaseMode(missing, normalizeCaseMode(question.caseMode)) || '—')
  )
}

/**
 * Writing is handled first, whether or not it has options. Lines that don't apply come back false
 * or empty, and `formatQuestionForCopy` filters them out.
 */
function contentLinesOf(question: CefrQuestion): (string | false | undefined)[] {
  if (question.section === 'writing')
    return [`题目：${displayWritingPrompt(question)}`, `答案：${displayWritingAnswer(question)}`]
  if (questionUsesRandomOptions(question)) {
    const word = displayAdminWord(question)
    return [question.section === 'speaking' && `提问：${displayStem(question)}`, word && `单词：${word}`]
  }
  // A fourth option has no letter and is numbered instead, as "4.".
  const options = filledTexts(question.options).map((text, index) => `${OPTION_LETTERS[index] ?? index + 1}.${text}`)
  const letter = OPTION_LETTERS[question.answer]
  return [`题干：${displayStem(question)}`, options.join(' '), letter && `答案：${letter}`]
}

function formatQuestionForCopy(question: CefrQuestion, number: number): string {
  return [
    `${number}. [${cefrSectionLabel(question.section) || '—'}] #${question.seq ?? '—'} · ${question.poolId}`,
    question.category && `分类：${question.category}`,
    ...contentLinesOf(question),
    question.explain && `考点：${question.explain.trim()}`,
  ]
    .filter(Boolean)
    .join('\n')
}

export function formatQuestionsForCopy(questions: readonly CefrQuestion[]): string {
  // Appending the question's own section puts an unknown one behind all the known ones. Without
  // that `indexOf` would give -1 and sort it to the front.
  const placeOf = ({ section }: CefrQuestion) => [...CEFR_SECTION_KEYS, section].indexOf(section)
  // Sorts a copy, since `sort` works in place and the list is the caller's. A missing `seq` counts
  // as 0, ties go by pool id, and the numbering follows the sorted order.
  return [...questions]
    .sort((a, b) => placeOf(a) - placeOf(b) || (a.seq ?? 0) - (b.seq ?? 0) || a.poolId.localeCompare(b.poolId))
    .map((question, index) => formatQuestionForCopy(question, index + 1))
    .join('\n\n')
}
