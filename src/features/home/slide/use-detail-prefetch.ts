/** Has the records of the schools that stand on the screen brought ahead, once a person has come to rest there. */
import { shallowRef, watch, type Ref } from 'vue'
import type { InstitutionRecord } from '@/model/institution/institution'
import { onPageScroll, usePage, usePageTimers } from '@/phone/pages'
import type { InstitutionListState } from '../institutions/use-institution-list'

/** The start of the app comes first. */
const FIRST_MS = 2500
const AFTER_SCROLL_MS = 200
const AFTER_RETURN_MS = 400
/** About those on the screen and the next two. */
const CARDS = 5

/** Once it is loaded, which a start does without. */
let prefetch: typeof import('@/records/institutions/detail-prefetch') | undefined

export function useDetailPrefetch(list: InstitutionListState, isSchoolOpen: Readonly<Ref<boolean>>) {
  const { look, scroller } = usePage()
  const { later } = usePageTimers()
  let cancel = () => {}
  const near = shallowRef<readonly InstitutionRecord[]>([])

  function plan(ms: number): void {
    cancel()
    cancel = later(async () => {
      near.value = nearRows()
      // Without network its code may be missing, and there is nothing to fetch.
      prefetch ??= await import('@/records/institutions/detail-prefetch').catch(() => undefined)
      if (isAway()) return
      // Another page may have left it stopped.
      prefetch?.resumeDetailPrefetch()
      prefetch?.queueDetailPrefetch(near.value)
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

  const isAway = () => isSchoolOpen.value || !look.front

  onPageScroll(() => !isSchoolOpen.value && plan(AFTER_SCROLL_MS))
  watch(isAway, away => {
    if (!away) return plan(AFTER_RETURN_MS)
    cancel()
    prefetch?.stopDetailPrefetch()
  })
  watch(list.shown, () => plan(near.value.length > 0 ? AFTER_SCROLL_MS : FIRST_MS), { immediate: true })

  return near
}
