import { localPathOf } from '../storage/file-paths'
import { fileTable } from '../storage/file-table'
import { pack, valueTable, type StorageChange } from '../storage/value-table'
import { answerFromApp, dropBrokenApp, keepApp, routesPastWorker, shippedFile } from './built-app'
import type { WorkerMessage } from './connection'
import { answerWith } from './ranges'
import { scope } from './scope'

scope.addEventListener('install', event => {
  event.waitUntil(dropBrokenApp().then(() => scope.skipWaiting()))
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
  const range = request.headers.get('range')
  if (path.startsWith('_www/')) return shippedFile(path.slice(4), range)
  return path ? storedFile(path, range) : undefined
}

async function storedFile(path: string, range: string | null): Promise<Response> {
  const file = await fileTable.get(path)
  return file ? answerWith(file.data, range) : new Response(null, { status: 404 })
}

/** Writes of closed pages, in their order. */
let writing: Promise<void> = Promise.resolve()

function write({ rows, removed }: StorageChange): Promise<void> {
  writing = writing.then(() => valueTable.change(rows, removed)).catch(console.error)
  return writing
}

async function packValues(): Promise<void> {
  // One at a time: a page that starts meanwhile must not wait for all of them.
  for (const key of await valueTable.keys()) await valueTable.update(key, pack).catch(console.warn)
}

/**
 * Chromium forgets to replace this worker when the next build's worker got ready just while this one was waking up. So
 * that one asks once more.
 */
function letNextTakeOver(): void {
  scope.registration.waiting?.postMessage({ task: 'takeOver' } satisfies WorkerMessage)
}

async function prepare(entry: string): Promise<void> {
  await Promise.all([packValues(), keepApp(entry)]).finally(letNextTakeOver)
}

async function send(url: string, options: RequestInit, page?: MessagePort): Promise<void> {
  try {
    const answer = await fetch(url, options)
    page?.postMessage({ statusCode: answer.status, headers: [...answer.headers], data: await answer.text() })
  } catch {
    page?.postMessage(null)
  }
}

scope.addEventListener('message', event => {
  const message = event.data as WorkerMessage
  if (message.task === 'serve') event.waitUntil(scope.clients.claim())
  if (message.task === 'prepare') event.waitUntil(prepare(message.entry))
  if (message.task === 'takeOver') event.waitUntil(scope.skipWaiting())
  if (message.task === 'write') event.waitUntil(write(message))
  if (message.task === 'send') event.waitUntil(send(message.url, message.options, event.ports[0]))
  if (message.task === 'settle') event.waitUntil(writing.then(() => event.ports[0]?.postMessage(null)))
})
