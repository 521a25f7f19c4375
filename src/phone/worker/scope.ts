/** The service worker's global scope, as far as this worker uses it. The DOM's types don't have it. */
interface WorkerEvents {
  install: WorkerEvent
  activate: WorkerEvent
  fetch: WorkerEvent & { readonly request: Request; respondWith(answer: Promise<Response>): void }
  message: WorkerEvent & { readonly data: unknown; readonly ports: readonly MessagePort[] }
}

interface WorkerEvent {
  waitUntil(work: Promise<unknown>): void
}

interface WorkerScope {
  readonly clients: {
    claim(): Promise<void>
    matchAll(options: { type: 'window'; includeUncontrolled: boolean }): Promise<readonly unknown[]>
  }
  skipWaiting(): Promise<void>
  addEventListener<K extends keyof WorkerEvents>(type: K, listener: (event: WorkerEvents[K]) => void): void
}

export const scope = globalThis as unknown as WorkerScope
