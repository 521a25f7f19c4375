/** Tells once when an element comes near. One observer serves all of them. */
function watchView(scrollMargin: string) {
  const callbacks = new WeakMap<Element, () => void>()
  const observer = new IntersectionObserver(
    entries => {
      for (const { isIntersecting, target } of entries) {
        if (!isIntersecting) continue
        observer.unobserve(target)
        callbacks.get(target)?.()
      }
    },
    { scrollMargin },
  )
  /** Gives the function that ends the watch. */
  return (element: Element, callback: () => void): (() => void) => {
    callbacks.set(element, callback)
    observer.observe(element)
    return () => observer.unobserve(element)
  }
}

/** About a screen away: time enough to ask the server before a person gets there. */
export const whenNear = watchView('100%')
export const whenSeen = watchView('0px')
