/** The word that a question asks for, and a choice of three words around it. */
import { shuffleArrayCopy } from '@/base/lists'
import { resolveQuestionSubCategoryId, type BankCategory } from '../categories'
import { extractVocabWord, optionPictureHints, pictureHintForQuestion } from '../pictures/picture-hints'
import type { CefrQuestion } from '../questions'

type Worded = Partial<Pick<CefrQuestion, 'section' | 'vocabWord' | 'explain' | 'options' | 'answer' | 'listenText'>>

interface WordChoice {
  /** The options in lower case. */
  readonly words: readonly string[]
  readonly options: readonly string[]
  readonly answer: number
  readonly targetWord: string
}

export function isPlainEnglishWord(text: string): boolean {
  return /^[a-z][a-z'-]*$/i.test(text)
}

export function capitalizeWord(word: string): string {
  return word.charAt(0).toUpperCase() + word.slice(1).toLowerCase()
}

/** In lower case; a phrase when the question has no single word, or "". */
export function questionTargetWord(question: Worded, section = question.section): string {
  const extracted = extractVocabWord(question.vocabWord, question.explain, question.options, question.answer)
  if (isPlainEnglishWord(extracted) || (section !== 'listening' && section !== 'speaking')) return extracted
  const spoken = question.listenText?.trim().toLowerCase() ?? ''
  return isPlainEnglishWord(spoken) ? spoken : extracted
}

/** The words of the pool that share the question's section and sub-category, normally its own among them. */
export function sameCategoryWords(
  question: CefrQuestion,
  pool: readonly CefrQuestion[],
  categories: readonly BankCategory[],
): string[] {
  const subId = resolveQuestionSubCategoryId(question, categories)
  if (!subId) return []
  const related = pool.filter(
    each => each.section === question.section && resolveQuestionSubCategoryId(each, categories) === subId,
  )
  return [...new Set(related.map(each => questionTargetWord(each)))].filter(Boolean)
}

/** Undefined with fewer than three words. Without a target, one of the three becomes it. */
export function buildWordChoice(candidates: readonly string[], target: string): WordChoice | undefined {
  const wanted = target.trim().toLowerCase()
  const others = [...new Set(candidates.map(word => word.toLowerCase()))].filter(word => word && word !== wanted)
  const words = shuffleArrayCopy([wanted, ...shuffleArrayCopy(others)].filter(Boolean).slice(0, 3))
  if (words.length < 3) return undefined
  const answer = wanted ? words.indexOf(wanted) : 0
  return { words, options: words.map(capitalizeWord), answer, targetWord: words[answer]! }
}

export function buildPictureWordChoice(
  candidates: readonly string[],
  target: string,
  explain: string,
): (WordChoice & { readonly optionImages: readonly string[] }) | undefined {
  const choice = buildWordChoice(candidates, target)
  return choice && { ...choice, optionImages: optionPictureHints(choice.words, explain) }
}

/** The picture of a speaking or writing prompt; "" when the section asks in text. */
export function promptPicture(question: CefrQuestion, word: string, promptMode: string): string {
  return promptMode === 'image' ? question.imageHint || pictureHintForQuestion(word, question.explain) : ''
}
