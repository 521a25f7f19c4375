/** The page's end of the service worker, which serves local files, keeps the app for offline starts and ends late writes. */
import type { Row } from '../database'

/** What a page says to the worker. */
export type WorkerMessage =
  /** Serve this page too, also when it was loaded past the worker. */
  | { task: 'serve' }
  /** Keep the app for a start without network. `entry` is the script that the page runs. */
  | { task: 'keepApp'; entry: string }
  /** Write what a closing page could not. */
  | { task: 'write'; table: string; rows: readonly Row[]; removed: readonly string[] }
  /** Answer on the port when everything of that kind is written. */
  | { task: 'settle' }

const container = globalThis.navigator?.serviceWorker as ServiceWorkerContainer | undefined

let served: Promise<boolean> | undefined

/** True once the worker serves this page; false where none can run, such as at an insecure address. */
export function startWorker(): Promise<boolean> {
  return (served ??= connect().catch(() => false))
}

async function connect(): Promise<boolean> {
  if (!container) return false
  const inControl = container.controller ? Promise.resolve() : nextController(container)
  const registration = await container.register('/worker.js')
  tell(registration.active, { task: 'serve' })
  await inControl
  return true
}

function nextController(workers: ServiceWorkerContainer): Promise<void> {
  return new Promise(resolve => workers.addEventListener('controllerchange', () => resolve(), { once: true }))
}

function tell(worker: ServiceWorker | null | undefined, message: WorkerMessage, ports: MessagePort[] = []): void {
  worker?.postMessage(message, ports)
}
