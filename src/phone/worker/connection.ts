/** The page's end of the service worker, which serves local files, keeps the app for offline starts and writes late. */
import type { StorageChange } from '../storage/value-table'

/** What a page says to the worker, or one worker to the next. */
export type WorkerMessage =
  /** Serve this page too, though it was loaded past the worker. */
  | { task: 'serve' }
  /** Get ready for the next start: a quick one, and without network. `entry` is the script that the page runs. */
  | { task: 'prepare'; entry: string }
  /** Replace the worker of the build before. */
  | { task: 'takeOver' }
  /** Write what the closing page can't. */
  | ({ task: 'write' } & StorageChange)
  /** Send what the closing page can't, and answer on the port, with null when there was no answer. */
  | { task: 'send'; url: string; options: RequestInit }
  /** Answer on the port when all is written. */
  | { task: 'settle' }

/** How long a start is left alone before the worker prepares the next one. */
const CALM_START_MS = 3000

const container = globalThis.navigator?.serviceWorker as ServiceWorkerContainer | undefined

let served: Promise<boolean> | undefined

/** True once the worker serves this page; false where none can run, such as at an insecure address. */
export function startWorker(): Promise<boolean> {
  return (served ??= connect().catch(() => false))
}

async function connect(): Promise<boolean> {
  if (!container) return false
  if (!container.controller) {
    const controlled = new Promise(resolve => container.addEventListener('controllerchange', resolve, { once: true }))
    const registration = await container.register('/worker.js')
    registration.active?.postMessage({ task: 'serve' } satisfies WorkerMessage)
    await controlled
  }
  setTimeout(prepareNextStart, CALM_START_MS)
  // A new build has brought its worker.
  container.addEventListener('controllerchange', prepareNextStart)
  return true
}

function prepareNextStart(): void {
  const entry = document.querySelector<HTMLScriptElement>('script[type=module][src]')
  tellWorker({ task: 'prepare', entry: new URL(entry?.src ?? '', location.href).pathname })
}

/** False when no worker serves this page. */
export function tellWorker(message: WorkerMessage, transfer: Transferable[] = []): boolean {
  container?.controller?.postMessage(message, transfer)
  return Boolean(container?.controller)
}
