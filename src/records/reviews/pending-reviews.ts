import { firstPresent } from '@/base/fields'
import { loadEnrollmentItems } from '../enrollment/enrollment-list'

/** How many schools a person has paid for and not reviewed. Every review counts, whatever has become of it. */
export function countPendingReviews(ownReviews: readonly unknown[]): number {
  const reviewed = new Set(ownReviews.map(review => Number(firstPresent(review, 'institutionId', 'institution_id'))))
  const paid = loadEnrollmentItems()
    .filter(({ type, status }) => type === 'institution' && status === 'paid')
    .map(({ productId }) => Number(productId))
  return new Set(paid.filter(id => id > 0 && !reviewed.has(id))).size
}
