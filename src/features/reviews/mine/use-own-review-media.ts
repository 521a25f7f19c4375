import { t } from '@/locale/lookup'
import { useReviewMedia } from '@/ui/reviews/use-review-media'

/** A person's own videos have controls, and close when they fail. */
export function useOwnReviewMedia() {
  return useReviewMedia(() => ({ controls: 'bar', failureText: t('reviewsPage.loadFailed') }))
}
