import { usePageTimers } from '@/phone/pages'

/** A finger that stays on an element: `<button v-on="hold.listeners" @click="hold.unlessHeld(act)">`. */
export function useHold(ms: number, onHold: () => unknown) {
  const { later } = usePageTimers()
  let cancel = () => {}
  let hasFired = false

  function start(): void {
    cancel()
    hasFired = false
    cancel = later(() => {
      hasFired = true
      onHold()
    }, ms)
  }

  const stop = () => cancel()
  const contextmenu = (event: Event) => event.preventDefault()
  // Lifting the finger would count as a tap on whatever the hold has opened, and close it again.
  const touchend = (event: Event) => hasFired && event.cancelable && event.preventDefault()

  return {
    listeners: { pointerdown: start, pointerup: stop, pointercancel: stop, pointerleave: stop, contextmenu, touchend },
    /** The tap that ends a hold does nothing. */
    unlessHeld(onTap: () => unknown): void {
      if (!hasFired) onTap()
      hasFired = false
    },
  }
}
