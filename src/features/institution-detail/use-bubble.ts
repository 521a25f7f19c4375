import { ref, watch, type ShallowRef } from 'vue'
import { useInstitutionDetail } from './detail-context'

/**
 * Whether a bubble over the page is open. It closes when the page is tapped beside `box`, which holds the bubble and its
 * button, when the page has moved by more than `reach` pixels, and when the school leaves.
 */
export function useBubble(box: Readonly<ShallowRef<HTMLElement | null>>, reach = 10) {
  const { isActive } = useInstitutionDetail()
  const isOpen = ref(false)
  const close = () => (isOpen.value = false)
  watch(isActive, close)

  watch(isOpen, (open, _, onCleanup) => {
    const page = box.value?.closest('.page-scroll')
    if (!open || !page) return
    const top = page.scrollTop
    const ended = new AbortController()
    const options = { signal: ended.signal, passive: true }
    page.addEventListener('scroll', () => Math.abs(page.scrollTop - top) > reach && close(), options)
    page.addEventListener('click', ({ target }) => box.value?.contains(target as Node) || close(), options)
    onCleanup(() => ended.abort())
  })

  return isOpen
}
