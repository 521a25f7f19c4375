/** The language schools of the home page: stored ones first, searched, sorted, and given cards as the list scrolls. */
import { computed, ref, shallowRef, watch, type Ref } from 'vue'
import { mapInSteps } from '@/base/steps'
import {
  holdPlaces,
  SCHOOLS_AT_TOP,
  scoreOf,
  sortInstitutions,
  type InstitutionSort,
} from '@/model/institution/home/home-order'
import type { InstitutionRecord } from '@/model/institution/institution'
import { whenIdle } from '@/phone/device/idle'
import { usePage } from '@/phone/pages'
import {
  keepFirstHomeInstitutions,
  readFirstHomeInstitutions,
  readHomeInstitutions,
} from '@/records/institutions/home-list'
import { isKeywordOf, isLabelOf } from '../hub/hub-sections'
import { searchInstitutions } from '../search/school-words'

const CARDS_ON_FIRST_SCREEN = 2
/** A scroll this short is taken for an accident of the thumb. */
const SCROLL_TOLERANCE_PX = 12

/** `isCovered` tells whether a school lies over the list. */
export function useInstitutionList(keyword: Readonly<Ref<string>>, isCovered: () => boolean) {
  const { scroller } = usePage()
  const rows = shallowRef<readonly InstitutionRecord[]>(readFirstHomeInstitutions())
  /** False while `rows` may hold only the schools at the top. */
  const hasAllRows = ref(false)
  const sort = ref<InstitutionSort>('smart')
  const cardLimit = ref(CARDS_ON_FIRST_SCREEN)
  /** Cards that stay in place although new data would sort them differently. */
  const pinnedIds = shallowRef<readonly InstitutionRecord['id'][]>([])

  const ordered = computed(() => {
    // Those at the top come in this order, and a start has no time to lose.
    const isSorted = !hasAllRows.value && sort.value === 'smart'
    return holdPlaces(isSorted ? rows.value : sortInstitutions(rows.value, sort.value), pinnedIds.value)
  })
  const isLabel = computed(() => isLabelOf('english-inst', keyword.value))
  const matches = computed(() => (isLabel.value ? [] : searchInstitutions(ordered.value, keyword.value)))
  const showsAll = computed(
    () => isLabel.value || (matches.value.length === 0 && isKeywordOf('english-inst', keyword.value)),
  )
  const found = computed(() => (showsAll.value ? ordered.value : matches.value))

  /** What brings all rows, while it is under way. */
  let load: Promise<void> | undefined
  const noteLoad = (promise: Promise<void>) => void (load = promise)

  async function hasMatchesFor(text: string): Promise<boolean> {
    await readStoredRows()
    if (!hasAllRows.value) await load
    return searchInstitutions(rows.value, text).length > 0
  }
  const shown = computed(() => found.value.slice(0, cardLimit.value))

  /** Falls back on the stored list while the server has not answered. */
  async function readStoredRows(): Promise<void> {
    if (hasAllRows.value) return
    const stored = await readHomeInstitutions()
    await mapInSteps(stored, scoreOf)
    if (!hasAllRows.value && stored.length > 0) replaceAllRows(stored)
  }

  /** Back to the first cards, freshly sorted. */
  function resetToTop(): void {
    void readStoredRows()
    pinnedIds.value = []
    cardLimit.value = CARDS_ON_FIRST_SCREEN
  }
  watch([keyword, sort], resetToTop, { flush: 'sync' })

  /** Cards keep their places while somebody reads the list, so that nothing jumps. */
  function updateRows(fresh: readonly InstitutionRecord[]): void {
    // With nothing to read yet, to look how far the page is scrolled would have it laid out only for that.
    pinnedIds.value = shown.value.length > 0 && isBeingRead() ? shown.value.map(({ id }) => id) : []
    rows.value = fresh
  }

  const isBeingRead = () => isCovered() || (scroller.value?.scrollTop ?? 0) > SCROLL_TOLERANCE_PX

  function replaceAllRows(fresh: readonly InstitutionRecord[]): void {
    hasAllRows.value = true
    updateRows(fresh)
    const first = ordered.value.slice(0, SCHOOLS_AT_TOP)
    if (sort.value === 'smart' && !isBeingRead()) whenIdle(() => keepFirstHomeInstitutions(first))
  }

  /** One card at a time: several at once would hold up the finger that scrolls. */
  function showMore(): void {
    if (cardLimit.value < found.value.length) cardLimit.value++
  }

  return {
    /** All schools, in no order. */
    rows,
    hasAllRows,
    /** Those that match the keyword, in their order; all of them when it is the list's own label. */
    found,
    hasMatches: computed(() => matches.value.length > 0),
    hasMatchesFor,
    noteLoad,
    /** Those of them that have a card on the screen. */
    shown,
    sort,
    resetToTop,
    updateRows,
    replaceAllRows,
    readStoredRows,
    showMore,
  }
}

export type InstitutionListState = ReturnType<typeof useInstitutionList>
