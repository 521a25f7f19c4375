import { computed, reactive, ref } from 'vue'
import { isOutdated } from '@/api/api-error'
import { t } from '@/locale/lookup'
import { materialReviewTitle } from '@/model/faculty/material-reviews'
import type { MaterialTemplateReview } from '@/model/faculty/template-answers'
import { askForText, showToast } from '@/phone/layers/feedback'
import {
  approveTeachingMaterialReview,
  fetchPendingTeachingMaterialReviews,
  rejectTeachingMaterialReview,
} from '@/records/institutions/template-library'
import { useAction } from '@/ui/use-action'
import { useLoader } from '@/ui/use-loader'

export type ReviewQueue = ReturnType<typeof useReviewQueue>

/** What supervisors have submitted. Only administrators may load it. */
export function useReviewQueue(onApproved: () => unknown) {
  const pendingCount = ref(0)
  const { data, isLoading, hasFailed, refresh } = useLoader(fetchPendingTeachingMaterialReviews, {
    onLoaded: list => (pendingCount.value = list.length),
  })
  const { act, busyWith } = useAction<number>()

  /** When somebody was faster, the list shows how it is by now. */
  async function settled(decision: Promise<unknown>): Promise<void> {
    await decision.catch((refusal: unknown) => {
      if (isOutdated(refusal)) void refresh()
      throw refusal
    })
  }

  async function approve({ id, revision }: MaterialTemplateReview): Promise<void> {
    await act(
      async () => {
        await settled(approveTeachingMaterialReview(id, revision))
        showToast(t('material.auditApproved'), { icon: 'success' })
        await refresh()
        onApproved()
      },
      { mark: id },
    )
  }

  async function reject(review: MaterialTemplateReview): Promise<void> {
    const { id, revision } = review
    const reason = await askForText({
      title: t('material.auditRejectReason'),
      text: materialReviewTitle(review),
      placeholder: t('material.auditRejectPh'),
      about: id,
    })
    if (reason === null) return
    await act(
      async () => {
        await settled(rejectTeachingMaterialReview(id, reason, revision))
        showToast(t('material.auditRejected'))
        await refresh()
      },
      { mark: id },
    )
  }

  const reviews = computed(() => (hasFailed.value ? [] : (data.value ?? [])))
  return reactive({ reviews, pendingCount, isLoading, hasFailed, busyWith, load: refresh, approve, reject })
}
