import { openTable } from '../database'
import { localPathOf } from '../file-paths'
import { fileTable } from '../file-table'
import { pack, VALUES, type StoredValue } from '../packed-values'
import { answerFromApp, keepApp, routesPastWorker, shippedFile } from './built-app'
import type { WorkerMessage } from './connection'
import type { LateWrite } from './late-writes'
import { answerWith } from './ranges'
import { scope } from './scope'

scope.addEventListener('install', event => {
  event.waitUntil(scope.skipWaiting())
  event.addRoutes?.(routesPastWorker()).catch(console.warn)
})
scope.addEventListener('activate', event => event.waitUntil(scope.clients.claim()))

scope.addEventListener('fetch', event => {
  const { request } = event
  const { origin, pathname } = new URL(request.url)
  if (origin !== location.origin || request.method !== 'GET') return
  const answer = answerFromApp(request, pathname) ?? answerFromFiles(request, pathname)
  if (answer) event.respondWith(answer)
})

function answerFromFiles(request: Request, pathname: string): Promise<Response> | undefined {
  // A stored file is shown by the app and never opens as a page of its own, where it could run code.
  const path = request.mode === 'navigate' ? '' : localPathOf(pathname)
  if (path.startsWith('_www/')) return shippedFile(path.slice(4))
  return path ? storedFile(path, request.headers.get('range')) : undefined
}

async function storedFile(path: string, range: string | null): Promise<Response> {
  const file = await (await fileTable()).get(path)
  return file ? answerWith(file.data, range) : new Response(null, { status: 404 })
}

/** Writes of closed pages, in their order. */
let writing: Promise<void> = Promise.resolve()

async function write({ rows, removed }: LateWrite): Promise<void> {
  await (await openTable<StoredValue>(VALUES)).change(rows, removed)
}

async function packValues(): Promise<void> {
  const values = await openTable<StoredValue>(VALUES)
  // One at a time: a page that starts meanwhile must not wait for all of them.
  for (const key of await values.keys()) await values.update(key, pack)
}

scope.addEventListener('message', event => {
  const message = event.data as WorkerMessage
  if (message.task === 'serve') event.waitUntil(scope.clients.claim())
  if (message.task === 'prepare') event.waitUntil(Promise.all([packValues(), keepApp(message.entry)]))
  if (message.task === 'write') event.waitUntil((writing = writing.then(() => write(message)).catch(console.error)))
  if (message.task === 'settle') event.waitUntil(writing.then(() => event.ports[0]?.postMessage(null)))
})
