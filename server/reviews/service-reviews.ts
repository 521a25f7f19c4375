/**
 * Nobody moderates the reviews of services. So they are published at once, but for those of accounts whose phone number is
 * not proven: anybody can have any number of these.
 */
import { isPhoneProven } from '../account/account-states'
import { Users } from '../account/records'
import type { Documents } from '../core/documents'
import { Reviews, type Review } from './records'
import { translate } from './translations'

export function published(db: Documents, { content }: Pick<Review, 'content'>) {
  return { ...translate(db, content), auditStatus: 'approved', approvedAt: Date.now() } satisfies Partial<Review>
}

/** Of this account, or of all. */
export function publishWaitingReviews(db: Documents, uid?: number): void {
  const reviews = db.collection(Reviews)
  for (const { id, uid: author } of reviews.find({
    institutionId: null,
    auditStatus: 'pending',
    ...(uid && { uid }),
  })) {
    const user = db.collection(Users).get(author)
    if (user && isPhoneProven(user)) reviews.update(id, review => Object.assign(review, published(db, review)))
  }
}
