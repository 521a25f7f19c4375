/** Runs `task` in a quiet moment, when nobody waits for anything. */
export function whenIdle(task: () => void): void {
  if ('requestIdleCallback' in globalThis) requestIdleCallback(task)
  else setTimeout(task, 3000)
}
