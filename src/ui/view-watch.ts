/** Tells once when an element comes near on its page. All elements of a page share one observer. */
function watchView(margin: string) {
  const callbacks = new WeakMap<Element, () => void>()
  const observers = new WeakMap<Element, IntersectionObserver>()

  function observe(scroller: Element): IntersectionObserver {
    const observer = new IntersectionObserver(
      entries => {
        for (const { isIntersecting, target } of entries) {
          if (!isIntersecting) continue
          observer.unobserve(target)
          callbacks.get(target)?.()
        }
      },
      // The second margin is for scrollers within the page.
      { root: scroller, rootMargin: margin, scrollMargin: margin },
    )
    observers.set(scroller, observer)
    return observer
  }

  return (element: Element, callback: () => void): void => {
    // A margin reaches past the edge of the page only when its own scroller is asked.
    const scroller = element.closest('.page-scroll') ?? element.ownerDocument.documentElement
    callbacks.set(element, callback)
    ;(observers.get(scroller) ?? observe(scroller)).observe(element)
  }
}

/** About a screen away: time enough to ask the server before a person gets there. */
export const whenNear = watchView('50%')
export const whenSeen = watchView('0px')
