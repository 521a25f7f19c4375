import { computed, ref, watch } from 'vue'
import { t } from '@/locale/lookup'
import { usePageTimers } from '@/phone/pages'
import type { EditorCore } from '../core/editor-core'
import { minutesLeftToWithdraw } from '../core/audit-state'

/** Schools and supervisors may take a submission back for a while. */
export function useWithdrawWindow({ review, isReviewLocked, isAdminMode, isSupervisorStaff }: EditorCore) {
  const { every } = usePageTimers()
  const submits = !isAdminMode || isSupervisorStaff
  const now = ref(Date.now())
  const tick = () => (now.value = Date.now())
  const minutesLeft = computed(() => minutesLeftToWithdraw(review.value, now.value))
  const canWithdrawReview = computed(() => submits && minutesLeft.value > 0)

  watch(review, tick, { flush: 'sync' })
  watch(canWithdrawReview, (isOpen, _, onCleanup) => isOpen && onCleanup(every(tick, 15_000)), { immediate: true })

  const withdrawReviewHint = computed(() => {
    if (!submits || !isReviewLocked.value) return ''
    if (!review.value.isOwnSubmission) return othersSubmissionHint(isAdminMode)
    if (review.value.reviewOpenedAt) return t('instEdit.withdrawLockedByAdmin')
    return canWithdrawReview.value
      ? t('instEdit.withdrawWindowHint', { m: minutesLeft.value })
      : t('instEdit.withdrawWindowExpired')
  })

  return { canWithdrawReview, withdrawReviewHint }
}

const othersSubmissionHint = (isStaff: boolean): string =>
  isStaff ? t('instEdit.ownerChangesInReview') : t('instEdit.staffChangesInReview')
