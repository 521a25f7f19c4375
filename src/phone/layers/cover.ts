import { watch, type Ref } from 'vue'
import { whenDrawn } from '../device/idle'

/**
 * For a layer that slides over a whole page: while it is open, keys and screen readers stay in it and don't get to what
 * lies `beneath`. Not by `inert`, for which the browser would style everything beneath anew.
 */
export function coverBeneath(
  layer: Readonly<Ref<HTMLElement | null>>,
  isOpen: () => boolean,
  beneath: (layer: HTMLElement) => readonly Element[],
): void {
  watch(
    isOpen,
    async (open, _, onCleanup) => {
      const panel = layer.value
      if (!open || !panel) return
      const focusedBefore = document.activeElement
      const enter = () => moveFocus(panel)
      let covered: readonly Element[] = []
      let isOver = false
      onCleanup(() => {
        isOver = true
        whenDrawn(() => {
          for (const each of covered) {
            each.removeAttribute('aria-hidden')
            each.removeEventListener('focusin', enter)
          }
          if (covered.length === 0 || !isFocusWithin([panel])) return
          panel.blur()
          moveFocus(focusedBefore)
        })
      })
      // Moving the focus makes the browser lay out the page, which would hold up the layer on its way.
      await Promise.allSettled(panel.getAnimations().map(({ finished }) => finished))
      if (isOver) return
      covered = beneath(panel)
      if (isFocusWithin(covered)) enter()
      for (const each of covered) {
        each.setAttribute('aria-hidden', 'true')
        each.addEventListener('focusin', enter)
      }
    },
    { flush: 'post', immediate: true },
  )
}

/** Or nowhere. A sheet that has opened meanwhile keeps it. */
function isFocusWithin(elements: readonly Element[]): boolean {
  const focused = document.activeElement ?? document.body
  return focused === document.body || elements.some(element => element.contains(focused))
}

function moveFocus(element: Element | null): void {
  if (element instanceof HTMLElement) element.focus({ preventScroll: true })
}
