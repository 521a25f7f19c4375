/** The picture of an English word: a drawn one ("/static/…"), a web address or an emoji. */
import { filledTexts, type CefrQuestion } from '../questions'
import { CATEGORY_HINT_EMOJIS, VOCAB_STATIC_PICTURES, WORD_INTRODUCERS } from './picture-tables'
import { WORD_EMOJIS } from './word-emojis'

/** Stands in when a word has no picture. */
export const GENERIC_PICTURE = '🖼️'

const WORD_IN_EXPLANATION = new RegExp(`(?:${WORD_INTRODUCERS.join('|')})([A-Za-z]+)`)
const ENDINGS = ['', 's', 'es', 'ing', 'ed']

export function wordLookupVariants(word: string): string[] {
  const plain = word.trim().toLowerCase()
  const forms = [plain, plain.replace(/\s+/g, '_'), plain.replace(/\s+/g, ''), plain.replaceAll('-', '_')]
  return [...new Set(forms)].filter(Boolean)
}

export function vocabImagePathForWord(word: string): string {
  return (
    wordLookupVariants(word)
      .map(form => VOCAB_STATIC_PICTURES.get(form))
      .find(Boolean) ?? ''
  )
}

/** The word's own emoji, else that of its stem: "apples" finds the apple. */
export function primaryEmojiOf(word: string): string {
  const stemsOf = (form: string) =>
    ENDINGS.filter(ending => form.endsWith(ending)).map(ending => form.slice(0, form.length - ending.length))
  return (
    wordLookupVariants(word)
      .flatMap(stemsOf)
      .map(stem => WORD_EMOJIS.get(stem)?.[0])
      .find(Boolean) ?? ''
  )
}

/** The best one first; never empty. */
export function pictureHintCandidates(word: string, explain = ''): [string, ...string[]] {
  const alternates = wordLookupVariants(word).flatMap(form => WORD_EMOJIS.get(form)?.slice(1) ?? [])
  const ofCategory = /[a-z]/i.test(word) ? [] : CATEGORY_HINT_EMOJIS.filter(([name]) => explain.includes(name))
  const all = [
    vocabImagePathForWord(word),
    primaryEmojiOf(word),
    ...alternates,
    ...ofCategory.map(([, emoji]) => emoji),
  ]
  const [first = GENERIC_PICTURE, ...rest] = new Set(all.filter(Boolean))
  return [first, ...rest]
}

export function pictureHintForWord(word: string, explain = ''): string {
  return word.trim() ? pictureHintCandidates(word, explain)[0] : GENERIC_PICTURE
}

/** The word behind a question, in lower case, or "". */
export function extractVocabWord(word = '', explain = '', options: readonly string[] = [], answer = 0): string {
  const found =
    word.trim() ||
    options[answer]?.trim() ||
    WORD_IN_EXPLANATION.exec(explain)?.[1] ||
    explain.match(/[A-Za-z]{2,}/g)?.at(-1)
  return found?.toLowerCase() ?? ''
}

export function pictureHintForQuestion(word = '', explain = '', options: readonly string[] = [], answer = 0): string {
  return pictureHintCandidates(extractVocabWord(word, explain, options, answer), explain)[0]
}

/** One for each word. A picture repeats only when a word has no other. */
export function optionPictureHints(words: readonly string[], explain = ''): string[] {
  const pictures: string[] = []
  for (const word of words) {
    const candidates = pictureHintCandidates(word, explain)
    pictures.push(candidates.find(each => !pictures.includes(each)) ?? candidates[0])
  }
  return pictures
}

/** For stepping through a word's pictures: from position `tick` on, the first that is not shown now. */
export function nextPictureHintCandidate(
  word = '',
  explain = '',
  options: readonly string[] = [],
  answer = 0,
  { current = '', tick = 0 } = {},
): string {
  const candidates = pictureHintCandidates(extractVocabWord(word, explain, options, answer), explain)
  const start = Math.max(0, tick) % candidates.length
  return [...candidates.slice(start), ...candidates.slice(0, start)].find(each => each !== current) ?? candidates[0]
}

export function optionUsesImages(question: CefrQuestion): boolean {
  const mode = question.examDisplay?.optionMode
  if (mode === 'text' || mode === 'image') return mode === 'image'
  return question.options.length > 0 && filledTexts(question.optionImages).length >= question.options.length
}

export function questionUsesImageStem(question: CefrQuestion): boolean {
  const mode = question.examDisplay?.stemMode
  if (mode === 'text') return false
  return !!question.imageHint?.trim() || (mode !== 'image' && question.type === 'image_match')
}

/** False for an emoji. */
export function isVocabImageUrl(hint: string): boolean {
  return /^https?:\/\//i.test(hint.trim()) || hint.trim().startsWith('/static/')
}
