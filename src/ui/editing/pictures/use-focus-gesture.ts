import type { Ref } from 'vue'
import { normalizeFocusPoint, type FocusPoint } from '@/model/gallery/focus-point'
import { preventFling } from '../../prevent-fling'

interface Finger {
  x: number
  y: number
}

const distanceOf = (a: Finger, b: Finger) => Math.hypot(a.x - b.x, a.y - b.y)

/** Listeners for a frame in which one finger moves a picture and two zoom it. */
export function useFocusGesture(focus: Ref<FocusPoint>) {
  const fingers = new Map<number, Finger>()
  let frame: DOMRect
  let start: { fingers: Finger[]; focus: FocusPoint }

  /** Whenever a finger comes or goes, so that the picture doesn't jump. */
  function restart(): void {
    start = { fingers: [...fingers.values()], focus: focus.value }
  }

  function pointerdown(event: PointerEvent): void {
    const element = event.currentTarget as Element
    element.setPointerCapture(event.pointerId)
    if (event.isPrimary) {
      fingers.clear()
      frame = element.getBoundingClientRect()
    }
    fingers.set(event.pointerId, { x: event.clientX, y: event.clientY })
    restart()
  }

  function pointermove({ pointerId, clientX, clientY }: PointerEvent): void {
    if (!fingers.has(pointerId)) return
    fingers.set(pointerId, { x: clientX, y: clientY })
    const [first, second] = fingers.values()
    const [firstAtStart, secondAtStart] = start.fingers
    const { x, y, scale } = start.focus
    if (second && secondAtStart) {
      const distanceAtStart = distanceOf(firstAtStart!, secondAtStart)
      if (distanceAtStart < 1) return
      focus.value = normalizeFocusPoint({ x, y, scale: (scale * distanceOf(first!, second)) / distanceAtStart })
    } else {
      focus.value = normalizeFocusPoint({
        x: x - ((clientX - firstAtStart!.x) / frame.width) * 100,
        y: y - ((clientY - firstAtStart!.y) / frame.height) * 100,
        scale,
      })
    }
  }

  function pointerup({ pointerId }: PointerEvent): void {
    fingers.delete(pointerId)
    restart()
  }

  return {
    pointerdown,
    pointermove,
    pointerup,
    pointercancel: pointerup,
    touchmove: preventFling,
    // A mouse would take a marked picture away.
    dragstart: (event: Event) => event.preventDefault(),
  }
}
