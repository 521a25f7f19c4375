import { computed, onScopeDispose, watch } from 'vue'
import { useLoader } from '@/ui/use-loader'
import type { OpenList } from './use-audit-refresh'
import { useWorkbench } from './workbench'

interface WorkListOptions {
  /** The filter, scope or kind that is listed. With a new one the old entries go at once. */
  key: () => unknown
  /** "" for none. */
  failureToast: (error: unknown, hadEntries: boolean) => string
}

/** The list of the open panel. It loads when the panel opens, and with every refresh of the workbench. */
export function useWorkList<Entry>(
  fetchEntries: (isCurrent: () => boolean) => Promise<readonly Entry[]>,
  { key, failureToast }: WorkListOptions,
) {
  const { openList, refreshCounts } = useWorkbench().refresh
  const { data, state, isLoading, hasFailed, load } = useLoader(fetchEntries, {
    key,
    failureToast: (error): string => failureToast(error, hasEntries()),
  })
  const hasEntries = (): boolean => Boolean(data.value?.length)

  // Else a list that has grown meanwhile would stand under an older count.
  watch(
    () => JSON.stringify(key()),
    () => void refreshCounts(),
  )

  // After a failed load the old entries go, since others may have decided on them.
  watch(hasFailed, failed => failed && (data.value = undefined))

  let newest: Promise<unknown>
  /** Resolves when no load is under way any more: later ones may have taken this one's place. */
  async function reload(): Promise<void> {
    newest = load()
    let awaited
    while (awaited !== newest) {
      awaited = newest
      await awaited
    }
  }

  const list: OpenList = { reload, hasEntries, isLoading: () => isLoading.value }
  openList.value = list
  onScopeDispose(() => openList.value === list && (openList.value = null))
  void reload()

  return {
    entries: computed({ get: () => data.value ?? [], set: entries => (data.value = entries) }),
    state,
    isLoading,
    reload,
  }
}
