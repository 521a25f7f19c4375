/** The translations of reviews and replies. What the translator doesn't know is left to a moderator. */
import type { Documents } from '../core/documents'
import { TranslateSettings } from '../system-settings/records'
import { addUse, useOf } from '../system-settings/usage'
import { inBothLanguages } from '../translation/translator'
import { languageOf } from './public-reviews'
import type { Review, TranslatedText } from './records'

/**
 * Decides which translation a text gets now and which status goes with it. translate first rules
 * out empty text, switched-off automatic translation and a used-up quota, in this order; only then
 * does it ask the translator and book the characters. replyTranslation puts the result under the
 * names that a merchant's reply has in a review.
 */
type Translation = Pick<TranslatedText, 'contentTranslated' | 'translationStatus'>

/** What a moderator asks for is translated also while the automatic translation is off. */
export function translate(db: Documents, content: string, { isAskedFor = false } = {}): Translation {
  if (!content) return { contentTranslated: '', translationStatus: 'skipped' }
  const { autoEnabled, paidEnabled, dailyCharLimit, monthlyCharLimit } = db.read(TranslateSettings)
  if (!autoEnabled && !isAskedFor) return { contentTranslated: '', translationStatus: 'pending' }
  const { today, month } = useOf(db, 'translation')
  // Limits hold only while paid use is off, and a limit of 0 means none. With a limit of 1000 and
  // 990 used, 10 characters still fit and 11 don't.
  const exceeds = (used: number, limit: number) => !paidEnabled && limit > 0 && used + content.length > limit
  if (exceeds(today, dailyCharLimit) || exceeds(month, monthlyCharLimit)) {
    return { contentTranslated: '', translationStatus: 'quota_paused' }
  }
  const contentTranslated =
    languageOf(content) === 'zh' ? inBothLanguages(content, '')[1] : inBothLanguages('', content)[0]
  // Only a text that got a translation uses up quota.
  if (contentTranslated) addUse(db, 'translation', content.length)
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
