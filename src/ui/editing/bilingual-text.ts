import { bothTexts, type MessageKey } from '@/locale/lookup'

export type Language = 'zh' | 'en'

export type BilingualText = Record<Language, string>

/** See `BilingualInput`. */
export type BilingualLayout = 'stacked' | 'tabs' | 'own'

/** Examples for the two boxes of a `BilingualInput`, each in the language of its box. */
export function inBothLanguages(key: MessageKey): BilingualText {
  const [zh, en] = bothTexts(key)
  return { zh, en }
}
