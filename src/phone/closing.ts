/** How a request gets out of a page that may be gone before it has left. */
import { PhoneFailure } from './failure'
import type { HttpAnswer } from './transfer'

interface Outgoing {
  url: string
  method: string
  headers?: Readonly<Record<string, string>>
  body?: string
}

/** A service worker outlives the page and finishes anything. Without one, browsers finish 64 KB for a closed page. */
const BROWSER_LIMIT = 60_000
const RELAY = '/closing-relay'

/** Asked for at once: a closing page can't wait for it. Missing where the app was not delivered securely. */
const relay = globalThis.navigator?.serviceWorker
  ?.register(`${RELAY}.js`, { scope: `${RELAY}/` })
  .catch(() => undefined)

export async function sendFromClosingPage({ url, ...options }: Outgoing): Promise<HttpAnswer<string>> {
  const registration = await relay
  const worker = registration?.active ?? registration?.installing
  if (worker) return sendThrough(worker, { url: new URL(url, location.href).href, options })
  const keepalive = new Blob([options.body ?? '']).size <= BROWSER_LIMIT
  try {
    const answer = await fetch(url, { ...options, keepalive })
    return { statusCode: answer.status, headers: answer.headers, data: await answer.text() }
  } catch {
    throw noAnswer()
  }
}

function sendThrough(
  worker: ServiceWorker,
  request: { url: string; options: RequestInit },
): Promise<HttpAnswer<string>> {
  const { port1: page, port2: back } = new MessageChannel()
  return new Promise((resolve, reject) => {
    page.onmessage = ({ data: answer }) =>
      answer ? resolve({ ...answer, headers: new Headers(answer.headers) }) : reject(noAnswer())
    worker.postMessage(request, [back])
  })
}

function noAnswer(): PhoneFailure {
  return new PhoneFailure('request:fail network error')
}
