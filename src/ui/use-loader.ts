import { computed, onScopeDispose, ref, shallowRef, watch } from 'vue'
import { t } from '@/locale/lookup'
import { showToast } from '@/phone/layers/feedback'
import { onPageUnload } from '@/phone/pages'
import { getCurrentUser, getUserOwnerKey } from '@/session/session-store'
import { wordsOf } from './use-action'

/** "ready" as soon as there is something to show, also while a reload runs or after it has failed. */
export type LoadState = 'loading' | 'failed' | 'ready'

export interface LoaderOptions<Value> {
  /** What is asked for: an id, a filter, or an array of them. When it changes, the content goes and a load starts. */
  key?: () => unknown
  /** Shown until the answer is there. Asked at the start and for each new key. */
  cached?: () => Value | undefined
  /** Runs for each answer that is applied: the place to fill a form or a cache. */
  onLoaded?: (value: Value) => void
  /** While true, `refresh` leaves loaded content alone: unsaved edits, a drag, ticked rows. */
  isEdited?: () => boolean
  /** The toast of a failed `load`, "" for none. By default the server's message, else "加载失败" / "Load failed". */
  failureToast?: (error: unknown) => string
  /** The same for everybody, so that it stays when the account changes. */
  isPublic?: boolean
}

/**
 * What a page loads from the server. Only the latest request counts, and only while its key, its account and its page
 * are still there. A failed reload keeps what is shown. The page starts the first load.
 *
 *     const { data, state, load, refresh, requireLoaded } = useLoader(() => fetchRates(level.value), {
 *       key: () => level.value,
 *       onLoaded: rates => (form.value = toForm(rates)),
 *       isEdited: () => hasUnsavedEdits.value,
 *     })
 *     onPageShow(refresh)
 *     const save = () => requireLoaded() && act(() => putRates(form.value))
 *
 *     <LoadedContent :state @retry="load">…</LoadedContent>
 *
 * `fetchValue` changes nothing itself; with several steps it can stop early by `isCurrent`. For a record that is gone
 * (404) let it give null, which replaces the content as any answer does.
 */
export function useLoader<Value>(
  fetchValue: (isCurrent: () => boolean) => Promise<Value>,
  options: LoaderOptions<Value> = {},
) {
  const { key, cached, onLoaded, isEdited, failureToast = defaultFailureToast, isPublic } = options
  const data = shallowRef<Value | undefined>(cached?.())
  const isLoading = ref(false)
  const hasLoaded = ref(false)
  const failure = shallowRef<{ error: unknown } | null>(null)

  const currentOwner = () => (isPublic ? '' : getUserOwnerKey())
  const currentKey = () => JSON.stringify(key?.())
  let shownFor = { owner: currentOwner(), key: currentKey() }
  const isShownCurrent = () => shownFor.owner === currentOwner() && shownFor.key === currentKey()
  let requestNumber = 0
  let isGone = false

  /** For work that adds to the content: the function tells whether no load, key or account has come in between. */
  function untilNextLoad(): () => boolean {
    const mine = requestNumber
    return () => mine === requestNumber && isShownCurrent()
  }

  /** Drops the answer under way, for instance when a save has made it out of date. */
  function cancel(): void {
    requestNumber++
    isLoading.value = false
  }

  function startOver(): void {
    cancel()
    shownFor = { owner: currentOwner(), key: currentKey() }
    data.value = cached?.()
    hasLoaded.value = false
    failure.value = null
  }

  async function request({ silent }: { silent: boolean }): Promise<boolean> {
    if (isGone) return false
    if (isShownCurrent()) cancel()
    else startOver()
    const isCurrent = untilNextLoad()
    isLoading.value = true
    failure.value = null
    try {
      const value = await fetchValue(isCurrent)
      if (!isCurrent() || (silent && hasLoaded.value && isEdited?.())) return false
      data.value = value
      onLoaded?.(value)
      hasLoaded.value = true
      return true
    } catch (error) {
      if (!isCurrent()) return false
      failure.value = { error }
      const toast = silent ? '' : failureToast(error)
      if (toast) showToast(toast)
      return false
    } finally {
      if (isCurrent()) isLoading.value = false
    }
  }

  watch([currentOwner, currentKey], () => {
    if (isShownCurrent()) return
    if (shownFor.owner === currentOwner()) void request({ silent: false })
    else if (requestNumber > 0 && getCurrentUser()) void request({ silent: true })
    else startOver()
  })

  function end(): void {
    isGone = true
    cancel()
  }
  onPageUnload(end)
  onScopeDispose(end)

  return {
    /** Undefined while there is nothing to show. Assign a new value for a change made on the page. */
    data,
    state: computed<LoadState>(() => (data.value !== undefined ? 'ready' : failure.value ? 'failed' : 'loading')),
    isLoading,
    /** The server has answered for this key and account. Cached content doesn't count. */
    hasLoaded,
    /** The last load failed, also when older content is still shown. */
    hasFailed: computed(() => failure.value !== null),
    error: computed(() => failure.value?.error),
    /** For a load that a person asked for: it replaces edits and tells of a failure. True when its answer was applied. */
    load: () => request({ silent: false }),
    /** For a load that nobody asked for: no toast, and never over edits. Neither of the two rejects. */
    refresh: () => request({ silent: true }),
    /** Ask before each save, so that defaults never overwrite a record that wasn't read. A refusal shows a toast. */
    requireLoaded(): boolean {
      if (!hasLoaded.value) showToast(t('common.loadFailed'))
      return hasLoaded.value
    },
    cancel,
    untilNextLoad,
  }
}

export function defaultFailureToast(error: unknown): string {
  return wordsOf(error) || t('common.loadFailed')
}
