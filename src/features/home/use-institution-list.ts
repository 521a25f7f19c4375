/** The language schools of the home page: what is known of them at once, searched, sorted, a page at a time. */
import { computed, shallowRef, type Ref } from 'vue'
import type { InstitutionRecord } from '../../model/institution'
import { loadHomeInstitutions, readHomeInstitutions } from '../../records/home-list'

const PAGE_SIZE = 8

export function useInstitutionList(keyword: Readonly<Ref<string>>) {
  const rows = shallowRef<readonly InstitutionRecord[]>(readHomeInstitutions())
  void loadHomeInstitutions(rows.value).then(fresh => (rows.value = fresh))

  const found = computed(() => rows.value.filter(row => (row.name ?? '').includes(keyword.value.trim())))

  return {
    /** All schools, in no order. */
    rows,
    /** Those that match the keyword, in their order. */
    found,
    /** Those of them that have a card on the screen. */
    shown: computed(() => found.value.slice(0, PAGE_SIZE)),
  }
}

export type InstitutionListState = ReturnType<typeof useInstitutionList>
