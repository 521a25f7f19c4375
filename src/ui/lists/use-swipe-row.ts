import { computed, onScopeDispose, ref } from 'vue'
import { clamp } from '@/base/numbers'

/** Up to here a finger has not said yet where it goes (pixels). */
const SLACK = 8

let closeOpenRow: (() => void) | undefined

/** Closes the one row that is open, if any. */
export function closeSwipeRow(): void {
  closeOpenRow?.()
}

/**
 * A row that a finger or a mouse pulls to the left, off the actions under it; touching another row closes it again.
 * `width` gives the actions' width in pixels. `onOpenChange` hears when it has opened or closed for good. A row opens
 * when it is pulled further than `openingShare` of that width.
 */
export function useSwipeRow(width: () => number, onOpenChange?: (open: boolean) => void, openingShare = 0.45) {
  const offset = ref(0)
  const dragging = ref(false)
  const opened = ref(false)
  let start = { x: 0, y: 0, offset: 0 }
  let isAcross = false

  const close = () => settle(false)

  function settle(open: boolean): void {
    dragging.value = false
    offset.value = open ? -width() : 0
    if (open === opened.value) return
    opened.value = open
    closeOpenRow = open ? close : undefined
    onOpenChange?.(open)
  }

  function begin({ clientX: x, clientY: y }: Touch | MouseEvent): void {
    if (!opened.value) closeSwipeRow()
    start = { x, y, offset: offset.value }
    dragging.value = true
    isAcross = false
  }

  function follow({ clientX, clientY }: Touch | MouseEvent): void {
    if (!dragging.value) return
    const [across, down] = [clientX - start.x, clientY - start.y]
    isAcross ||= Math.abs(across) > SLACK && Math.abs(across) > Math.abs(down)
    if (isAcross) offset.value = clamp(start.offset + across, -width(), 0)
    else if (Math.abs(down) > SLACK) close()
  }

  function touchmove(event: TouchEvent): void {
    follow(event.touches[0]!)
    if (dragging.value && isAcross) event.preventDefault()
  }

  function end(): void {
    if (dragging.value) settle(-offset.value > width() * openingShare)
  }

  onScopeDispose(() => opened.value && (closeOpenRow = undefined))

  return {
    offset,
    dragging,
    opened,
    /** Whether the actions can be tapped. */
    isUncovered: computed(() => opened.value || offset.value < -SLACK),
    close,
    toggle: () => settle(!opened.value),
    touches: {
      touchstart: ({ touches }: TouchEvent) => begin(touches[0]!),
      touchmove,
      touchend: end,
      touchcancel: end,
      mousedown: begin,
      // The menu of a right click, and marked text that is dragged away, keep the release to themselves.
      mousemove(event: MouseEvent): void {
        if (event.buttons !== 1) return end()
        follow(event)
        // Else the words under the mouse were marked. In a row that doesn't move, they may be.
        if (dragging.value && offset.value) getSelection()?.removeAllRanges()
      },
      dragstart: (event: DragEvent) => event.preventDefault(),
      mouseup: end,
      mouseleave: end,
      // Dragging with a mouse ends in a click, which is none.
      clickCapture: (event: MouseEvent) => isAcross && event.detail > 0 && event.stopPropagation(),
    },
  }
}
