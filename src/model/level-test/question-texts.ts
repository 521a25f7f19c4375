/** What is shown and spoken of a question, without the markers that imported banks carry. */
import type { MessagePair } from '@/locale/family'
import type { CefrQuestion } from './questions'

type Spoken = Partial<Pick<CefrQuestion, 'section' | 'stem' | 'listenText' | 'listenPassage' | 'vocabWord'>>

/** What papers and the app's own banks add to an English question. Stored are the Chinese words. */
export const ADDED_WORDS = {
  complete: ['补全单词：', 'Complete the word: '],
  spell: ['拼写单词：', 'Spell the word: '],
  answer: ['；英文回答: ', ' Answer: '],
} as const satisfies Record<string, MessagePair>

const VARIANT_MARKERS = /\s*·变体\d+\s*/g
const LEADING_TAG = /^\[[^\]]+\]\s*/

export function cleanQuestionStem(stem = ''): string {
  return stem
    .replace(VARIANT_MARKERS, '')
    .replace(/\s*\(Q\d+\)\s*/g, '')
    .replace(LEADING_TAG, '')
    .replace(/^listen:\s*/i, '')
    .trim()
}

export function cleanListeningStem(question: Spoken): string {
  return (question.stem || question.listenText || '')
    .replace(VARIANT_MARKERS, '')
    .replace(/\s*\(Q\d+\)\s*/gi, '')
    .replace(LEADING_TAG, '')
    .replace(/\s+/g, ' ')
    .trim()
}

export function isGenericListenInstruction(text: string): boolean {
  return /^listen and choose the right word\.?$/i.test(text.trim())
}

/** What is spoken after the cue; "" outside the listening section. */
export function listeningTargetText(question: Spoken): string {
  if (question.section !== 'listening') return ''
  const listenText = question.listenText?.trim() ?? ''
  const stem = cleanListeningStem(question)
  const unlessGeneric = (text: string) => (isGenericListenInstruction(text) ? '' : text)
  return unlessGeneric(listenText) || question.vocabWord?.trim() || unlessGeneric(stem) || listenText || stem
}

/** What a result shows as the text that was heard. */
export function listeningPassageText(question: Spoken): string {
  return question.section === 'listening' ? question.listenPassage?.trim() || listeningTargetText(question) : ''
}
