import { computed, reactive, ref } from 'vue'
import { t } from '@/locale/lookup'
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

  async function approve(id: number): Promise<void> {
    await act(
      async () => {
        await approveTeachingMaterialReview(id)
        showToast(t('material.auditApproved'), { icon: 'success' })
        await refresh()
        onApproved()
      },
      { mark: id },
    )
  }

  async function reject(id: number): Promise<void> {
    const reason = await askForText({
      title: t('material.auditRejectReason'),
      placeholder: t('material.auditRejectPh'),
      about: id,
    })
    if (reason === null) return
    await act(
      async () => {
        await rejectTeachingMaterialReview(id, reason)
        showToast(t('material.auditRejected'))
        await refresh()
      },
      { mark: id },
    )
  }

  const reviews = computed(() => (hasFailed.value ? [] : (data.value ?? [])))
  return reactive({ reviews, pendingCount, isLoading, hasFailed, busyWith, load: refresh, approve, reject })
}
