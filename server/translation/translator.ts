/** Stands in for a translation service: it knows a few sentences and nothing else. */
import type { Texts } from '../core/problem'
import { SAMPLE_TEXTS } from './review-samples'

const SAMPLES: readonly Texts[] = [
  ['您好，请问有什么可以帮到您？', 'Hello! How can we help you?'],
  ['欢迎咨询', 'Welcome! Ask us anything'],
  ['请稍等', 'One moment, please'],
  ['谢谢', 'Thank you'],
  ['在线客服', 'Online support'],
  ['可以接机吗？', 'Is there an airport pick-up?'],
  ['可以，请提前三天告诉我们航班号。', 'Yes. Please tell us your flight number three days ahead.'],
  ...Object.values(SAMPLE_TEXTS),
]

/** Fills the empty one of two texts from the other. It stays empty when there is no translation. */
export function inBothLanguages(zh: string, en: string): Texts {
  const sample = SAMPLES.find(([sampleZh, sampleEn]) => sampleZh === zh || sampleEn === en)
  return [zh || (sample?.[0] ?? ''), en || (sample?.[1] ?? '')]
}
