import { computed, ref, watch } from 'vue'
import { toList, toRecord, toText } from '@/base/fields'
import { countCodePoints } from '@/base/text'
import { t } from '@/locale/lookup'
import { REPLY_LENGTH, type MerchantReviewsAnswer, type PendingReplyAnswer } from '@/model/reviews/audit-answers'
import { normalizeReviewRecord, type ReviewRecord } from '@/model/reviews/reviews'
import { showToast } from '@/phone/layers/feedback'
import { authApiRequest } from '@/session/auth-request'
import { ownerStore } from '@/session/owner/owner-store'
import { getUserOwnerKey } from '@/session/session-store'
import { useAction, wordsOf } from '@/ui/use-action'
import { useLoader } from '@/ui/use-loader'

const KEEPS = {
  all: () => true,
  pending: ({ merchantReply }) => !merchantReply,
  replied: ({ merchantReply }) => Boolean(merchantReply),
  low: ({ rating }) => rating > 0 && rating <= 3,
} satisfies Record<string, (review: ReviewRecord) => boolean>

/** The reply in the open sheet, for when the phone ends the app meanwhile. */
const unsentReply = ownerStore('merchant_reply_unsent_v1_', toRecord)

/** A school's published reviews and its replies. The public reply stays as it is until a moderator has decided. */
export function useMerchantReviews(institutionId: number) {
  const path = `/merchant/institutions/${institutionId}/reviews`
  const filter = ref<keyof typeof KEEPS>('all')
  const reply = ref({ isOpen: false, reviewId: 0 as ReviewRecord['id'], content: '' })
  const sending = useAction()
  const clearing = useAction()

  async function fetchReviews(): Promise<{ list: ReviewRecord[]; stats?: MerchantReviewsAnswer['stats'] }> {
    if (!institutionId) {
      showToast(t('merchantReviews.missingId'))
      return { list: [] }
    }
    const { list, stats } = await authApiRequest<MerchantReviewsAnswer>({ path: `${path}?sort=latest` })
    return { list: toList(list).flatMap(row => normalizeReviewRecord(row) ?? []), stats }
  }

  const { data, state, load } = useLoader(fetchReviews, {
    failureToast: error => wordsOf(error) || t('merchantReviews.loadFail'),
    onLoaded({ list }) {
      const { reviewId, content } = unsentReply.read()
      const review = list.find(({ id }) => id === reviewId)
      if (review && !reply.value.isOpen) openReply(review, toText(content))
    },
  })

  function markWaiting(id: ReviewRecord['id'], action: 'set' | 'clear', text = ''): void {
    if (!data.value) return
    const waiting = {
      merchantReplyPending: text,
      merchantReplyPendingAction: action,
      merchantReplyAuditStatus: 'pending',
    }
    data.value = { ...data.value, list: data.value.list.map(each => (each.id === id ? { ...each, ...waiting } : each)) }
  }

  let writer = getUserOwnerKey()
  function openReply(review: ReviewRecord, typed = ''): void {
    const waiting = review.merchantReplyAuditStatus === 'pending' ? review.merchantReplyPending : ''
    writer = getUserOwnerKey()
    reply.value = { isOpen: true, reviewId: review.id, content: typed || waiting || review.merchantReply }
  }
  watch(
    reply,
    ({ isOpen, reviewId, content }) =>
      isOpen ? unsentReply.write({ reviewId, content }, writer) : unsentReply.remove(writer),
    { deep: true },
  )

  function saveReply(): void {
    const form = reply.value
    const content = form.content.trim()
    if (countCodePoints(content) < REPLY_LENGTH.min) return showToast(t('merchantReviews.replyTooShort'))
    void sending.act(
      async () => {
        const request = { path: `${path}/${form.reviewId}/reply`, method: 'POST', data: { content } }
        const answer = await authApiRequest<PendingReplyAnswer>(request)
        markWaiting(form.reviewId, 'set', answer.merchantReplyPending ?? content)
        form.isOpen = false
        showToast(t('merchantReviews.replySubmitted'), { icon: 'success' })
      },
      { failed: t('merchantReviews.replyFail') },
    )
  }

  function clearReply({ id }: ReviewRecord): void {
    const title = t('merchantReviews.clearConfirmTitle')
    void clearing.act(
      async () => {
        await authApiRequest<PendingReplyAnswer>({ path: `${path}/${id}/reply`, method: 'DELETE' })
        markWaiting(id, 'clear')
        showToast(t('merchantReviews.clearSubmitted'), { icon: 'success' })
      },
      {
        confirm: { title, text: t('merchantReviews.clearConfirmBody'), isHarmful: true },
        failed: t('merchantReviews.clearFail'),
      },
    )
  }

  return {
    state,
    load,
    filter,
    filteredList: computed(() => (data.value?.list ?? []).filter(KEEPS[filter.value])),
    stats: computed(() => data.value?.stats),
    reply,
    replySaving: sending.busy,
    openReply,
    saveReply,
    clearReply,
  }
}
