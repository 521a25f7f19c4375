import { ref } from 'vue'
import type { Page } from './types'

/** Pixels that the page has to come down, at half the finger's pace. */
const ENOUGH = 56
const FURTHEST = 96

/** Touch listeners by which a finger pulls a page down at its top, so that it loads anew. */
export function pullDownToRefresh({ look, hooks }: Page) {
  /** How far the page is down now. */
  const pulled = ref(0)
  let start = { x: 0, y: 0 }
  /** Unknown until the first move shows whose gesture it is. */
  let pulling: boolean | undefined

  function touchstart(event: TouchEvent): void {
    const touch = event.touches[0]!
    start = { x: touch.clientX, y: touch.clientY }
    // A list inside the page may scroll by itself.
    const isAtTop = event.composedPath().every(each => !(each instanceof Element) || each.scrollTop <= 0)
    // An enlarged page moves under the finger.
    const isEnlarged = (globalThis.visualViewport?.scale ?? 1) > 1
    const isFree = event.touches.length === 1 && !look.refreshing && isAtTop && !isEnlarged
    pulling = isFree ? undefined : false
  }

  function touchmove(event: TouchEvent): void {
    const touch = event.touches[0]!
    const down = touch.clientY - start.y
    pulling ??= down > Math.abs(touch.clientX - start.x)
    if (!pulling) return
    event.preventDefault()
    pulled.value = Math.min(Math.max(0, down / 2), FURTHEST)
  }

  function touchend({ type }: TouchEvent): void {
    const isEnough = type === 'touchend' && pulled.value >= ENOUGH
    pulled.value = 0
    if (!isEnough || hooks.pullDown.size === 0) return
    look.refreshing = true
    for (const hook of [...hooks.pullDown]) hook()
  }

  return { pulled, listeners: { touchstart, touchmove, touchend, touchcancel: touchend } }
}
