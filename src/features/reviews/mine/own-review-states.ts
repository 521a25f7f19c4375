/** What the card of a person's own review says about its state, and what a tap on it does. */
import { t } from '@/locale/lookup'
import type { MyReviewItem } from '@/model/reviews/review-answers'

function isPendingAudit({ auditStatus, status }: MyReviewItem): boolean {
  return auditStatus !== 'rejected' && (auditStatus === 'pending' || status === 'pending')
}

export function isReviewed({ auditStatus, status }: MyReviewItem): boolean {
  return ['approved', 'pending', 'rejected'].includes(auditStatus) || status === 'pending'
}

export function statusTagOf(review: MyReviewItem): { text: string; tone: 'bad' | 'warm' | 'good' | 'quiet' } {
  const { auditStatus, status, canEdit } = review
  if (auditStatus === 'rejected' || canEdit) return { text: t('reviewsPage.statusRejected'), tone: 'bad' }
  if (isPendingAudit(review)) return { text: t('reviewsPage.stampPendingAudit'), tone: 'warm' }
  const isVisible = auditStatus === 'approved' && status === 'visible'
  return {
    text: t(isVisible ? 'reviewsPage.statusApproved' : 'reviewsPage.statusProcessing'),
    tone: auditStatus === 'approved' ? 'good' : 'quiet',
  }
}

/** In place of the words of a review that has none; "" when it has no media either. */
export function reviewMediaOnlyHint({ images, audioUrl, videos }: MyReviewItem): string {
  const parts = [
    images.length > 0 && t('reviewsPage.mediaImages', { n: images.length }),
    audioUrl && t('reviewsPage.mediaAudio'),
    videos.length > 0 && t('reviewsPage.mediaVideo'),
  ]
  return parts.filter(Boolean).join(' · ')
}

export function tapOutcomeOf(
  review: MyReviewItem,
): { toast: string; ms?: number } | { mode: 'edit' | 'followup' } | null {
  const { auditStatus, followupAuditStatus, canDelete, canEdit, canFollowup, permanentRejected, isUserDeleted } = review
  if (canDelete) return null
  if (auditStatus === 'rejected' && !canEdit) {
    return permanentRejected || isUserDeleted ? null : { toast: t('reviewsPage.toastRejectedPermanent'), ms: 2800 }
  }
  if (followupAuditStatus === 'pending') return { toast: t('reviewsPage.toastFollowupPending') }
  if (auditStatus === 'pending') return { toast: t('reviewsPage.toastReviewPending') }
  if (canEdit) return { mode: 'edit' }
  return canFollowup ? { mode: 'followup' } : null
}
