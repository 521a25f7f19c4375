import { computed, nextTick, ref, shallowRef, watch } from 'vue'
import { t } from '@/locale/lookup'
import { MOST_INBOX_ENTRIES, type CsInboxItem, type InboxCounts, type InboxTab } from '@/model/chat/inbox-answers'
import { whenIdle } from '@/phone/device/idle'
import { fetchMerchantInstitutions } from '@/records/institutions/institution-calls'
import { wordsOf } from '@/ui/use-action'
import { useLoader, type LoadState } from '@/ui/use-loader'
import { fetchAgentInbox, fetchAgentInboxCounts } from '../inbox-calls'
import { loadCachedAgentInbox, loadLastAgentInboxCache, saveAgentInboxCache, type Inbox } from '../list-caches'
import type { Viewer } from '../viewer'

export type AgentInbox = ReturnType<typeof useInbox>

const PAGE_SIZE = 50

const NO_COUNTS: InboxCounts = { all: 0, new: 0, replied: 0, closed: 0, suspended: 0, blocked: 0 }

type Lists = Readonly<Partial<Record<'todayItems' | 'items' | 'historyItems', readonly CsInboxItem[]>>>

const entriesOf = ({ todayItems, items = [], historyItems = [] }: Lists) => [...(todayItems ?? items), ...historyItems]

/** The platform's inbox by status tab, or a merchant's by institution. For everybody else it stays empty. */
export function useInbox({ uid, isPlatformAgent, isMerchant }: Viewer) {
  const tab = ref<InboxTab>('all')
  /** 0 for the platform, and for a merchant until their institutions are known. */
  const institutionId = ref(0)
  const counts = shallowRef(NO_COUNTS)
  /** So many entries are loaded, the newest first. */
  const entryLimit = ref(PAGE_SIZE)
  watch([tab, institutionId], () => (entryLimit.value = PAGE_SIZE), { flush: 'sync' })

  const institutions = useLoader(async () => (await fetchMerchantInstitutions()).list ?? [], {
    onLoaded: list => {
      if (list.length && !isOwn(institutionId.value)) institutionId.value = list[0]!.id
    },
  })
  const isOwn = (id: number) => Boolean(institutions.data.value?.some(institution => institution.id === id))
  const isChosen = computed(() => isPlatformAgent || institutionId.value > 0)

  const loader = useLoader(fetchInbox, {
    key: () => [institutionId.value, tab.value],
    cached: () => {
      if (isChosen.value) return loadCachedAgentInbox(uid, institutionId.value, tab.value)
      return isMerchant ? loadLastAgentInboxCache(uid) : undefined
    },
    failureToast: (error): string => (entries.value.length ? '' : wordsOf(error) || t('msg.loadInboxFailed')),
  })
  const { data: lists, isLoading } = loader
  const entries = computed(() => entriesOf(lists.value ?? {}))
  watch(lists, inbox => (counts.value = { ...counts.value, ...inbox?.counts }), { immediate: true })

  /** An answer is cached also when its tab or institution has been left meanwhile. */
  async function fetchInbox(): Promise<Inbox> {
    const [askedTab, askedId] = [tab.value, institutionId.value]
    const answer = await fetchAgentInbox(askedTab, askedId, entryLimit.value)
    const inbox = {
      todayItems: answer.todayItems ?? answer.items ?? [],
      historyItems: answer.historyItems ?? [],
      counts: answer.counts ?? (await fetchAgentInboxCounts(askedId).catch(() => undefined))?.counts,
    }
    // Writing a long one would hold up the rows.
    whenIdle(() => saveAgentInboxCache(uid, askedId, askedTab, inbox))
    return inbox
  }

  // Poll, socket and pushes often ask at once. However many ask during a load, one more follows it.
  let needsReload = false
  watch(isLoading, () => {
    if (isLoading.value || !needsReload) return
    needsReload = false
    void loader.refresh()
  })

  async function request(run: () => Promise<boolean>): Promise<void> {
    if (!isChosen.value) {
      // Choosing the first of them starts its load.
      if (isMerchant && !institutions.isLoading.value) await institutions.refresh()
    } else if (isLoading.value) needsReload = true
    else await run()
  }

  const hasMore = computed(
    () => entryLimit.value < MOST_INBOX_ENTRIES && counts.value[tab.value] > entries.value.length,
  )

  async function showMore(count = entryLimit.value + PAGE_SIZE): Promise<void> {
    entryLimit.value = Math.min(count, MOST_INBOX_ENTRIES)
    await request(loader.refresh)
  }

  const refreshInstitutions = async () => isMerchant && institutions.refresh()

  /** A school may have come to this merchant since the last load. */
  async function learnInstitution(id: number): Promise<void> {
    if (id ? !isOwn(id) : !isChosen.value) await refreshInstitutions()
  }

  /** Waits until the inbox that holds a pushed conversation is loaded. */
  async function showInstitution(id: number): Promise<void> {
    await learnInstitution(id)
    if (isOwn(id)) institutionId.value = id
    await nextTick()
    if (isChosen.value) await loader.refresh()
  }

  /** Turns to the school that a found conversation is with: its inbox has it, and each school has replies of its own. */
  async function showInstitutionOf(conversationId: number): Promise<void> {
    const has = (inbox: Lists) => entriesOf(inbox).some(({ id }) => id === conversationId)
    if (!isMerchant || has(lists.value ?? {})) return
    const others = (institutions.data.value ?? []).filter(({ id }) => id !== institutionId.value)
    const inboxes = await Promise.all(others.map(({ id }) => fetchAgentInbox('all', id, MOST_INBOX_ENTRIES)))
    institutionId.value = others[inboxes.findIndex(has)]?.id ?? institutionId.value
  }

  return {
    tab,
    institutionId,
    institutions: computed(() => institutions.data.value ?? []),
    isChosen,
    lists,
    entries,
    counts,
    state: computed<LoadState>(() => (isChosen.value || lists.value ? loader : institutions).state.value),
    hasFailed: computed(() => loader.hasFailed.value || institutions.hasFailed.value),
    hasMore,
    showMore,
    /** For a search by name, which goes by what is loaded. */
    showAll: async () => hasMore.value && showMore(MOST_INBOX_ENTRIES),
    load: () => request(loader.load),
    refresh: () => request(loader.refresh),
    refreshInstitutions,
    learnInstitution,
    showInstitution,
    showInstitutionOf,
  }
}
