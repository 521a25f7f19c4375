import { onScopeDispose, shallowRef } from 'vue'
import { appEventBus } from '@/base/event-bus'
import { toList, toRecord } from '@/base/fields'
import { countEnrollmentByStatus } from '@/records/enrollment/enrollment-list'
import { countContentRecords } from '@/records/favorites/content-record-lists'
import { isTabShowRefreshDue } from '@/records/list-refresh'
import { countPendingReviews } from '@/records/reviews/pending-reviews'
import { fetchMyReviews } from '@/records/reviews/review-calls'
import { ownerStore } from '@/session/owner/owner-store'
import { useLoader } from '@/ui/use-loader'

const FRESH_MS = 4000

/** Read by its key, so that the tab loads none of the arrival card's code. */
const travelers = ownerStore('mdac_profiles_v1_', stored => toList(toRecord(stored).profiles))

/** Without the person's own reviews, nobody knows which schools still wait for one. */
function readCounts(ownReviews?: readonly unknown[]) {
  return {
    travelers: travelers.read().length,
    favorites: countContentRecords('fav'),
    history: countContentRecords('history'),
    orders: countEnrollmentByStatus(),
    toReview: ownReviews ? countPendingReviews(ownReviews) : 0,
  }
}

export type MineCounts = ReturnType<typeof readCounts>

/** The numbers of the profile tab. All but the person's own reviews come from the phone's storage. */
export function useMineCounts() {
  const counts = shallowRef(readCounts())
  let countedAt = Date.now()
  const reviews = useLoader(async () => toList((await fetchMyReviews()).list), { onLoaded: recount })

  function recount(): void {
    counts.value = readCounts(reviews.data.value)
    countedAt = Date.now()
  }

  function recountIfStale(): void {
    if (isTabShowRefreshDue(countedAt, { staleMs: FRESH_MS })) recount()
  }

  for (const event of ['enrollment_list_changed', 'content_records_changed', 'pending_reviews_synced'] as const)
    onScopeDispose(appEventBus.on(event, recount))

  return { counts, recount, recountIfStale, loadReviews: reviews.refresh }
}
