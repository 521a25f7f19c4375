import { computed, ref } from 'vue'
import { ADMIN_CONTENT_SECTIONS, getContentCategory } from '@/model/institution/content-sections'
import { isAdmin, isSportSupervisor, isSupervisor } from '@/session/current-role'
import type { StatusFilter } from './content-rows'

/** Which list the data page shows. Each kind of supervisor has one section, and can't leave it. */
export function useContentNav(start: { nav?: string; section?: string }) {
  const sections = computed(() => {
    const own = isSportSupervisor() ? 'sport' : isSupervisor() && 'english'
    return own ? [getContentCategory(own)] : ADMIN_CONTENT_SECTIONS
  })
  const chosenKey = ref(isSportSupervisor() ? '' : start.nav || getContentCategory(start.section).items[0]!.key)
  const isChosen = ({ key }: { key: string }) => key === chosenKey.value
  const section = computed(() => sections.value.find(({ items }) => items.some(isChosen)) ?? sections.value[0]!)
  const item = computed(() => section.value.items.find(isChosen) ?? section.value.items[0]!)

  const filters = computed<StatusFilter[]>(() =>
    isAdmin() ? ['all', 'pending', 'online', 'deleted'] : ['all', 'online'],
  )
  const chosenFilter = ref<StatusFilter>('all')
  const filter = computed({
    get: () => (filters.value.includes(chosenFilter.value) ? chosenFilter.value : 'all'),
    set: value => (chosenFilter.value = value),
  })

  function choose(key: string): void {
    chosenKey.value = key
    chosenFilter.value = 'all'
  }

  return { sections, section, item, filters, filter, choose }
}
