/** The language schools of the home page: what is known of them at once, searched, sorted, a page at a time. */
import { computed, ref, shallowRef, watch, type Ref } from 'vue'
import type { InstitutionRecord } from '../../model/institution'
import { usePage } from '../../phone/pages'
import { readHomeInstitutions } from '../../records/home-list'
import { holdPlaces, searchInstitutions, sortInstitutions, type InstitutionSort } from './institution-order'

const PAGE_SIZE = 8
/** Pixels that a thumb moves a page by without meaning to. */
const AT_TOP = 12

/** `isCovered` tells whether a school lies over the list. */
export function useInstitutionList(keyword: Readonly<Ref<string>>, isCovered: () => boolean) {
  const { scroller } = usePage()
  const rows = shallowRef<readonly InstitutionRecord[]>(readHomeInstitutions())
  const sort = ref<InstitutionSort>('smart')
  const room = ref(PAGE_SIZE)
  /** The cards that keep their places, by their ids. */
  const held = shallowRef<readonly InstitutionRecord['id'][]>([])

  const ordered = computed(() => holdPlaces(sortInstitutions(rows.value, sort.value), held.value))
  const found = computed(() => searchInstitutions(ordered.value, keyword.value))
  const shown = computed(() => found.value.slice(0, room.value))

  function begin(): void {
    held.value = []
    room.value = PAGE_SIZE
  }
  watch([keyword, sort], begin, { flush: 'sync' })

  /** What comes in by itself leaves the cards where they are while somebody reads them. */
  function take(fresh: readonly InstitutionRecord[]): void {
    const isRead = isCovered() || (scroller.value?.scrollTop ?? 0) > AT_TOP
    held.value = isRead ? shown.value.map(({ id }) => id) : []
    rows.value = fresh
  }

  return {
    /** All schools, in no order. */
    rows,
    /** Those that match the keyword, in their order. */
    found,
    /** Those of them that have a card on the screen. */
    shown,
    sort,
    begin,
    take,
    showMore: () => (room.value = Math.min(room.value + PAGE_SIZE, Math.max(found.value.length, PAGE_SIZE))),
  }
}

export type InstitutionListState = ReturnType<typeof useInstitutionList>
