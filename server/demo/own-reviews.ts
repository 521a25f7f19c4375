/*
 * Adds one review by the demo parent and a follow-up to it. The review has to be inserted first,
 * because the follow-up needs the id that the insert returns.
 */
import type { DemoContent } from '../core/services'
import { newReview, ReviewFollowups, Reviews } from '../reviews/records'
import { demoAccounts } from './accounts'
import { translated } from './family-reviews'
import { daysAgo } from './schools/days'

/** The demo family wrote one before its number was verified: its stars wait to be confirmed. It has a follow-up. */
const fill: DemoContent = ({ db }) => {
  // Written 80 days ago and approved a day later. It is about a school, so `hubItemId` is null.
  // The 4 stars are kept, but `ratingInAvg` is false.
  const { id: reviewId } = db.collection(Reviews).insert({
    ...newReview({ uid: demoAccounts.parent.id, createdAt: daysAgo(80, 20, 15), rating: 4, ratingInAvg: false }),
    ...translated([
      '试听了两节课，老师会蹲下来听孩子把话说完。教室不大，下午有点晒。',
      'We sat in on two lessons. The teacher kneels down and lets a child finish. The room is small and sunny in the afternoon.',
    ]),
    institutionId: 112,
    hubItemId: null,
    auditStatus: 'approved',
    approvedAt: daysAgo(79),
  })
  // Dated 52 days ago, 28 days after the review, and approved, so the reject fields stay empty.
  db.collection(ReviewFollowups).insert({
    ...translated([
      '后来教室装了窗帘，下午舒服多了。',
      'They have put up curtains since, and afternoons are much nicer.',
    ]),
    reviewId,
    auditStatus: 'approved',
    rejectReasonCode: null,
    rejectReasonCustom: '',
    createdAt: daysAgo(52, 9, 30),
  })
}

export default fill
