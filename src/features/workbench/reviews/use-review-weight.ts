import { reactive, ref, shallowRef } from 'vue'
import { latestOnly } from '@/base/latest'
import { clamp, roundHalfUp } from '@/base/numbers'
import type { WeightPreviewAnswer } from '@/model/reviews/audit-answers'
import { clampPickerRating } from '@/model/reviews/review-rating'
import { showToast } from '@/phone/layers/feedback'
import { usePageTimers } from '@/phone/pages'
import { authApiRequest } from '@/session/auth-request'
import { wordsOf } from '@/ui/use-action'
import { needsContentAudit, reviewPath, type AuditReviewItem } from './audit-reviews'

const USUAL_WEIGHT = 0.5
const STUDENT_WEIGHT = 2
const PREVIEW_AFTER_MS = 220

/** How much a review is to count, and what the school's rating would then be. */
export function useReviewWeight() {
  const review = shallowRef<AuditReviewItem>()
  const form = reactive({ adminWeight: USUAL_WEIGHT, rating: 5, isStudentReview: false })
  const preview = shallowRef<WeightPreviewAnswer>({})
  const previewLoading = ref(false)
  const latest = latestOnly()
  const { later } = usePageTimers()
  let stopTimer = () => {}
  let weightBeforeMark = USUAL_WEIGHT

  function cancelPreview(): void {
    stopTimer()
    latest.cancel()
  }

  async function refreshPreview(): Promise<void> {
    stopTimer()
    const isCurrent = latest.begin()
    previewLoading.value = true
    try {
      const path = `${reviewPath(review.value!)}/preview-weight`
      const data = { adminWeight: form.adminWeight, rating: form.rating }
      const answer = await authApiRequest<WeightPreviewAnswer>({ path, method: 'POST', data })
      if (isCurrent()) preview.value = answer
    } catch (error) {
      if (isCurrent()) showToast(wordsOf(error) || '预览失败')
    }
    if (isCurrent()) previewLoading.value = false
  }

  function change(fields: Partial<typeof form>): void {
    Object.assign(form, fields)
    void refreshPreview()
  }

  function begin(weighed: AuditReviewItem): void {
    const { isStudentReview, rating, adminWeight } = weighed
    const weight =
      (needsContentAudit(weighed) ? null : adminWeight) ?? (isStudentReview ? STUDENT_WEIGHT : USUAL_WEIGHT)
    review.value = weighed
    preview.value = {}
    weightBeforeMark = USUAL_WEIGHT
    change({
      adminWeight: roundHalfUp(clamp(weight, 0, 5), 1),
      rating: clampPickerRating(rating || 5),
      isStudentReview,
    })
  }

  /** While the finger moves, the server is asked only in its pauses. */
  function dragWeight(adminWeight: number): void {
    form.adminWeight = adminWeight
    stopTimer()
    stopTimer = later(refreshPreview, PREVIEW_AFTER_MS)
  }

  function toggleStudentReview(): void {
    if (form.isStudentReview) return change({ isStudentReview: false, adminWeight: weightBeforeMark })
    weightBeforeMark = form.adminWeight
    change({ isStudentReview: true, adminWeight: STUDENT_WEIGHT })
  }

  return {
    review,
    form,
    preview,
    previewLoading,
    begin,
    change,
    dragWeight,
    toggleStudentReview,
    refreshPreview,
    cancelPreview,
  }
}
