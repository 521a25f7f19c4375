import { usePageTimers } from '@/phone/pages'

/** Pixels. Whoever goes further selects text. */
const SLACK = 12

/** A finger that stays on an element: `<button v-on="hold.listeners" @click="hold.unlessHeld(act)">`. */
export function useHold(ms: number, onHold: () => unknown) {
  const { later } = usePageTimers()
  let cancel = () => {}
  let hasFired = false
  let start = { x: 0, y: 0 }

  function pointerdown({ button, clientX: x, clientY: y }: PointerEvent): void {
    cancel()
    hasFired = false
    start = { x, y }
    if (button !== 0) return
    cancel = later(() => {
      hasFired = true
      onHold()
    }, ms)
  }

  function pointermove({ clientX, clientY }: PointerEvent): void {
    if (Math.hypot(clientX - start.x, clientY - start.y) > SLACK) cancel()
  }

  const stop = () => cancel()
  // The right button of a mouse offers to copy, and the menu may keep the release to itself.
  const contextmenu = (event: Event) =>
    (event as PointerEvent).pointerType === 'mouse' ? cancel() : event.preventDefault()
  // Lifting the finger would count as a tap on whatever the hold has opened, and close it again.
  const touchend = (event: Event) => hasFired && event.cancelable && event.preventDefault()

  return {
    listeners: {
      pointerdown,
      pointermove,
      pointerup: stop,
      pointercancel: stop,
      pointerleave: stop,
      contextmenu,
      touchend,
    },
    /** The tap that ends a hold does nothing. */
    unlessHeld(onTap: () => unknown): void {
      if (!hasFired) onTap()
      hasFired = false
    },
  }
}
