/*
 * Loads the reviews of one service when its page shows and when another order is chosen, and
 * offers them as computed values over the last page loaded. Each page carries the sort it was
 * fetched with, which is what the chip goes back to after a failure.
 */
import { computed, ref, watch } from 'vue'
import { atLeastZero, toList } from '@/base/fields'
import { invalidateStaleMediaForRecord } from '@/media/cache/prefetch'
import { resolveDisplayRating } from '@/model/reviews/ratings'
import type { ReviewSort } from '@/model/reviews/review-sorts'
import { normalizeReviewRecord } from '@/model/reviews/reviews'
import { onPageShow } from '@/phone/pages'
import { fetchHubReviews } from '@/records/reviews/review-calls'
import { useLoader } from '@/ui/use-loader'

export interface HubReviewStats {
  count: number
  ratedCount: number
  displayRating: number
}

/** The reviews of a service in the chosen order, with the figures of all. */
export function useHubReviews(hubItemId: number) {
  const sort = ref<ReviewSort>('latest')
  const {
    data: page,
    state,
    hasFailed,
    refresh,
  } = useLoader(() => fetchPage(hubItemId, sort.value), { isPublic: true })

  // The reviews of the last sort stay on screen, so its chip does too.
  watch(hasFailed, failed => failed && (sort.value = page.value?.sort ?? sort.value))

  function setReviewSort(key: ReviewSort): void {
    if (key === sort.value) return
    // Must come before `refresh`, because the loader's callback reads `sort` when it runs.
    sort.value = key
    void refresh()
  }

  // Also on the way back from writing one.
  onPageShow(() => void refresh())
  return {
    items: computed(() => page.value?.items ?? []),
    stats: computed((): HubReviewStats => page.value?.stats ?? { count: 0, ratedCount: 0, displayRating: 0 }),
    ...{ sort, state, setReviewSort, loadReviews: refresh },
  }
}

async function fetchPage(hubItemId: number, sort: ReviewSort) {
  const answer = await fetchHubReviews(hubItemId, sort)
  // A record that can't be normalized adds nothing: three raw ones with one of them unreadable
  // give two items.
  const items = toList(answer.list).flatMap(raw => normalizeReviewRecord(raw) ?? [])
  invalidateStaleMediaForRecord(items)
  // Without figures from the server the kept items are counted, and `ratedCount` falls back to
  // `count`: two items give 2 and 2.
  const sums = answer.stats ?? { count: items.length }
  const stats = {
    count: atLeastZero(sums.count),
    ratedCount: atLeastZero(sums.ratedCount ?? sums.count),
    displayRating: resolveDisplayRating(sums),
  }
  return { sort, items, stats }
}
