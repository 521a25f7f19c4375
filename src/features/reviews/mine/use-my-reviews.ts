import { computed, reactive, shallowRef, watch } from 'vue'
import type { ApiError } from '@/api/api-error'
import { atLeastZero, toList } from '@/base/fields'
import { RESTORE_DAYS, type MyReviewsAnswer, type PendingReviewItem } from '@/model/reviews/review-answers'
import { onPageShow, onPullDown, stopPullDown, usePage } from '@/phone/pages'
import { storage } from '@/phone/storage/storage'
import {
  listPendingReviews,
  listReviewDrafts,
  myReviewsCacheKey,
  type ListedReviewDraft,
} from '@/records/reviews/pending-reviews'
import { syncPendingReviews } from '@/records/reviews/pending-sync'
import { countUnreadReviewRejects, markReviewRejectRead } from '@/records/reviews/reject-marks'
import { fetchMyReviews } from '@/records/reviews/review-calls'
import { readStoredRecord } from '@/records/stored-record'
import { ensureLogin } from '@/session/login-redirect'
import { getUserOwnerKey } from '@/session/session-store'
import { onPushAbout } from '@/shell/push/on-push-about'
import { defaultFailureToast, useLoader } from '@/ui/use-loader'

const CACHE_MS = 7 * 86_400_000
/** A list that is younger than this is reloaded without a word about a failure. */
const FRESH_MS = 120_000

type MyReviews = MyReviewsAnswer & { lastRefreshAt: number }

function readMyReviewsCache(): MyReviews | undefined {
  const { allList, savedAt, ...counts } = readStoredRecord(myReviewsCacheKey())
  if (!Array.isArray(allList) || Date.now() - atLeastZero(savedAt) > CACHE_MS) return undefined
  return { ...counts, list: withFiles(allList) } as MyReviews
}

function writeMyReviewsCache({ list, ...counts }: MyReviews): void {
  storage.set(myReviewsCacheKey(), JSON.stringify({ ...counts, allList: list, savedAt: Date.now() }))
}

/** A review without pictures may come without their list. */
const withFiles = (list: MyReviews['list']) =>
  toList(list).map(item => ({ ...item, images: toList(item.images), videos: toList(item.videos) }))

async function fetchList(): Promise<MyReviews> {
  const answer = await fetchMyReviews()
  return { ...answer, list: withFiles(answer.list), lastRefreshAt: Date.now() }
}

/** A person's reviews from the server, and from the phone the schools that wait for one and the drafts. */
export function useMyReviews() {
  const page = usePage()
  const toReview = shallowRef<readonly PendingReviewItem[]>([])
  const drafts = shallowRef<readonly ListedReviewDraft[]>([])
  /** Rejections count as read once they are loaded. The notice about them stays for this visit. */
  const newlyRejected = reactive(new Set<number>())

  const { data, state, load, refresh } = useLoader(fetchList, {
    cached: readMyReviewsCache,
    failureToast: error => ((error as ApiError).statusCode === 503 ? '' : defaultFailureToast(error)),
    onLoaded(loaded) {
      for (const review of loaded.list.filter(each => countUnreadReviewRejects([each]) > 0)) {
        newlyRejected.add(review.id)
        markReviewRejectRead(review.id, review.rejectReasonLabel)
      }
      writeMyReviewsCache(loaded)
      void syncPendingReviews(loaded.list).then(refreshLocalReviewQueues)
    },
  })
  const reviews = computed(() => data.value?.list ?? [])

  function refreshLocalReviewQueues(): void {
    toReview.value = listPendingReviews(reviews.value)
    drafts.value = listReviewDrafts(reviews.value)
  }
  watch([reviews, getUserOwnerKey], refreshLocalReviewQueues)

  const hasContent = computed(() => [reviews, toReview, drafts].some(list => list.value.length > 0))

  onPageShow(() => {
    if (!ensureLogin()) return
    refreshLocalReviewQueues()
    const isFresh = hasContent.value && Date.now() - (data.value?.lastRefreshAt ?? 0) < FRESH_MS
    void (isFresh ? refresh() : load())
  })
  onPushAbout('user_review_audit', () => void refresh())
  onPullDown(() => void load().then(() => stopPullDown(page)))

  return {
    state,
    hasContent,
    reviews,
    toReview,
    drafts,
    restoreDays: computed(() => data.value?.restoreDays || RESTORE_DAYS),
    newRejections: computed(() => reviews.value.filter(each => each.needsAction && newlyRejected.has(each.id)).length),
    loadList: load,
    refreshLocalReviewQueues,
  }
}
