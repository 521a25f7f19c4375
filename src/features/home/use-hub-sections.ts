/** Which section of the home page is open, with which of its two kinds, and the list of that one. */
import { computed, ref, type Ref } from 'vue'
import { findNamedKind, findNamedSection, HUB_SECTIONS, type HubItemKey, type HubSection } from './hub-sections'
import { useHubItems } from './use-hub-items'

export function useHubSections(keyword: Readonly<Ref<string>>) {
  const activeHubKey = ref<HubItemKey>('english-inst')
  const activeSection = computed(() =>
    HUB_SECTIONS.find(({ kinds }) => kinds.some(({ key }) => key === activeHubKey.value))!,
  )

  /** Begins with its first kind; the open one stays as it is. */
  function openSection(section: HubSection): void {
    if (section !== activeSection.value) activeHubKey.value = section.kinds[0].key
  }

  /** Goes where a submitted keyword leads. */
  function openSectionFor(text: string): void {
    const kind = findNamedKind(text)
    const section = findNamedSection(text)
    if (kind) activeHubKey.value = kind.key
    else if (section) openSection(section)
  }

  return {
    activeHubKey,
    activeSection,
    openSection,
    openSectionFor,
    /** The list below is that of the language schools. */
    showsInstitutions: computed(() => activeHubKey.value === 'english-inst'),
    ...useHubItems(activeHubKey, keyword),
  }
}

export type HubSectionsState = ReturnType<typeof useHubSections>
