/** Work that the windows of the app must not do at the same time. */
import { sleepMs } from '@/base/timers'

/** So long the other windows may take to hear of what was stored. */
const NEWS_MS = 100

/**
 * Waits until no other window does the same work. Whatever that one has stored can be read then, so `work` looks first
 * whether it is still needed. A browser offers no turns to a page that came over plain http.
 */
export function inOneWindow<T>(name: string, work: () => Promise<T>): Promise<T> {
  const locks = globalThis.navigator?.locks as LockManager | undefined
  if (!locks) return work()
  return new Promise((resolve, reject) => {
    const turn = locks.request(`tarnwell-${name}`, async () => {
      await work().then(resolve, reject)
      await sleepMs(NEWS_MS)
    })
    turn.catch(() => work().then(resolve, reject))
  })
}
