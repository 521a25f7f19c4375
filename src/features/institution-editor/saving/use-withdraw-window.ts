import { computed, ref, watch } from 'vue'
import { translateMessage } from '@/locale/lookup'
import { usePageTimers } from '@/phone/pages'
import type { EditorCore } from '../core/editor-core'
import { minutesLeftToWithdraw } from '../core/review-state'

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
    if (review.value.reviewOpenedAt) return translateMessage('instEdit.withdrawLockedByAdmin')
    return canWithdrawReview.value
      ? translateMessage('instEdit.withdrawWindowHint', { m: minutesLeft.value })
      : translateMessage('instEdit.withdrawWindowExpired')
  })

  return { canWithdrawReview, withdrawReviewHint }
}
