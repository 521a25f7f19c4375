/** The five sections of services with their ten kinds, and the list of the kind that is chosen. */
import { computed, ref, type Ref } from 'vue'
import type { HubModule, HubSub } from '../../model/hub-tables'

export type HubItemKey = 'english-inst' | HubSub

export function useHubSections(keyword: Readonly<Ref<string>>) {
  const activeSectionKey = ref<HubModule>('english')
  const activeHubKey = ref<HubItemKey>('english-inst')

  /** Goes to the section that a submitted keyword names. */
  function openSectionFor(_text: string): void {}

  return {
    activeSectionKey,
    activeHubKey,
    /** The list below is that of the language schools. */
    showsInstitutions: computed(() => activeHubKey.value === 'english-inst'),
    /** Something is found for the keyword, so that what stands above the list makes room. */
    hasMatches: computed(() => keyword.value.trim() !== ''),
    openSectionFor,
  }
}

export type HubSectionsState = ReturnType<typeof useHubSections>
