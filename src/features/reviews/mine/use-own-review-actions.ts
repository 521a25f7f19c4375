import { ref, type Ref } from 'vue'
import { openPhoneVerifyPage } from '@/api/account-gates'
import { t } from '@/locale/lookup'
import type { MyReviewItem } from '@/model/reviews/review-answers'
import { canRateOverall } from '@/model/reviews/review-rating'
import { showDialog, showToast } from '@/phone/layers/feedback'
import { recordInstitutionReviewStats } from '@/records/reviews/review-stats'
import { getCurrentUser } from '@/session/session-store'
import { useAction } from '@/ui/use-action'
import { confirmReviewRating, hideReview, restoreReview } from '../own-review-calls'
import { openWritePage } from '../review-pages'
import { tapOutcomeOf } from './own-review-states'

export function useOwnReviewActions(loadList: () => Promise<unknown>, restoreDays: Readonly<Ref<number>>) {
  const { act } = useAction()
  const showRestoreDeleted = ref(false)

  async function tellAndReload(text: string): Promise<void> {
    showToast(text, { icon: 'success' })
    await loadList()
  }

  function onItemTap(review: MyReviewItem): void {
    const outcome = tapOutcomeOf(review)
    if (!outcome) return
    if ('toast' in outcome) showToast(outcome.toast, { duration: outcome.ms })
    else openWritePage(review.institutionId, { mode: outcome.mode, reviewId: review.id })
  }

  function onDeleteReview(review: MyReviewItem): void {
    const confirm = {
      title: t('reviewsPage.deleteTitle'),
      text: t('reviewsPage.deleteConfirm', { days: restoreDays.value }),
      isHarmful: true,
    }
    async function hide(): Promise<void> {
      await hideReview(review)
      showRestoreDeleted.value = true
      await tellAndReload(t('reviewsPage.deleted'))
    }
    void act(hide, { confirm, failed: t('reviewsPage.deleteFailed') })
  }

  function onRestoreReview(review: MyReviewItem): void {
    const restore = () => restoreReview(review).then(() => tellAndReload(t('reviewsPage.restored')))
    void act(restore, { failed: t('reviewsPage.restoreFailed') })
  }

  async function onConfirmRating(review: MyReviewItem): Promise<void> {
    const needPhone = t('reviewsPage.confirmRatingNeedPhone')
    if (!canRateOverall(getCurrentUser())) {
      const hint = { text: t('reviewWrite.phoneRatingHint'), confirmText: t('reviewWrite.phoneRatingHintGo') }
      if (await showDialog({ title: needPhone, ...hint })) openPhoneVerifyPage()
      return
    }
    const confirm = {
      title: t('reviewsPage.confirmRatingTitle'),
      text: t('reviewsPage.confirmRatingBody'),
      confirmText: t('reviewsPage.confirmRatingOk'),
    }
    async function countRating(): Promise<void> {
      const { stats } = await confirmReviewRating(review)
      if (stats) recordInstitutionReviewStats(review.institutionId, stats)
      await tellAndReload(t('reviewsPage.confirmRatingDone'))
    }
    await act(countRating, { confirm, failed: needPhone })
  }

  return { showRestoreDeleted, onItemTap, onDeleteReview, onRestoreReview, onConfirmRating }
}
