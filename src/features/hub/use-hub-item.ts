/*
 * Keeps the record of one service and fetches it again once it is old enough. The first load
 * starts with the call of `useHubItem`; later ones come through `renew`, from outside or when the
 * page shows, or through `retry`. `fetchItem` tells a service that is gone, which gives null, from
 * a failure, which it throws on to the loader.
 */
import { computed } from 'vue'
import { ApiError } from '@/api/api-error'
import { pruneMediaDiskCache } from '@/media/cache/disk-cache'
import { invalidateStaleMediaForRecord } from '@/media/cache/prefetch'
import { reuseSignedMediaUrls } from '@/media/cache/record-media'
import type { HubItem } from '@/model/hub/hub-items'
import { onPageShow } from '@/phone/pages'
import { hubItemToContentRecord } from '@/records/favorites/content-record'
import { recordBrowseHistory } from '@/records/favorites/content-records'
import { fetchPublicHubItem } from '@/records/hub/hub-calls'
import { DECISION_FRESH_MS, DETAIL_PREFETCH_FRESH_MS } from '@/records/institutions/detail-prefetch'
import { getCurrentUser } from '@/session/session-store'
import { useLoader } from '@/ui/use-loader'

/** The service of the open page. `item` is null while it loads, after a failure, and when it is gone ("ready"). */
export function useHubItem(id: number) {
  let loadedAt = 0
  const { data, state, refresh } = useLoader(fetchItem, {
    isPublic: true,
    onLoaded(loaded) {
      loadedAt = Date.now()
      // Every load counts as a visit, a refresh too, but only for somebody signed in.
      if (loaded && getCurrentUser()) recordBrowseHistory(hubItemToContentRecord(loaded))
    },
  })
  const item = computed(() => data.value ?? null)

  async function fetchItem(): Promise<HubItem | null> {
    try {
      const fresh = id > 0 && (await fetchPublicHubItem(id))
      // An `id` of 0 or less makes no request, and the item stays as it was.
      if (!fresh) return item.value
      invalidateStaleMediaForRecord(fresh)
      return reuseSignedMediaUrls(fresh, item.value)
    } catch (error) {
      // A 404 is an answer and clears the item.
      if (error instanceof ApiError && error.statusCode === 404) return null
      throw error
    }
  }

  /** Also brings new addresses for its pictures, and tells when it is gone. */
  function renew(maxAgeMs = DECISION_FRESH_MS): void {
    // Without an item nothing is renewed: after a failure only `retry` loads again.
    if (item.value && Date.now() - loadedAt >= maxAgeMs) void refresh()
  }

  onPageShow(() => {
    // While the first load is under way `item` is null, so a show in that time doesn't start a
    // second one.
    if (!item.value) return
    pruneMediaDiskCache()
    renew(DETAIL_PREFETCH_FRESH_MS)
  })

  void refresh()
  return { item, state, renew, retry: refresh }
}
