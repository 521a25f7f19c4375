/** The reviews of the open school. They are loaded once `isWanted`, and follow changes made elsewhere in the app. */
import { computed, onScopeDispose, ref, watch, type Ref } from 'vue'
import { appEventBus } from '@/base/event-bus'
import { atLeastZero, toRecord } from '@/base/fields'
import { writeLogLine } from '@/base/log'
import { invalidateStaleMediaForRecord } from '@/media/cache/prefetch'
import type { ReviewStats } from '@/model/reviews/ratings'
import type { ReviewSort } from '@/model/reviews/review-sorts'
import { recordInstitutionReviewStats } from '@/records/reviews/review-stats'
import { useLoader } from '@/ui/use-loader'
import { useInstitutionDetail } from '../detail-context'
import { fetchReviewPage } from './review-page'

export function useReviewList(isWanted: Readonly<Ref<boolean>>) {
  const { id, inst } = useInstitutionDetail()
  const sort = ref<ReviewSort>('latest')

  const loader = useLoader(() => fetchReviewPage(id, sort.value, inst.value), {
    isPublic: true,
    onLoaded({ sort: loadedSort, items, stats: { count, displayRating } }) {
      sort.value = loadedSort
      invalidateStaleMediaForRecord(items)
      recordInstitutionReviewStats(id, { count, displayRating })
    },
  })
  const { data: page, refresh } = loader
  watch(loader.error, error => {
    if (!error) return
    writeLogLine('error', 'institution-detail', 'loadReviews failed', { id, error })
    // The reviews of the last sort stay on screen, so its chip does too.
    sort.value = page.value?.sort ?? sort.value
  })

  const items = computed(() => page.value?.items ?? [])
  /** What the list doesn't say comes from the record. */
  const stats = computed((): ReviewStats => {
    const { reviewCount, ratedCount, goodCount, recommendPct, displayRating, rating } = toRecord(inst.value)
    const listed = page.value?.stats
    return {
      count: listed?.count ?? reviewCount,
      ratedCount: listed?.ratedCount ?? listed?.count ?? ratedCount,
      goodCount: listed?.goodCount ?? goodCount,
      recommendPct: listed?.recommendPct ?? recommendPct,
      displayRating: displayRating ?? rating,
    }
  })
  const count = computed(() => atLeastZero(stats.value.count))

  function setReviewSort(key: ReviewSort): void {
    if (key === sort.value) return
    sort.value = key
    void refresh()
  }

  /** Loads when the list is empty, or shorter than the number of reviews that the record knows of. */
  function complete(): void {
    const isShort = items.value.length < Math.max(1, atLeastZero(inst.value.reviewCount))
    if (isShort && !loader.isLoading.value) void refresh()
  }
  watch(isWanted, wanted => wanted && complete(), { immediate: true })

  onScopeDispose(appEventBus.on('institutions_list_changed', changed => changed.id === id && page.value && refresh()))
  onScopeDispose(
    appEventBus.on('institution_review_stats_changed', ({ id: changedId, reviewCount }) => {
      // During a load this list has announced the new figures itself.
      if (changedId !== id || !page.value || loader.isLoading.value) return
      page.value = { ...page.value, stats: { ...page.value.stats, count: reviewCount } }
      if (reviewCount > 0 && items.value.length === 0) void refresh()
    }),
  )

  return { items, stats, count, sort, state: loader.state, setReviewSort, refresh }
}
