/**
 * Requests to the world. Every answer resolves, whatever its status. A request without an answer rejects, and its
 * `errMsg` reads "request:fail timeout": the operation is "request", "uploadFile" or "downloadFile", the reason
 * "timeout", "abort" or "network error".
 */
import { toRecord } from '@/base/fields'
import { parseInSteps } from '@/base/steps'
import { sleepMs } from '@/base/timers'
import { readFile, writeFile, writeTemporaryFile } from '../storage/files'
import { sendFromClosingPage } from './closing'
import { transfer, type HttpAnswer, type HttpOptions } from './transfer'

export type { HttpAnswer }

/** Characters. To write so many takes a slow phone about ten milliseconds, and to send them as long again. */
const LONG_TEXT = 100_000

export interface HttpRequest extends HttpOptions {
  /** "GET" by default. */
  method?: string
  /** For GET and HEAD the fields of the query, those without a value left out; else sent as JSON. */
  data?: unknown
  /** The answer may hold a long list, as `writeInLines` writes it: taps are answered while it is read. */
  isLong?: boolean
}

export interface UploadRequest extends HttpOptions {
  filePath: string
  /** A part of the file, sent in its place. */
  piece?: Blob
  /** The name of the file's field, "file" by default. */
  name?: string
  /** Text fields. They go before the file, in this order. */
  fields?: Readonly<Record<string, string>>
  /** Whole percents. */
  onProgress?: (percent: number) => void
}

export interface DownloadRequest extends HttpOptions {
  /** Where the file is to stay; by default it is a temporary one. */
  filePath?: string
  /** Whole percents, as long as the server tells the size. */
  onProgress?: (percent: number) => void
}

interface Download {
  statusCode: number
  headers: Headers
  /** The path of the file, "" when the answer is none. */
  tempFilePath: string
}

/** `data` of the answer is its parsed JSON, or its text when it is none. */
export async function sendRequest(request: HttpRequest): Promise<HttpAnswer> {
  const prepared = prepare(request)
  // Taps are answered between writing a long text and sending it.
  if (prepared.body && prepared.body.length > LONG_TEXT) await sleepMs(0)
  if (request.isLong) {
    const answer = await transfer('blob', { operation: 'request', ...prepared })
    return { ...answer, data: await parseInSteps(answer.data).catch(() => answer.data.text()) }
  }
  const answer = await transfer('text', { operation: 'request', ...prepared })
  return { ...answer, data: parseJson(answer.data) }
}

export function requestBytes(request: HttpRequest): Promise<HttpAnswer<ArrayBuffer>> {
  return transfer('arraybuffer', { operation: 'request', ...prepare(request) })
}

/**
 * For the moment when the app leaves the front or closes: the request still arrives when the page is gone right after.
 * Call it before anything is awaited.
 */
export async function sendWhileClosing(request: Omit<HttpRequest, 'timeout' | 'signal'>): Promise<HttpAnswer> {
  const answer = await sendFromClosingPage(prepare(request))
  return { ...answer, data: parseJson(answer.data) }
}

/** A multipart POST. The answer's `data` is its text. */
export async function uploadFile(request: UploadRequest): Promise<HttpAnswer<string>> {
  const { filePath, piece, name = 'file', fields = {}, onProgress, ...options } = request
  const file = piece ?? (await readFile(filePath))
  const body = new FormData()
  for (const [field, value] of Object.entries(fields)) body.append(field, value)
  body.append(name, file, filePath.split('/').at(-1))
  return transfer('text', { operation: 'uploadFile', method: 'POST', body, onSent: onProgress, ...options })
}

export async function downloadFile({ filePath, onProgress, ...options }: DownloadRequest): Promise<Download> {
  const answer = await transfer('blob', {
    operation: 'downloadFile',
    method: 'GET',
    onReceived: onProgress,
    ...options,
  })
  const { statusCode, headers, data } = answer
  const type = headers.get('content-type') ?? ''
  // A network that wants a sign-in answers every address with its own page.
  const isWebPage = /^text\/html/i.test(type)
  if (statusCode < 200 || statusCode > 299 || isWebPage) return { statusCode, headers, tempFilePath: '' }
  const extension = extensionOf(options.url, type)
  const written = filePath ? writeFile(filePath, data) : writeTemporaryFile(data, extension, { isCopy: true })
  return { statusCode, headers, tempFilePath: await written }
}

function prepare({ method = 'GET', data, ...options }: HttpRequest): HttpOptions & { method: string; body?: string } {
  if (data === undefined) return { method, ...options }
  if (/^(get|head)$/i.test(method)) return { method, ...options, url: withQuery(options.url, data) }
  return { method, ...options, headers: jsonHeaders(options.headers), body: JSON.stringify(data) }
}

function withQuery(url: string, data: unknown): string {
  const fields = Object.entries(toRecord(data)).filter(([, value]) => value !== undefined && value !== null)
  if (fields.length === 0) return url
  return `${url}${url.includes('?') ? '&' : '?'}${new URLSearchParams(fields.map(([name, value]) => [name, String(value)]))}`
}

function jsonHeaders(own: HttpOptions['headers']): Record<string, string> {
  const headers = new Headers(own)
  if (!headers.has('Content-Type')) headers.set('Content-Type', 'application/json')
  return Object.fromEntries(headers)
}

function parseJson(text: string): unknown {
  try {
    return JSON.parse(text)
  } catch {
    return text
  }
}

function extensionOf(url: string, type: string): string {
  const own = /\.(\w{1,5})$/.exec(new URL(url, location.href).pathname)
  return (own ?? /^\w+\/(\w+)/.exec(type))?.[1]?.toLowerCase() ?? 'bin'
}
