import type { Ref } from 'vue'

/** A pull of this share of the sheet's height closes it, and a flick of this speed (pixels a millisecond) at any height. */
const CLOSING_SHARE = 0.3
const CLOSING_SPEED = 0.5

/** Touch listeners by which a finger pulls a bottom sheet down. `close` runs when it was pulled far or fast enough. */
export function dragDownToClose(sheet: Readonly<Ref<HTMLElement | null>>, close: () => void) {
  let start = { x: 0, y: 0, time: 0 }
  /** Unknown until the first move shows whose gesture it is. */
  let pulling: boolean | undefined

  function touchstart(event: TouchEvent): void {
    const touch = event.touches[0]!
    start = { x: touch.clientX, y: touch.clientY, time: event.timeStamp }
    pulling = event.touches.length > 1 ? false : undefined
  }

  function touchmove(event: TouchEvent): void {
    const touch = event.touches[0]!
    const down = touch.clientY - start.y
    pulling ??= down > Math.abs(touch.clientX - start.x) && !isScrolled(event.target as Element, sheet.value!)
    if (!pulling) return
    event.preventDefault()
    sheet.value!.style.transition = 'none'
    sheet.value!.style.translate = `0 ${Math.max(0, down)}px`
  }

  function touchend(event: TouchEvent): void {
    if (!pulling) return
    pulling = false
    const { style, offsetHeight } = sheet.value!
    const down = event.changedTouches[0]!.clientY - start.y
    // Glides back to its place, while the way out, if there is one, takes it down.
    style.transition = ''
    style.translate = ''
    const speed = down / (event.timeStamp - start.time)
    if (event.type === 'touchend' && (down > offsetHeight * CLOSING_SHARE || speed > CLOSING_SPEED)) close()
  }

  return { touchstart, touchmove, touchend, touchcancel: touchend }
}

/** Whether something between `from` and `sheet` has been scrolled, so that pulling down scrolls it back first. */
function isScrolled(from: Element, sheet: Element): boolean {
  for (let at: Element | null = from; at && sheet.contains(at); at = at.parentElement) if (at.scrollTop > 0) return true
  return false
}
