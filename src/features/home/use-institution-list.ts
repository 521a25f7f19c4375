/** The language schools of the home page: what is known of them at once, searched, sorted, as many as are needed. */
import { computed, ref, shallowRef, watch, type Ref } from 'vue'
import type { InstitutionRecord } from '@/model/institution/institution'
import { whenIdle } from '@/phone/device/idle'
import { usePage } from '@/phone/pages'
import {
  keepFirstHomeInstitutions,
  readFirstHomeInstitutions,
  readHomeInstitutions,
} from '@/records/institutions/home-list'
import { isNamed } from './hub-sections'
import { holdPlaces, searchInstitutions, sortInstitutions, type InstitutionSort } from './institution-order'

/** They fill a screen. */
const FIRST = 2
/** The next start begins with them. The others follow from the server, or from the phone when that takes long. */
const KEPT = 6
/** Pixels that a thumb moves a page by without meaning to. */
const AT_TOP = 12

/** `isCovered` tells whether a school lies over the list. */
export function useInstitutionList(keyword: Readonly<Ref<string>>, isCovered: () => boolean) {
  const { scroller } = usePage()
  const rows = shallowRef<readonly InstitutionRecord[]>(readFirstHomeInstitutions())
  /** False while `rows` may be the first schools alone. */
  const isWhole = ref(false)
  const sort = ref<InstitutionSort>('smart')
  const room = ref(FIRST)
  /** The cards that keep their places, by their ids. */
  const held = shallowRef<readonly InstitutionRecord['id'][]>([])

  const ordered = computed(() => holdPlaces(sortInstitutions(rows.value, sort.value), held.value))
  const matches = computed(() => searchInstitutions(ordered.value, keyword.value))
  const found = computed(() =>
    matches.value.length === 0 && isNamed('english-inst', keyword.value) ? ordered.value : matches.value,
  )
  const shown = computed(() => found.value.slice(0, room.value))

  /** For whoever can't wait for the server. */
  async function readAll(): Promise<void> {
    if (isWhole.value) return
    const kept = await readHomeInstitutions()
    if (!isWhole.value && kept.length > 0) take(kept)
  }

  /** From the top again, in the order that is due. */
  function begin(): void {
    void readAll()
    held.value = []
    room.value = FIRST
  }
  watch([keyword, sort], begin, { flush: 'sync' })

  /** What comes in by itself leaves the cards where they are while somebody reads them. */
  function renew(fresh: readonly InstitutionRecord[]): void {
    held.value = isRead() ? shown.value.map(({ id }) => id) : []
    rows.value = fresh
  }

  const isRead = () => isCovered() || (scroller.value?.scrollTop ?? 0) > AT_TOP

  /** The whole list. */
  function take(fresh: readonly InstitutionRecord[]): void {
    isWhole.value = true
    renew(fresh)
    const first = ordered.value.slice(0, KEPT)
    if (sort.value === 'smart' && !isRead()) whenIdle(() => keepFirstHomeInstitutions(first))
  }

  /** One card at a time: several at once would hold up the finger that scrolls. */
  function showMore(): void {
    if (room.value < found.value.length) room.value++
  }

  return {
    /** All schools, in no order. */
    rows,
    isWhole,
    /** Those that match the keyword, in their order; all of them when it names the list itself. */
    found,
    hasMatches: computed(() => matches.value.length > 0),
    /** Those of them that have a card on the screen. */
    shown,
    sort,
    begin,
    renew,
    take,
    readAll,
    showMore,
  }
}

export type InstitutionListState = ReturnType<typeof useInstitutionList>
