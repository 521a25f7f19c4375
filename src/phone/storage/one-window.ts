/** Work that the windows of the app must not do at the same time. */
import { sleepMs } from '@/base/timers'

/** So long the other windows may take to hear of what was stored. */
const NEWS_MS = 100
/** A phone may put a window to sleep in the middle of its work. The others don't wait for that. */
const LONGEST_TURN_MS = 20_000

/**
 * Waits until no other window does the same work. Whatever that one has stored can be read then, so `work` looks first
 * whether it is still needed. A browser offers no turns to a page that came over plain http.
 */
export function inOneWindow<T>(name: string, work: () => Promise<T>): Promise<T> {
  const locks = globalThis.navigator?.locks as LockManager | undefined
  if (!locks) return work()
  return new Promise((resolve, reject) => {
    const signal = AbortSignal.timeout(LONGEST_TURN_MS)
    const turn = locks.request(`tarnwell-${name}`, { signal }, async () => {
      await work().then(resolve, reject)
      await sleepMs(NEWS_MS)
    })
    turn.catch(() => work().then(resolve, reject))
  })
}
