/** Tells when an element comes into view. All elements share the observers. */
const callbacks = new WeakMap<Element, () => void>()

function tell(entries: IntersectionObserverEntry[], observer: IntersectionObserver): void {
  for (const { isIntersecting, target } of entries) {
    if (!isIntersecting) continue
    observer.unobserve(target)
    const callback = callbacks.get(target)
    callbacks.delete(target)
    callback?.()
  }
}

const view = new IntersectionObserver(tell)
const surroundings = new WeakMap<Element, IntersectionObserver>()

/** Once. A new watch of the same element takes the place of the last one. */
export function whenSeen(element: Element, callback: () => void): void {
  callbacks.set(element, callback)
  view.observe(element)
}

/** Half a screen or more before that: time enough to ask the server. */
export function whenNear(element: Element, callback: () => void): void {
  whenSeen(element, callback)
  // Only its own scroller looks past the edge of a page, and it does not know what is fixed to the screen.
  const scroller = element.closest('.page-scroll')
  if (!scroller) return
  const observer = surroundings.get(scroller) ?? surroundingsOf(scroller)
  surroundings.set(scroller, observer)
  observer.observe(element)
}

function surroundingsOf(root: Element): IntersectionObserver {
  return new IntersectionObserver(tell, { root, rootMargin: '50%', scrollMargin: '50%' })
}
