import { computed } from 'vue'
import { t } from '@/locale/lookup'
import type { CsUserThread } from '@/model/chat/inbox-answers'
import { wordsOf } from '@/ui/use-action'
import { useLoader } from '@/ui/use-loader'
import { fetchCsUserThreads } from '../inbox-calls'
import { loadCachedUserThreads, saveCachedUserThreads } from '../list-caches'
import type { Viewer } from '../viewer'

/** The conversations in which the viewer is the customer. */
export function useUserThreads({ uid, isPlatformAgent }: Viewer) {
  const hasThreads = uid > 0 && !isPlatformAgent

  const { data, state, hasFailed, load, refresh } = useLoader(fetchThreads, {
    cached: () => (hasThreads ? loadCachedUserThreads(uid) : []),
    onLoaded: threads => saveCachedUserThreads(uid, threads),
    failureToast: error => wordsOf(error) || t('msg.loadInboxFailed'),
  })
  const threads = computed(() => data.value ?? [])

  /** An empty answer keeps what is shown, so that the list never flashes empty. */
  async function fetchThreads(): Promise<readonly CsUserThread[]> {
    const answer = await fetchCsUserThreads()
    return answer.threads?.length ? answer.threads : threads.value
  }

  /** For a search that can't wait until the list is shown. Rejects when it can't be had. */
  const getThreads = async () => (state.value === 'ready' ? threads.value : fetchThreads())

  return { threads, state, hasFailed, load, refresh: async () => hasThreads && refresh(), getThreads }
}
