/** How a request gets out of a page that may be gone before it has left. */
import { PhoneFailure } from '../failure'
import { tellWorker } from '../worker/connection'
import type { HttpAnswer } from './transfer'

interface Outgoing {
  url: string
  method: string
  headers?: Readonly<Record<string, string>>
  body?: string
}

/** The most that browsers finish for a closed page is 64 KB. The service worker outlives it and finishes anything. */
const BROWSER_LIMIT = 60_000

export async function sendFromClosingPage({ url, ...options }: Outgoing): Promise<HttpAnswer<string>> {
  const { port1: answers, port2: back } = new MessageChannel()
  const answered = new Promise<MessageEvent>(resolve => (answers.onmessage = resolve))
  if (tellWorker({ task: 'send', url: new URL(url, location.href).href, options }, [back])) {
    const { data: answer } = await answered
    if (!answer) throw noAnswer()
    return { ...answer, headers: new Headers(answer.headers) }
  }
  const keepalive = new Blob([options.body ?? '']).size <= BROWSER_LIMIT
  try {
    const answer = await fetch(url, { ...options, keepalive })
    return { statusCode: answer.status, headers: answer.headers, data: await answer.text() }
  } catch {
    throw noAnswer()
  }
}

function noAnswer(): PhoneFailure {
  return new PhoneFailure('request:fail network error')
}
