/**
 * For each `touchmove` while a finger drags something. Otherwise the browser takes a quick drag for a fling of the page,
 * and the next tap only stops that fling. A move that scrolls the page already can't be cancelled.
 */
export function preventFling(event: TouchEvent): void {
  if (event.cancelable) event.preventDefault()
}
