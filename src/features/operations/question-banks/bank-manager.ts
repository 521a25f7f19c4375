/** The state that both tabs of the question-bank manager share. It lives as long as the page. */
import { inject, provide, ref, type InjectionKey } from 'vue'
import { persistAdminPageCacheFields, isAdminPageCacheStale, restoreAdminPageCacheFields } from '@/ui/staff/page-cache'
import { useBands, type Bands } from './bands/use-bands'
import { useCardFeedback } from './questions/use-card-feedback'
import { useQuestionList, type QuestionList } from './questions/use-question-list'
import { useServerBank, type ServerBank } from './use-server-bank'

export interface BankManager {
  readonly bands: Bands
  readonly serverBank: ServerBank
  readonly list: QuestionList
  readonly feedback: ReturnType<typeof useCardFeedback>
}

const PAGE_KEY = 'cefr_bank'
const MANAGER: InjectionKey<BankManager> = Symbol('bank manager')

/**
 * `persist` is handed out before `cachedFields` exists, which works because it is hoisted and
 * reads that constant only when called. Neither composable may call it while it is being set up,
 * or the access would throw.
 */
export function provideBankManager(): BankManager {
  const lastRefreshAt = ref(0)
  const bands = useBands(persist)
  const serverBank = useServerBank(bands)
  const list = useQuestionList(bands, serverBank, persist)
  const cachedFields = { ...bands.cachedFields, ...list.cachedFields, lastRefreshAt }

  function persist(): void {
    // The time is itself one of the cached fields, so it has to be set before they are written.
    lastRefreshAt.value = Date.now()
    persistAdminPageCacheFields(cachedFields, PAGE_KEY)
  }

  // Restoring comes before `init`, because the freshness check would otherwise judge the initial 0
  // instead of the stored time.
  restoreAdminPageCacheFields(cachedFields, PAGE_KEY)
  void bands.init({ isFresh: !isAdminPageCacheStale(lastRefreshAt.value) })

  const manager = { bands, serverBank, list, feedback: useCardFeedback() }
  provide(MANAGER, manager)
  return manager
}

/**
 * Works only in a component below the one that called `provideBankManager`. Anywhere else `inject`
 * finds nothing, and the `!` merely hides the undefined from the type checker.
 */
export function useBankManager(): BankManager {
  return inject(MANAGER)!
}
