import { computed, ref } from 'vue'
import { firstText, toList, toRecord, toText } from '@/base/fields'
import { countCodePoints } from '@/base/text'
import { t } from '@/locale/lookup'
import { REPLY_LENGTH, type MerchantReviewsAnswer } from '@/model/reviews/audit-answers'
import { listReviewsToAnswer, sendReply, withdrawReply, type OfReview } from '@/model/reviews/calls'
import { normalizeReviewRecord, type ReviewRecord } from '@/model/reviews/reviews'
import { showToast } from '@/phone/layers/feedback'
import { send } from '@/session/auth-request'
import { ownerStore } from '@/session/owner/owner-store'
import { onPushAbout } from '@/shell/push/on-push-about'
import { useKeptForm } from '@/ui/forms/kept/use-kept-form'
import { useAction, wordsOf } from '@/ui/use-action'
import { useLoader } from '@/ui/use-loader'
import { newestIn } from '../reviews/audit-reviews'

const KEEPS = {
  all: () => true,
  pending: ({ merchantReply }) => !merchantReply,
  replied: ({ merchantReply }) => Boolean(merchantReply),
  low: ({ rating }) => rating > 0 && rating <= 3,
} satisfies Record<string, (review: ReviewRecord) => boolean>

/** The one that waits for a moderator, else the public one. */
const replyOf = (review: ReviewRecord) =>
  (review.merchantReplyAuditStatus === 'pending' && review.merchantReplyPending) || review.merchantReply

/** Where the last version of the app kept the reply in the open sheet. The next one needn't look there any more. */
const earlierReply = ownerStore('merchant_reply_unsent_v1_', toRecord)

/** A school's published reviews and its replies. The public reply stays as it is until a moderator has decided. */
export function useMerchantReviews(institutionId: number) {
  const filter = ref<keyof typeof KEEPS>('all')
  /** `newer` is what a colleague has answered while the sheet was open. */
  const noReply = () => ({ isOpen: false, reviewId: 0 as ReviewRecord['id'], before: '', content: '', newer: '' })
  const reply = ref(noReply())
  useKeptForm('merchant_reply_unsent_v2', reply, { page: () => institutionId })
  const sending = useAction()
  const clearing = useAction()

  async function fetchReviews(): Promise<{ list: ReviewRecord[]; stats?: MerchantReviewsAnswer['stats'] }> {
    if (!institutionId) {
      showToast(t('merchantReviews.missingId'))
      return { list: [] }
    }
    const { list, stats } = await send(listReviewsToAnswer, { id: institutionId, sort: 'latest' })
    return { list: toList(list).flatMap(row => normalizeReviewRecord(row) ?? []), stats }
  }

  const { data, state, load, refresh } = useLoader(fetchReviews, {
    failureToast: error => wordsOf(error) || t('merchantReviews.loadFail'),
    onLoaded({ list }) {
      const { reviewId, content } = earlierReply.read()
      const review = list.find(({ id }) => id === reviewId)
      if (review) {
        const before = replyOf(review)
        reply.value = { isOpen: true, reviewId: review.id, before, content: toText(content), newer: '' }
      }
      earlierReply.remove()
    },
  })

  onPushAbout('merchant_reply_audit', () => void refresh())

  function markWaiting(id: ReviewRecord['id'], action: 'set' | 'clear', text = ''): void {
    if (!data.value) return
    const waiting = {
      merchantReplyPending: text,
      merchantReplyPendingAction: action,
      merchantReplyAuditStatus: 'pending',
    }
    data.value = { ...data.value, list: data.value.list.map(each => (each.id === id ? { ...each, ...waiting } : each)) }
  }

  /** Names the reply that this person has seen. When a colleague was faster, theirs is shown beside what was typed. */
  async function sendSeen<Answer>(
    id: ReviewRecord['id'],
    request: (review: OfReview) => Promise<Answer>,
  ): Promise<Answer> {
    try {
      return await request({ id: institutionId, reviewId: id })
    } catch (refusal) {
      const newest = newestIn(refusal)
      const newer = firstText(newest, 'merchantReplyPending', 'merchantReply')
      if (newest && reply.value.reviewId === id) Object.assign(reply.value, { before: newer, newer })
      if (newest) void refresh()
      throw refusal
    }
  }

  /** A tap beside the sheet closes it too, and what was typed by then is there again. */
  function openReply(review: ReviewRecord): void {
    const [last, before] = [reply.value, replyOf(review)]
    const isSame = last.reviewId === review.id && last.before === before
    const typed = isSame ? last : { content: before, newer: '' }
    reply.value = { isOpen: true, reviewId: review.id, before, content: typed.content, newer: typed.newer }
  }

  function saveReply(): void {
    const form = reply.value
    const content = form.content.trim()
    if (countCodePoints(content) < REPLY_LENGTH.min) return showToast(t('merchantReviews.replyTooShort'))
    void sending.act(
      async () => {
        const answer = await sendSeen(form.reviewId, review =>
          send(sendReply, { ...review, content, seenReply: form.before }),
        )
        markWaiting(form.reviewId, 'set', answer.merchantReplyPending ?? content)
        form.isOpen = false
        showToast(t('merchantReviews.replySubmitted'), { icon: 'success' })
      },
      { failed: t('merchantReviews.replyFail') },
    )
  }

  function clearReply(review: ReviewRecord): void {
    const { id } = review
    const title = t('merchantReviews.clearConfirmTitle')
    void clearing.act(
      async () => {
        await sendSeen(id, ids => send(withdrawReply, { ...ids, seenReply: replyOf(review) }))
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
    dropReply: () => (reply.value = noReply()),
    saveReply,
    clearReply,
  }
}
