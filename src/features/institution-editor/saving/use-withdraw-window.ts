import { computed, ref, watch } from 'vue'
import { localText, translateMessage } from '@/locale/lookup'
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
    if (!review.value.isOwnSubmission) return othersSubmissionHint(isAdminMode)
    if (review.value.reviewOpenedAt) return translateMessage('instEdit.withdrawLockedByAdmin')
    return canWithdrawReview.value
      ? translateMessage('instEdit.withdrawWindowHint', { m: minutesLeft.value })
      : translateMessage('instEdit.withdrawWindowExpired')
  })

  return { canWithdrawReview, withdrawReviewHint }
}

const othersSubmissionHint = (isStaff: boolean): string =>
  isStaff
    ? localText([
        '机构提交的内容正在审核，您的修改会一并审核',
        'The school’s submission is in review, and your changes with it',
      ])
    : localText([
        '平台对资料的修改正在审核，您可以先保存草稿，结束后再提交',
        'Changes by the platform team are in review. Save your draft, and submit it after that',
      ])
