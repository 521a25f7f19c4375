/** Has the records of the schools that stand on the screen brought ahead, once a person has come to rest there. */
import { shallowRef, watch, type Ref } from 'vue'
import type { InstitutionRecord } from '@/model/institution/institution'
import { onPageScroll, usePage, usePageTimers } from '@/phone/pages'
import { queueDetailPrefetch, resumeDetailPrefetch, stopDetailPrefetch } from '@/records/institutions/detail-prefetch'
import type { InstitutionListState } from '../institutions/use-institution-list'

/** The start of the app comes first. */
const FIRST_MS = 2500
const AFTER_SCROLL_MS = 200
const AFTER_RETURN_MS = 400
/** About those on the screen and the next two. */
const CARDS = 5

export function useDetailPrefetch(list: InstitutionListState, isSchoolOpen: Readonly<Ref<boolean>>) {
  const { look, scroller } = usePage()
  const { later } = usePageTimers()
  let cancel = () => {}
  const near = shallowRef<readonly InstitutionRecord[]>([])

  function plan(ms: number): void {
    cancel()
    cancel = later(() => {
      near.value = nearRows()
      queueDetailPrefetch(near.value)
    }, ms)
  }

  function nearRows() {
    const rows = list.shown.value
    const first = rows.findIndex(({ id }) => {
      const card = scroller.value?.querySelector(`#home-inst-${id}`)
      return card && card.getBoundingClientRect().bottom > 0
    })
    return first < 0 ? [] : rows.slice(first, first + CARDS)
  }

  onPageScroll(() => !isSchoolOpen.value && plan(AFTER_SCROLL_MS))
  watch(
    () => isSchoolOpen.value || !look.front,
    isAway => {
      if (isAway) {
        cancel()
        stopDetailPrefetch()
      } else {
        resumeDetailPrefetch()
        plan(AFTER_RETURN_MS)
      }
    },
    // An earlier home page may have left it stopped.
    { immediate: true },
  )
  watch(list.shown, () => plan(near.value.length > 0 ? AFTER_SCROLL_MS : FIRST_MS), { immediate: true })

  return near
}
