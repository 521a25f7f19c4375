/**
 * A browser drops what a page was still writing when it closes. The worker outlives the page, so it gets these writes
 * once more, and the next start waits for it.
 */
import { sleepMs } from '@/base/timers'
import type { StorageChange } from '../storage/value-table'
import { tellWorker, type WorkerMessage } from './connection'

const MARK = 'tarnwell_late_writes'
const LIMIT_MS = 20_000

/** For a page that is closing: it must not wait for anything any more. */
export function writeLate(change: StorageChange): void {
  if (tellWorker({ task: 'write', ...change })) localStorage.setItem(MARK, '1')
}

/** Settles at once with false, unless the page before has left something to write. */
export async function settleLateWrites(): Promise<boolean> {
  if (!localStorage.getItem(MARK)) return false
  const worker = (await navigator.serviceWorker.getRegistration())?.active
  if (worker) {
    const { port1, port2 } = new MessageChannel()
    const settled = new Promise(resolve => (port1.onmessage = resolve))
    worker.postMessage({ task: 'settle' } satisfies WorkerMessage, [port2])
    await Promise.race([settled, sleepMs(LIMIT_MS)])
  }
  localStorage.removeItem(MARK)
  return true
}
