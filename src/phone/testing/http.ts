/** A server inside the test: `vi.mock('@/phone/network/http', () => import('@/phone/testing/http'))`. */
import { PhoneFailure } from '../failure'
import type { DownloadRequest, HttpRequest, UploadRequest } from '../network/http'
import { writeFile } from './files'

interface Answer {
  status?: number
  data?: unknown
  headers?: Record<string, string>
}

type Server = (request: HttpRequest & { path: string }) => Answer | Promise<Answer>

let server: Server = () => ({ status: 404 })

/** Every request since the server was last set, oldest first. */
export const requests: (HttpRequest & { path: string })[] = []

export function setServer(next: Server): void {
  server = next
  requests.length = 0
}

export function noNetwork(): never {
  throw new PhoneFailure('request:fail network error')
}

export async function sendRequest(request: HttpRequest) {
  const sent = { ...request, path: new URL(request.url).pathname }
  requests.push(sent)
  const { status = 200, data = {}, headers } = await server(sent)
  return { statusCode: status, data, headers: new Headers(headers) }
}

/** The server gets the text fields of the form, and the path of the file or the part of it that is sent. */
export async function uploadFile({ url, headers, fields, filePath, piece }: UploadRequest) {
  const answer = await sendRequest({ url, headers, method: 'POST', data: { ...fields, filePath, piece } })
  return { ...answer, data: typeof answer.data === 'string' ? answer.data : JSON.stringify(answer.data) }
}

/** The answer's `data` becomes the file. */
export async function downloadFile({ filePath = '_doc/app_temp/download', ...request }: DownloadRequest) {
  const { statusCode, headers, data } = await sendRequest(request)
  const tempFilePath = statusCode === 200 ? await writeFile(filePath, new Blob([String(data)])) : ''
  return { statusCode, headers, tempFilePath }
}
