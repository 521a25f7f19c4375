/** Runs `task` in a quiet moment, when nobody waits for anything. */
export function whenIdle(task: () => void): void {
  if ('requestIdleCallback' in globalThis) requestIdleCallback(task)
  else setTimeout(task, 3000)
}

/** Runs `task` once the screen shows what has been changed so far. */
export function whenDrawn(task: () => void): void {
  requestAnimationFrame(() => setTimeout(task))
}
