import { statSync } from 'node:fs'
import type { Texts } from '../core/problem'

const SENTENCES: readonly Texts[] = [
  [
    '老师很有耐心，孩子第一周就敢开口说英语了。',
    'The teachers are patient. My child dared to speak English within the first week.',
  ],
  ['校园很安全，中午的饭菜孩子也喜欢。', 'The campus is safe, and my child likes the lunches.'],
  ['上课人数不多，每个孩子都有机会回答问题。', 'Classes are small, so every child gets to answer.'],
]

/** There is no recogniser here: a recording stands for one of these sentences, always for the same one. */
export function recogniseSpeech(path: string): Texts {
  return SENTENCES[statSync(path).size % SENTENCES.length]!
}
