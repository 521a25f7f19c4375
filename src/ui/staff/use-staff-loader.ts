/**
 * `useLoader` for a staff page, which loads anew each time it is shown.
 *
 *     const preset = useStaffLoader(fetchPreset, { isEdited: () => hasUnsavedEdits.value })
 *     useStaffPage({ onActivated: preset.reload })
 */
import { showToast } from '@/phone/layers/feedback'
import { defaultFailureToast, useLoader, type LoaderOptions } from '../use-loader'
import { isAdminPageCacheStale } from './page-cache'

export function useStaffLoader<Value>(
  fetchValue: (isCurrent: () => boolean) => Promise<Value>,
  options: Omit<LoaderOptions<Value>, 'cached'> = {},
) {
  let loadedAt = 0

  function onLoaded(value: Value): void {
    options.onLoaded?.(value)
    loadedAt = Date.now()
  }

  const loader = useLoader(fetchValue, { ...options, onLoaded })

  /** For each activation. Never over edits, and silent about a failure while fresh content is shown. */
  async function reload(): Promise<void> {
    const shown = loader.data.value
    const isEmpty = shown === undefined || (Array.isArray(shown) && shown.length === 0)
    const tellsFailure = isEmpty || isAdminPageCacheStale(loadedAt)
    await loader.refresh()
    if (!tellsFailure || !loader.hasFailed.value) return
    const toast = (options.failureToast ?? defaultFailureToast)(loader.error.value)
    if (toast) showToast(toast)
  }

  return { ...loader, reload }
}
