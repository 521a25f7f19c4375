/**
 * `useLoader` through the page cache: a staff page shows its last content at once and loads behind it.
 *
 *     const preset = useStaffLoader('packing_list', fetchCategories, {
 *       restores: props.embedded,
 *       toEntry: categories => ({ categories }),
 *       fromEntry: entry => toCategories(entry.categories),
 *       isEdited: () => hasUnsavedEdits.value,
 *     })
 *     useStaffPage({ onActivated: preset.reload })
 *
 * A page whose entry is fed by several loads restores and persists its refs by ./page-cache.
 */
import type { LooseRecord } from '@/base/fields'
import { showToast } from '@/phone/layers/feedback'
import { defaultFailureToast, useLoader, type LoaderOptions } from '../use-loader'
import { isAdminPageCacheStale, readAdminPageCache, writeAdminPageCache } from './page-cache'

interface StaffLoaderOptions<Value> extends Omit<LoaderOptions<Value>, 'cached'> {
  /** Whether the page starts from its entry. It is written in any case. */
  restores: boolean
  toEntry: (value: Value) => LooseRecord
  /** Undefined when the entry holds nothing to show, or was written for another `key`. */
  fromEntry: (entry: LooseRecord) => Value | undefined
}

export function useStaffLoader<Value>(
  pageKey: string,
  fetchValue: (isCurrent: () => boolean) => Promise<Value>,
  { restores, toEntry, fromEntry, ...options }: StaffLoaderOptions<Value>,
) {
  let lastRefreshAt: unknown

  function cached(): Value | undefined {
    const entry = restores ? readAdminPageCache(pageKey) : null
    lastRefreshAt = entry?.lastRefreshAt
    return entry ? fromEntry(entry) : undefined
  }

  function persist(value: Value): void {
    lastRefreshAt = Date.now()
    writeAdminPageCache(pageKey, { ...toEntry(value), lastRefreshAt })
  }

  function onLoaded(value: Value): void {
    options.onLoaded?.(value)
    persist(value)
  }

  const loader = useLoader(fetchValue, { ...options, cached, onLoaded })

  async function reload(): Promise<void> {
    const shown = loader.data.value
    const isEmpty = shown === undefined || (Array.isArray(shown) && shown.length === 0)
    const tellsFailure = isEmpty || isAdminPageCacheStale(lastRefreshAt)
    await loader.refresh()
    if (!tellsFailure || !loader.hasFailed.value) return
    const toast = (options.failureToast ?? defaultFailureToast)(loader.error.value)
    if (toast) showToast(toast)
  }

  return {
    ...loader,
    /** For each activation. Never over edits, and silent about a failure while fresh content is shown. */
    reload,
    /** After an action has changed the content on the server. */
    persist,
  }
}
