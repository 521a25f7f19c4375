/** The translations of reviews and replies. What the translator doesn't know is left to a moderator. */
import { inBothLanguages } from '../translation/translator'
import { languageOf } from './public-reviews'
import type { Review, TranslatedText } from './records'

type Translation = Pick<TranslatedText, 'contentTranslated' | 'translationStatus'>

export function translate(content: string): Translation {
  if (!content) return { contentTranslated: '', translationStatus: 'skipped' }
  const contentTranslated =
    languageOf(content) === 'zh' ? inBothLanguages(content, '')[1] : inBothLanguages('', content)[0]
  return { contentTranslated, translationStatus: contentTranslated ? 'ready' : 'pending_human' }
}

export function replyTranslation({ contentTranslated, translationStatus }: Translation) {
  return {
    merchantReplyTranslated: contentTranslated,
    merchantReplyTranslationStatus: translationStatus,
  } satisfies Partial<Review>
}

/** What a moderator reads beside the status. */
export function translationNotes(status: string) {
  return {
    provider: status === 'ready' ? '本地示例' : '',
    error: status === 'pending_human' ? '本地翻译只认识示例句子，请手动填写译文' : '',
  }
}
