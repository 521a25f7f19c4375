/** What a list does when its page is shown again. */
import { isMediaExpiryNear } from '@/api/media-expiry'
import { toNumber } from '@/base/fields'
import { collectMediaUrls } from '@/base/media-ref'
import { consumeReturnFromDetail } from '@/media/cache/page-seeds'
import { applySignedUrls } from '@/media/cache/record-media'
import { renewSignedMediaUrls } from '@/media/signing/sign-requests'

/** Whether what a page loaded at this time (ms, 0 for never) is due for another load. */
export function isTabShowRefreshDue(loadedAt: unknown, { force = false, staleMs = 30_000 } = {}): boolean {
  const since = toNumber(loadedAt) ?? 0
  return force || since <= 0 || Date.now() - since >= staleMs
}

interface MediaListState {
  hasData?: boolean
  /** Milliseconds, 0 for never. */
  lastRefreshAt?: number
  staleMs?: number
  /** The page has just loaded, or comes back from one that changes nothing. */
  skipNext?: boolean
  force?: boolean
  /** Something in the list has changed since. */
  listChangedPending?: boolean
}

/** "initial" is the first load, "renew" has only the addresses of the pictures signed anew. */
type MediaListDecision = 'skip' | 'initial' | 'renew' | 'refresh'

export function decideListMediaRefresh(list: MediaListState = {}): MediaListDecision {
  const { hasData, lastRefreshAt = 0, staleMs = 30 * 60 * 1000, skipNext, force, listChangedPending } = list
  if (skipNext) return 'skip'
  if (!hasData) return 'initial'
  if (force || listChangedPending) return 'refresh'
  if (isMediaExpiryNear()) return 'renew'
  return isTabShowRefreshDue(lastRefreshAt, { staleMs }) ? 'refresh' : 'skip'
}

/** Copies of the records with every address in them signed anew, by one request. */
export async function renewMediaSignaturesInObjects<T extends object>(
  values: T | readonly (T | null | undefined)[] | null | undefined,
): Promise<{ items: { raw: string; signed: string }[]; objects: T[] }> {
  const objects = [values].flat().filter(value => value) as T[]
  const urls = collectMediaUrls(objects)
  if (urls.length === 0) return { items: [], objects }
  const { items } = await renewSignedMediaUrls(urls)
  return { items, objects: objects.map(value => applySignedUrls(value, items)) }
}

/** Renews or reloads a list as it is due, and tells which. A first load is the page's own. */
export async function handleMediaListOnShow<T extends object>(
  list: MediaListState & {
    getRenewTargets?: () => readonly T[]
    /** Takes the records with renewed addresses. */
    applyRenewed?: (objects: T[]) => void
    onRefresh?: () => unknown
  },
): Promise<MediaListDecision> {
  const decision = decideListMediaRefresh(list)
  // The mark of a detail that this list had opened; another list would take it for its own.
  if (!list.skipNext) consumeReturnFromDetail()
  if (decision === 'refresh') await list.onRefresh?.()
  if (decision === 'renew') {
    const { objects } = await renewMediaSignaturesInObjects(list.getRenewTargets?.())
    if (objects.length > 0) list.applyRenewed?.(objects)
  }
  return decision
}
