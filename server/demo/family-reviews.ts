/*
 * Fills the database with reviews told by demo families, then with reviews from the demo parent
 * and one more family. Told reviews are read from text files, tied to an institution or a hub
 * item, and sorted by age. Each one passes through reviewOf and is inserted before its followup,
 * because the followup needs the id and time of the stored review. Both kinds of text go through
 * translated, so they carry the same translation fields.
 */
import { DAY_MS } from '../core/limits'
import type { Texts } from '../core/problem'
import type { DemoContent } from '../core/services'
import { languageOf } from '../reviews/public-reviews'
import { newReview, ReviewFollowups, Reviews, type Review, type TranslatedText } from '../reviews/records'
import { demoAccounts } from './accounts'
import { familyUid } from './families'
import { readToldReviews, type ToldReview } from './reviews/read'
import { daysAgo } from './schools/days'
import { scene, voice } from './schools/pictures'

/** As they are once a translation service has been at them. */
export function translated([content, contentTranslated]: Texts): TranslatedText {
  // Only the first text decides the language; the second is taken as its translation.
  return { content, contentLang: languageOf(content), contentTranslated, translationStatus: 'ready' }
}

/**
 * Leaves out the two target ids, so the caller has to add them before the insert.
 */
function reviewOf(told: ToldReview): Omit<Review, 'institutionId' | 'hubItemId'> {
  const { rating, words, images, videos, isStudent, isAnonymous, isSpoken, reply } = told
  // Text lengths spread the times without chance, so every run gives the same ones: hours 8 to 21,
  // minutes 0 to 59. Texts of 30 and 75 characters give 10:15.
  const createdAt = daysAgo(told.daysAgo, 8 + (words[0].length % 14), words[1].length % 60)
  return {
    ...newReview({ uid: familyUid(told.family), rating, createdAt, isAnonymous }),
    ...translated(words),
    dimensionRatings: { teachers: Math.min(5, rating + 1), materials: rating, students: rating, environment: rating },
    images,
    videos,
    audio: isSpoken ? voice('review-voice') : null,
    audioDurationSec: isSpoken ? 8 : 0,
    isStudentReview: isStudent,
    merchantReply: reply?.[0] ?? '',
    merchantReplyTranslated: reply?.[1] ?? '',
    merchantRepliedAt: reply && daysAgo(told.daysAgo - 1, 10, 20),
    auditStatus: 'approved',
    approvedAt: createdAt,
  }
}

const fill: DemoContent = ({ db }) => {
  const reviews = db.collection(Reviews)
  const followups = db.collection(ReviewFollowups)

  // What `about` means depends on the file it came from, so the target is fixed here, with exactly
  // one of its two ids set.
  const told = [
    ...[...readToldReviews('kuala-lumpur.txt'), ...readToldReviews('elsewhere.txt')].map(review => {
      return { review, target: { institutionId: review.about, hubItemId: null } }
    }),
    ...readToldReviews('services.txt').map(review => {
      return { review, target: { institutionId: null, hubItemId: review.about } }
    }),
  ]
  // The oldest first, as they came.
  for (const { review, target } of told.sort((a, b) => b.review.daysAgo - a.review.daysAgo)) {
    const { id, createdAt } = reviews.insert({ ...reviewOf(review), ...target })
    if (!review.followup) continue
    const { daysLater, words } = review.followup
    const added = { auditStatus: 'approved', rejectReasonCode: null, rejectReasonCustom: '' } as const
    // Counted from the review's own time: one written 10 days ago with daysLater 3 gets its
    // followup 7 days ago.
    followups.insert({ ...translated(words), ...added, reviewId: id, createdAt: createdAt + daysLater * DAY_MS })
  }

  // The demo family has one in every state that its list can show.
  const { id: uid } = demoAccounts.parent
  // The given fields come last and win over the defaults; whatever a call leaves out, such as the
  // audit status for 108, stays as newReview sets it.
  const own = (institutionId: number, days: number, fields: Partial<Review>) =>
    reviews.insert({ ...newReview({ uid, createdAt: daysAgo(days) }), institutionId, hubItemId: null, ...fields })
  own(101, 24, {
    ...translated([
      '思齐三年级，听得懂但不敢说。两周以后她在餐厅自己点了一杯橙汁，还说了 please。',
      'Siqi is in third grade and understood more than she dared to say. After two weeks she ordered her own orange juice, with a “please”.',
    ]),
    auditStatus: 'approved',
    approvedAt: daysAgo(23),
    isStudentReview: true,
    images: [scene('lesson-one-to-one')],
  })
  own(108, 1, {
    content: '今天第一次去书院，女儿借了三本书，路上就读完一本。',
    contentLang: 'zh',
  })
  own(113, 6, {
    rating: 4,
    content: '很喜欢寻宝课！想约同学的家长可以加我微信，一起拼车。',
    contentLang: 'zh',
    auditStatus: 'rejected',
    rejectReasonCode: 3,
  })
  own(107, 50, {
    rating: 2,
    content: '排了两周都没排上。',
    contentLang: 'zh',
    auditStatus: 'rejected',
    rejectReasonCode: 6,
    userResubmitCount: 1,
    hiddenAt: daysAgo(10),
  })

  // Others wait for a moderator, too.
  reviews.insert({
    ...newReview({ uid: familyUid('随遇而安的林'), createdAt: daysAgo(0, 8, 40) }),
    institutionId: 114,
    hubItemId: null,
    rating: 5,
    content: '昨天退潮，孩子捡到一只寄居蟹，给它写了一封道歉信才放回去。',
    contentLang: 'zh',
    images: [scene('school-seaside')],
  })
}

export default fill
