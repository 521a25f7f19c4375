import { computed } from 'vue'
import { ApiError } from '@/api/api-error'
import { isMediaWeakCheckDue, markMediaWeakCheckDone, pruneMediaDiskCache } from '@/media/cache/disk-cache'
import { consumeReturnFromDetail } from '@/media/cache/page-seeds'
import { invalidateStaleMediaForRecord } from '@/media/cache/prefetch'
import { reuseSignedMediaUrls } from '@/media/cache/record-media'
import type { HubItem } from '@/model/hub/hub-items'
import { onPageShow } from '@/phone/pages'
import { hubItemToContentRecord } from '@/records/favorites/content-record'
import { recordBrowseHistory } from '@/records/favorites/content-records'
import { fetchPublicHubItem } from '@/records/hub/hub-calls'
import { getCurrentUser } from '@/session/session-store'
import { useLoader } from '@/ui/use-loader'

/** The service of the open page. `item` is null while it loads, after a failure, and when it is gone ("ready"). */
export function useHubItem(id: number) {
  const { data, state, refresh } = useLoader(fetchItem, {
    isPublic: true,
    onLoaded: loaded => loaded && getCurrentUser() && recordBrowseHistory(hubItemToContentRecord(loaded)),
  })
  const item = computed(() => data.value ?? null)

  async function fetchItem(): Promise<HubItem | null> {
    try {
      const fresh = id > 0 && (await fetchPublicHubItem(id))
      if (!fresh) return null
      invalidateStaleMediaForRecord(fresh)
      return reuseSignedMediaUrls(fresh, item.value)
    } catch (error) {
      if (error instanceof ApiError && error.statusCode === 404) return null
      throw error
    }
  }

  let hasBeenShownAgain = false
  onPageShow(() => {
    if (!item.value) return
    pruneMediaDiskCache()
    if (hasBeenShownAgain && !consumeReturnFromDetail() && isMediaWeakCheckDue()) {
      markMediaWeakCheckDone()
      void refresh()
    }
    hasBeenShownAgain = true
  })

  void refresh()
  return { item, state, retry: refresh }
}
