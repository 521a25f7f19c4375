/** Which section of the home page is open, with which of its kinds, and the list of that one. */
import { computed, ref, type Ref } from 'vue'
import { HUB_SECTIONS, type HubItemKey, type HubSection } from './hub-sections'
import { useHubItems } from './use-hub-items'

export function useHubSections(keyword: Readonly<Ref<string>>) {
  const activeHubKey = ref<HubItemKey>('english-inst')
  const activeSection = computed(() =>
    HUB_SECTIONS.find(({ kinds }) => kinds.some(({ key }) => key === activeHubKey.value))!,
  )

  const items = useHubItems(activeHubKey, keyword)

  /** The kind that is open already is loaded anew. */
  function openKind(key: HubItemKey): void {
    if (key === activeHubKey.value) void items.refresh()
    else activeHubKey.value = key
  }

  /** Begins with its first kind; the open section keeps its kind. */
  function openSection(section: HubSection): void {
    openKind(section === activeSection.value ? activeHubKey.value : section.kinds[0]!.key)
  }

  return {
    activeHubKey,
    activeSection,
    openKind,
    openSection,
    /** The list below is that of the language schools. */
    showsInstitutions: computed(() => activeHubKey.value === 'english-inst'),
    ...items,
  }
}

export type HubSectionsState = ReturnType<typeof useHubSections>
