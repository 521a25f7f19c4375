/** The service worker's global scope, as far as this worker uses it. The DOM's types don't have it. */
interface WorkerEvents {
  /** Newer browsers can answer by themselves, by the first route that a request fits. */
  install: WorkerEvent & { addRoutes?(routes: readonly Route[]): Promise<void> }
  activate: WorkerEvent
  fetch: WorkerEvent & { readonly request: Request; respondWith(answer: Promise<Response>): void }
  message: WorkerEvent & { readonly data: unknown; readonly ports: readonly MessagePort[] }
}

interface WorkerEvent {
  waitUntil(work: Promise<unknown>): void
}

interface Condition {
  urlPattern?: { baseURL: string; pathname: string; search?: string }
  requestMode?: RequestMode
  or?: readonly Condition[]
  not?: Condition
}

export interface Route {
  condition: Condition
  source: 'network' | { cacheName: string }
}

interface WorkerScope {
  readonly clients: {
    claim(): Promise<void>
    matchAll(options: { type: 'window'; includeUncontrolled: boolean }): Promise<readonly unknown[]>
  }
  readonly registration: { readonly waiting: { postMessage(message: unknown): void } | null }
  skipWaiting(): Promise<void>
  addEventListener<K extends keyof WorkerEvents>(type: K, listener: (event: WorkerEvents[K]) => void): void
}

export const scope = globalThis as unknown as WorkerScope
