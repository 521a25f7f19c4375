import type { DemoContent } from '../core/services'
import { changeReview } from '../reviews/moderation'
import { newReview, ReviewFollowups, Reviews, type Review } from '../reviews/records'
import { untranslated } from '../reviews/sent-review'
import { SAMPLE_TEXTS } from '../translation/review-samples'
import { familyUid } from './families'
import { demoMediaRef } from './media'
import { daysAgo } from './schools/days'
import { scene, voice } from './schools/pictures'

/** Something of every kind for the moderators. Follow-ups and replies hang on the reviews of "family-reviews.ts". */
const fill: DemoContent = ({ db }) => {
  const reviews = db.collection(Reviews)

  function write(family: string, institutionId: number, content: string, fields: Partial<Review>): void {
    const review = newReview({ uid: familyUid(family), ...untranslated(content), ...fields })
    reviews.insert({ ...review, institutionId, hubItemId: null })
  }
  write('苏州阿姨', 102, SAMPLE_TEXTS.ordering[0], {
    createdAt: daysAgo(1, 20, 14),
    isStudentReview: true,
    images: [scene('lesson-lunch'), scene('lesson-school-bus')],
    videos: [demoMediaRef('clips/campus-day.mp4')],
    audio: voice('review-voice'),
    audioDurationSec: 8,
  })
  write('晚风', 104, SAMPLE_TEXTS.crowded[0], {
    createdAt: daysAgo(2, 9, 32),
    rating: 3,
    isAnonymous: true,
    userResubmitCount: 1,
  })
  write('Olivia Brown', 110, SAMPLE_TEXTS.friends[1], { createdAt: daysAgo(2, 8, 15), rating: 4, ratingInAvg: false })

  const reviewBy = (family: string, institutionId: number) => reviews.first({ uid: familyUid(family), institutionId })

  const followed = reviewBy('两个娃的工程师', 101)
  if (followed) {
    db.collection(ReviewFollowups).insert({
      ...untranslated(SAMPLE_TEXTS.carPark[0]),
      reviewId: followed.id,
      auditStatus: 'pending',
      rejectReasonCode: null,
      rejectReasonCustom: '',
      createdAt: daysAgo(1, 18, 40),
    })
  }

  const answered = reviewBy('Mia妈', 102)
  if (answered) {
    changeReview(db, answered, {
      merchantReplyPending: SAMPLE_TEXTS.englishBreaks[0],
      merchantReplyPendingAction: 'set',
      merchantReplyPendingAt: daysAgo(1, 10, 5),
    })
  }
}

export default fill
