/** Which of a review's two languages is shown, and where a long text is folded. */
import { englishDateOf } from '@/base/dates'
import { isEnglishLocale } from '../text/bilingual'

/** A review, a follow-up or a reply. */
export interface TranslatableText {
  content?: string
  contentLang?: string
  contentTranslated?: string
}

const FOLD_AT = 120
/** A cut moves back to the start of a word only down to here, */
const EARLIEST_WORD = 60
/** and past blanks and punctuation only down to here. */
const SHORTEST = 48

/** "" for an empty text. */
function detectReviewTextLanguage(text: string): 'zh' | 'en' | '' {
  const count = (pattern: RegExp) => text.match(pattern)?.length ?? 0
  if (!text) return ''
  return count(/[\u4E00-\u9FFF\u3400-\u4DBF]/g) >= count(/[A-Za-z]/g) ? 'zh' : 'en'
}

function normalizeReviewLanguageCode(code = ''): string {
  const name = code.trim().toLowerCase()
  if (/^(zh(-.*)?|cn|chinese)$/.test(name)) return 'zh'
  return /^(en(-.*)?|english)$/.test(name) ? 'en' : name
}

/** Until the reader has chosen, the translation shows when the source is in the app's other language. */
export function resolveReviewDisplayText(item: TranslatableText, locale: string, preferTranslated: boolean | null) {
  const source = item.content?.trim() ?? ''
  const translation = item.contentTranslated?.trim() ?? ''
  const language = detectReviewTextLanguage(source) || normalizeReviewLanguageCode(item.contentLang) || 'zh'
  const hasTranslation = translation !== ''
  const isTranslated = hasTranslation && (preferTranslated ?? language === (isEnglishLocale(locale) ? 'zh' : 'en'))
  return { text: isTranslated ? translation : source, isTranslated, hasTranslation }
}

/** The folded form of a text; null for one that is short enough. */
export function truncateReviewText(text: string): string | null {
  const characters = [...text]
  if (characters.length <= FOLD_AT) return null
  const isInWord = (at: number) => /[A-Za-z0-9]/.test(characters[at]!)
  let cut = FOLD_AT
  if (isInWord(cut - 1) && isInWord(cut)) {
    let before = cut - 1
    while (before > 0 && isInWord(before)) before--
    if (before >= EARLIEST_WORD) cut = before + 1
  }
  while (cut > 0 && /[\s，。！？、,.!?;；:]/.test(characters[cut - 1]!)) cut--
  return `${characters.slice(0, cut < SHORTEST ? FOLD_AT : cut).join('')}…`
}

/** Records hold their dates as "2025年3月4日 09:05"; in English that reads "4 Mar 2025 09:05". */
export function reviewDateInLocale(dateText: string, locale: string): string {
  if (!isEnglishLocale(locale)) return dateText
  return dateText.replace(/^(\d+)年(\d+)月(\d+)日/, (_, year, month, day) => englishDateOf({ year, month, day }))
}
