import { ref, shallowRef } from 'vue'
import { latestOnly } from '@/base/latest'
import { clamp, roundHalfUp } from '@/base/numbers'
import type { WeightPreviewAnswer } from '@/model/reviews/audit-answers'
import { previewWeight } from '@/model/reviews/calls'
import { clampPickerRating, STUDENT_WEIGHT, usualWeight } from '@/model/reviews/review-rating'
import { showToast } from '@/phone/layers/feedback'
import { usePageTimers } from '@/phone/pages'
import { send } from '@/session/auth-request'
import { useKeptSheet } from '@/ui/forms/kept/use-kept-sheet'
import { wordsOf } from '@/ui/use-action'
import { idsOf, needsContentAudit, reviewPath, type AuditReviewItem } from './audit-reviews'

const PREVIEW_AFTER_MS = 220

/** How much a review is to count, and what the school's rating would then be. */
export function useReviewWeight() {
  const review = shallowRef<AuditReviewItem>()
  const form = ref({ adminWeight: usualWeight(false), rating: 5, isStudentReview: false })
  const { sheet, start, close } = useKeptSheet('audit_weight_unsaved_v1', form)
  const preview = shallowRef<WeightPreviewAnswer>({})
  const previewLoading = ref(false)
  const latest = latestOnly()
  const { later } = usePageTimers()
  let stopTimer = () => {}
  let weightBeforeMark = usualWeight(false)

  function cancelPreview(): void {
    stopTimer()
    latest.cancel()
  }

  async function refreshPreview(): Promise<void> {
    stopTimer()
    const isCurrent = latest.begin()
    previewLoading.value = true
    try {
      const { adminWeight, rating } = form.value
      const answer = await send(previewWeight, { ...idsOf(review.value!), adminWeight, rating })
      if (isCurrent()) preview.value = answer
    } catch (error) {
      if (isCurrent()) showToast(wordsOf(error) || '预览失败')
    }
    if (isCurrent()) previewLoading.value = false
  }

  function change(fields: Partial<typeof form.value>): void {
    Object.assign(form.value, fields)
    void refreshPreview()
  }

  function open(weighed: AuditReviewItem): void {
    const { isStudentReview, rating, adminWeight } = weighed
    const weight = (needsContentAudit(weighed) ? null : adminWeight) ?? usualWeight(isStudentReview)
    review.value = weighed
    preview.value = {}
    weightBeforeMark = usualWeight(false)
    const stored = {
      adminWeight: roundHalfUp(clamp(weight, 0, 5), 1),
      rating: clampPickerRating(rating || 5),
      isStudentReview,
    }
    start(stored, `${reviewPath(weighed)} ${weighed.userResubmitCount}`)
    sheet.open = true
    void refreshPreview()
  }

  /** While the finger moves, the server is asked only in its pauses. */
  function dragWeight(adminWeight: number): void {
    form.value.adminWeight = adminWeight
    stopTimer()
    stopTimer = later(refreshPreview, PREVIEW_AFTER_MS)
  }

  function toggleStudentReview(): void {
    if (form.value.isStudentReview) return change({ isStudentReview: false, adminWeight: weightBeforeMark })
    weightBeforeMark = form.value.adminWeight
    change({ isStudentReview: true, adminWeight: STUDENT_WEIGHT })
  }

  return {
    sheet,
    review,
    form,
    preview,
    previewLoading,
    open,
    change,
    dragWeight,
    toggleStudentReview,
    refreshPreview,
    cancelPreview,
    close,
  }
}
