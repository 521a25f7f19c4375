/** One search for all sections. While somebody types, the open list follows; a submitted text is looked for everywhere. */
import { computed, ref, type Ref } from 'vue'
import { latestOnly } from '@/base/latest'
import { t } from '@/locale/lookup'
import { showToast } from '@/phone/layers/feedback'
import { usePage } from '@/phone/pages'
import { findNamedKinds, HUB_KINDS, isKeywordOf, isLabelOf, type HubItemKey } from '../hub/hub-sections'
import type { HubSectionsState } from '../hub/use-hub-sections'
import type { InstitutionListState } from '../institutions/use-institution-list'
import type { ListRefreshState } from '../institutions/use-list-refresh'

const ALL_KINDS = HUB_KINDS.map(({ key }) => key)

export function useHomeSearch(
  keyword: Readonly<Ref<string>>,
  hub: HubSectionsState,
  schools: InstitutionListState,
  news: ListRefreshState,
) {
  const { scroller } = usePage()
  const { activeHubKey } = hub
  const latest = latestOnly()
  const isLooking = ref(false)
  /** For this text there is nothing in any section. */
  const missedText = ref('')

  async function firstWithMatches(kinds: readonly HubItemKey[], text: string): Promise<HubItemKey | undefined> {
    const has = (key: HubItemKey) =>
      key === 'english-inst' ? schools.hasMatchesFor(text) : hub.hasMatchesIn(key, text)
    const found = await Promise.all(kinds.map(has))
    return kinds[found.indexOf(true)]
  }

  /** A school may have been published since the list was loaded. */
  async function findNewSchool(text: string): Promise<HubItemKey | undefined> {
    await news.refresh()
    return firstWithMatches(['english-inst'], text)
  }

  /** Opens the kind that `find` gives, unless the person has typed or opened something else meanwhile. */
  async function openFound(find: (text: string, openKind: HubItemKey) => Promise<HubItemKey | undefined>) {
    const isLatest = latest.begin()
    const text = keyword.value
    const openKind = activeHubKey.value
    isLooking.value = true
    const kind = await find(text, openKind)
    if (!isLatest()) return false
    isLooking.value = false
    if (keyword.value !== text || activeHubKey.value !== openKind) return false
    if (kind && kind !== openKind) {
      activeHubKey.value = kind
      scroller.value?.scrollTo({ top: 0 })
    }
    return !kind
  }

  /** What the text names and what is open come first. The other sections are loaded only when there is nothing in those. */
  async function submit(): Promise<void> {
    const isMissed = await openFound(async (text, openKind) => {
      const kinds = findNamedKinds(text).map(({ key }) => key)
      const named = kinds.includes(openKind) ? [openKind, ...kinds] : kinds
      return (
        named.find(key => isLabelOf(key, text)) ??
        (await firstWithMatches([...named, openKind], text)) ??
        named.find(key => isKeywordOf(key, text)) ??
        (await firstWithMatches(ALL_KINDS, text)) ??
        findNewSchool(text)
      )
    })
    if (isMissed) missedText.value = keyword.value
  }

  /** Goes on to the next section in which there is something. */
  async function findMore(): Promise<void> {
    const isMissed = await openFound((text, openKind) => {
      const at = ALL_KINDS.indexOf(openKind)
      return firstWithMatches([...ALL_KINDS.slice(at + 1), ...ALL_KINDS.slice(0, at)], text)
    })
    if (isMissed) showToast(t('home.searchNoMore'))
  }

  return {
    isLooking,
    isMissed: computed(() => missedText.value !== '' && missedText.value === keyword.value),
    submit,
    findMore,
  }
}

export type HomeSearch = ReturnType<typeof useHomeSearch>
