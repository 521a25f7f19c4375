/** What held each touched element when the touch began, the nearest first. */
const places = new WeakMap<EventTarget, EventTarget[]>()

function passOn(event: TouchEvent): void {
  const began = event.currentTarget as Element
  if (began.isConnected) return
  const heir = places.get(began)?.find(place => place instanceof Element && place.isConnected)
  const { type, touches, changedTouches } = event
  // Not every phone lets a page make a TouchEvent.
  heir?.dispatchEvent(Object.assign(new Event(type, { bubbles: true }), { touches, changedTouches }))
}

/**
 * A browser tells the rest of a touch only to the element where it began. When a list has come in place of its bones, or
 * a picture in place of its spinner, whoever follows the finger would wait for its end for ever, and a page that was
 * being pulled down would stay there. So the nearest element that is still there hears of it.
 */
export function watchLostTouches(): void {
  const follow = (event: TouchEvent) => {
    const began = event.target!
    places.set(began, event.composedPath())
    for (const type of ['touchmove', 'touchend', 'touchcancel'])
      began.addEventListener(type, passOn as EventListener, { passive: true })
  }
  addEventListener('touchstart', follow, { capture: true, passive: true })
}
