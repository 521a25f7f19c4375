import { ref, watch, type ShallowRef } from 'vue'
import { closeOnTapBeside } from '../layers/close-on-tap-beside'

/**
 * Whether a bubble over the page is open. It closes when the page is tapped beside `box`, which holds the bubble and its
 * button, when the page has moved by more than `reach` pixels, and when the page leaves.
 */
export function useBubble(box: Readonly<ShallowRef<HTMLElement | null>>, isActive: () => boolean, reach = 10) {
  const isOpen = ref(false)
  const close = () => (isOpen.value = false)
  watch(isActive, close)
  closeOnTapBeside(isOpen, () => box.value)

  watch(isOpen, (open, _, onCleanup) => {
    const page = box.value?.closest('.page-scroll')
    if (!open || !page) return
    const top = page.scrollTop
    const onScroll = () => Math.abs(page.scrollTop - top) > reach && close()
    page.addEventListener('scroll', onScroll, { passive: true })
    onCleanup(() => page.removeEventListener('scroll', onScroll))
  })

  return isOpen
}
