import { PhoneFailure } from '../failure'

const DEFAULT_TIMEOUT_MS = 60_000

export interface HttpOptions {
  url: string
  headers?: Readonly<Record<string, string>>
  /** Milliseconds until the answer is complete, 60,000 by default. An upload has them anew with each bit that leaves. */
  timeout?: number
  /** Ends the transfer. */
  signal?: AbortSignal
}

export interface HttpAnswer<Data = unknown> {
  statusCode: number
  /** Names are read in any case of letters. */
  headers: Headers
  data: Data
}

interface Transfer extends HttpOptions {
  /** Begins the text of every failure. */
  operation: 'request' | 'uploadFile' | 'downloadFile'
  method: string
  body?: FormData | string
  onSent?: (percent: number) => void
  onReceived?: (percent: number) => void
}

interface DataTypes {
  text: string
  arraybuffer: ArrayBuffer
  blob: Blob
}

/** One exchange with a server. XMLHttpRequest, since `fetch` tells nothing of how far an upload is. */
export function transfer<Type extends keyof DataTypes>(
  type: Type,
  { operation, method, url, headers = {}, body, timeout = DEFAULT_TIMEOUT_MS, signal, onSent, onReceived }: Transfer,
): Promise<HttpAnswer<DataTypes[Type]>> {
  return new Promise((resolve, reject) => {
    const fail = (reason: string) => reject(new PhoneFailure(`${operation}:fail ${reason}`))
    if (signal?.aborted) return fail('abort')
    const request = new XMLHttpRequest()
    const abort = () => request.abort()
    let standstill: ReturnType<typeof setTimeout> | undefined
    const awaitMore = () => {
      clearTimeout(standstill)
      standstill = setTimeout(() => {
        fail('timeout')
        abort()
      }, timeout)
    }
    request.onload = () =>
      resolve({ statusCode: request.status, headers: readHeaders(request), data: request.response })
    request.onerror = () => fail('network error')
    request.ontimeout = () => fail('timeout')
    request.onabort = () => fail('abort')
    request.onloadend = () => {
      clearTimeout(standstill)
      signal?.removeEventListener('abort', abort)
    }
    if (onSent) request.upload.onprogress = event => reportPercent(event, onSent)
    if (onReceived) request.onprogress = event => reportPercent(event, onReceived)
    try {
      request.open(method, url)
      for (const [name, value] of Object.entries(headers)) request.setRequestHeader(name, value)
      request.responseType = type
      // How long a film takes is for the line to say.
      if (body instanceof FormData) {
        request.upload.addEventListener('progress', awaitMore)
        awaitMore()
      } else request.timeout = timeout
      request.send(body)
      signal?.addEventListener('abort', abort)
    } catch (error) {
      fail((error as Error).message)
    }
  })
}

function readHeaders(request: XMLHttpRequest): Headers {
  const headers = new Headers()
  for (const line of request.getAllResponseHeaders().split('\r\n').filter(Boolean)) {
    const colon = line.indexOf(':')
    headers.append(line.slice(0, colon), line.slice(colon + 1))
  }
  return headers
}

function reportPercent({ lengthComputable, loaded, total }: ProgressEvent, report: (percent: number) => void): void {
  if (lengthComputable && total > 0) report(Math.floor((loaded / total) * 100))
}
