/** The rooms, trips, trainers, ... of the chosen kind: loaded, searched, a page at a time. */
import { computed, ref, watch, type Ref } from 'vue'
import { hasEachWord } from '@/base/text'
import { getAppLocale } from '@/locale/lookup'
import { reuseSignedMediaUrlsInList } from '@/media/cache/record-media'
import type { HubAppOptions } from '@/model/hub/hub-answers'
import type { HubItem } from '@/model/hub/hub-items'
import { HUB_SUB_MODULES } from '@/model/hub/hub-tables'
import { onPageShow } from '@/phone/pages'
import { fetchPublicHubItems } from '@/records/hub/hub-calls'
import { fetchPublicHubAppOptions } from '@/records/hub/hub-options'
import { decideListMediaRefresh, renewMediaSignaturesInObjects } from '@/records/list-refresh'
import { useLoader } from '@/ui/use-loader'
import { isKeywordOf, isLabelOf, type HubItemKey } from './hub-sections'

const PAGE_SIZE = 8

/** The code of the cards comes with the first list of them: a start has none to show. */
export const loadHubListCard = () => import('@/ui/cards/HubListCard.vue')
let cardCode: typeof import('./hub-cards')

interface LoadedKind {
  items: readonly HubItem[]
  options: HubAppOptions
  loadedAt: number
}

/** The words of each item, made when a list is first searched. */
const wordsOfLists = new WeakMap<LoadedKind, readonly string[]>()

function matchesAt(list: LoadedKind, at: number, keyword: string): boolean {
  const words = wordsOfLists.get(list) ?? list.items.map(item => cardCode.hubCardWords(item, list.options))
  wordsOfLists.set(list, words)
  return hasEachWord(words[at]!, keyword)
}

export function useHubItems(kind: Readonly<Ref<HubItemKey>>, keyword: Readonly<Ref<string>>) {
  /** Whoever comes back to a kind finds its list as it was, until the new one is there. */
  const loadedKinds = new Map<HubItemKey, LoadedKind | null>()
  const { data, state, hasFailed, refresh } = useLoader(() => fetchKind(), {
    key: () => kind.value,
    cached: () => loadedKinds.get(kind.value),
    onLoaded: list => loadedKinds.set(kind.value, list),
    failureToast: () => '',
    isPublic: true,
  })

  /** Null for the schools, which have a list of their own. */
  async function fetchKind(key = kind.value): Promise<LoadedKind | null> {
    const source = HUB_SUB_MODULES[key]
    if (!source) return null
    const [fresh, options, code] = await Promise.all([
      fetchPublicHubItems(source.module, source.sub),
      fetchPublicHubAppOptions(source.module),
      import('./hub-cards'),
      loadHubListCard(),
    ])
    cardCode = code
    return { items: reuseSignedMediaUrlsInList(fresh, loadedKinds.get(key)?.items), options, loadedAt: Date.now() }
  }

  onPageShow(async () => {
    const list = data.value
    const decision = decideListMediaRefresh({ hasData: Boolean(list?.items.length), lastRefreshAt: list?.loadedAt })
    if (decision === 'initial' || decision === 'refresh') return refresh()
    if (decision !== 'renew' || !list) return
    const { objects } = await renewMediaSignaturesInObjects(list.items).catch(() => ({ objects: [] }))
    if (objects.length === 0 || data.value !== list) return
    data.value = { ...list, items: objects }
    loadedKinds.set(kind.value, data.value)
  })

  const cards = computed(() => {
    const list = data.value
    return list?.items.map((item, index) => cardCode.buildLocalHubCard(item, index, getAppLocale(), list.options)) ?? []
  })
  const isSearch = computed(() => keyword.value.trim() !== '')
  const matches = computed(() => {
    const list = isSearch.value && !isLabelOf(kind.value, keyword.value) ? data.value : undefined
    return list ? cards.value.filter((_, at) => matchesAt(list, at, keyword.value)) : []
  })
  const showsAll = computed(
    () =>
      !isSearch.value ||
      isLabelOf(kind.value, keyword.value) ||
      (matches.value.length === 0 && isKeywordOf(kind.value, keyword.value)),
  )
  const found = computed(() => (showsAll.value ? cards.value : matches.value))

  /** Loads the kind unless somebody has been there. */
  async function hasMatchesIn(key: HubItemKey, text: string): Promise<boolean> {
    const list = loadedKinds.get(key) ?? (await fetchKind(key).catch(() => null))
    if (list && !loadedKinds.has(key)) loadedKinds.set(key, list)
    return Boolean(list?.items.some((_, at) => matchesAt(list, at, text)))
  }

  const cardLimit = ref(PAGE_SIZE)
  watch([kind, keyword], () => (cardLimit.value = PAGE_SIZE), { flush: 'sync' })

  return {
    found,
    /** Those of them that have a card on the screen. */
    shown: computed(() => found.value.slice(0, cardLimit.value)),
    showMore: () => (cardLimit.value += PAGE_SIZE),
    isSearch,
    /** Something is found for the keyword, so the list moves up into view. */
    hasMatches: computed(() => matches.value.length > 0),
    hasMatchesIn,
    state,
    hasFailed,
    refresh,
  }
}
