/** Requests to the API server. */
import { isRecord, toText, type LooseRecord } from '@/base/fields'
import { getAppLocale } from '@/locale/lookup'
import { PhoneFailure } from '@/phone/failure'
import { downloadFile, sendRequest, type HttpRequest } from '@/phone/network/http'
import { handlePasswordChangeRequiredError, handlePhoneReverifyError } from './account-gates'
import { answerError, readAnswerBody, transportError } from './api-error'
import { buildApiUrl, isApiUrl, rewriteLegacyApiHost } from './base-url'
import { deviceHeaders, getDeviceId, getDeviceLabel } from './device'
import { noteMediaExpiresAt } from './media-expiry'
import { readAccessToken } from './tokens'

export const REQUEST_TIMEOUT_MS = 20_000

export interface ApiRequest<Answer = unknown> {
  /** On the API server; may carry a query. */
  path: string
  /** "GET" by default. */
  method?: string
  /** The query of a GET or HEAD, else the JSON body. */
  data?: LooseRecord
  timeout?: number
  /** Only for the compiler. */
  answer?: Answer
}

/** Calls that an account with an unverified phone number still needs in order to get out of that state. */
const OPEN_TO_UNVERIFIED_PHONES = new Set([
  '/auth/sms/send',
  '/auth/sms/check',
  '/auth/sms/login',
  '/auth/password/reset',
  '/auth/password/login',
  '/auth/register',
  '/auth/token/refresh',
  '/auth/logout',
  '/auth/univerify/login',
  '/auth/account-lookup',
  '/auth/wx/phone-bind',
  '/auth/wx/phone-login',
  '/auth/wx/login',
  '/user/phone/reverify',
  '/user/phone/bind',
  '/user/phone/wx-bind',
  '/user/phone/correct',
])

/** Resolves with the answer's body, rejects with an `ApiError`. Calls that need a signed-in user go by `authApiRequest`. */
export async function apiRequest<Answer>(options: ApiRequest<Answer>): Promise<Answer> {
  const { path, method = 'GET', timeout = REQUEST_TIMEOUT_MS } = options
  const token = readAccessToken()
  const answer = await sendRequest({
    url: buildApiUrl(path),
    method,
    data: withDevice(method, options.data ?? {}),
    timeout,
    headers: {
      'Content-Type': 'application/json',
      'Accept-Language': getAppLocale(),
      ...deviceHeaders(),
      ...bearer(token),
    },
  }).catch(failure => {
    throw transportError(failure)
  })
  noteMediaExpiresAt(answer.headers.get('X-Media-Expires-At'))
  // The page of a network that wants a sign-in is neither a success nor the end of the session.
  if (isWebPage(answer.data) && (isSuccess(answer.statusCode) || answer.statusCode === 401))
    throw transportError(answer)
  const body = readAnswerBody(answer.data)
  if (isSuccess(answer.statusCode)) return body as Answer

  const error = answerError(answer.statusCode, body)
  if (token && answer.statusCode === 403) {
    if (!OPEN_TO_UNVERIFIED_PHONES.has(path.startsWith('/') ? path : `/${path}`)) handlePhoneReverifyError(error)
    if (!path.includes('/password/change')) handlePasswordChangeRequiredError(error)
  }
  throw error
}

/** A network that wants a sign-in answers every address with its own page, often as a success. */
export const isWebPage = (data: unknown) => typeof data === 'string' && /^\s*<(?!\?xml)|<html/i.test(data)

export function withDevice(method: string, data: LooseRecord): LooseRecord {
  if (/^(get|head)$/i.test(method)) return data
  return { ...data, deviceId: data.deviceId || getDeviceId(), deviceLabel: data.deviceLabel || getDeviceLabel() }
}

export function bearer(token: string): Record<string, string> {
  return token ? { Authorization: `Bearer ${token}` } : {}
}

export function isSuccess(statusCode: number): boolean {
  return statusCode >= 200 && statusCode < 300
}

/** A read that anybody may make; the token goes along when there is one. Rejects with an `ApiError`. */
export async function publicApiGet<Answer>(
  path: string,
  { isLong }: Pick<HttpRequest, 'isLong'> = {},
): Promise<Answer> {
  const answer = await sendRequest({
    url: buildApiUrl(path),
    timeout: REQUEST_TIMEOUT_MS,
    headers: bearer(readAccessToken()),
    isLong,
  }).catch(failure => {
    throw transportError(failure)
  })
  noteMediaExpiresAt(answer.headers.get('X-Media-Expires-At'))
  const { statusCode, data } = answer
  if (!isSuccess(statusCode)) throw answerError(statusCode, readAnswerBody(data))
  // A network that wants a sign-in answers every address with its own page.
  if (typeof data === 'string' && data !== '') throw transportError(answer)
  return (data || {}) as Answer
}

/** A read that anybody may make, without any token. Never rejects: without a proper answer it gives null. */
export async function readPublicRecord(
  path: string,
  { data, timeout = REQUEST_TIMEOUT_MS }: Pick<ApiRequest, 'data' | 'timeout'> = {},
): Promise<LooseRecord | null> {
  const answer = await sendRequest({ url: buildApiUrl(path), data, timeout }).catch(() => null)
  return answer && isSuccess(answer.statusCode) && isRecord(answer.data) ? answer.data : null
}

/** A file that only its owner or staff may read, to a temporary path. Only the API server ever sees the token. */
export async function downloadPrivateApiFile(pathOrUrl: string): Promise<string> {
  const target = toText(pathOrUrl)
  if (!target) throw new Error('无效路径')
  const token = readAccessToken()
  if (!token) throw new Error('未登录')
  const url = /^http/i.test(target) ? rewriteLegacyApiHost(target) : buildApiUrl(target)
  const { statusCode, tempFilePath } = await downloadFile({ url, headers: isApiUrl(url) ? bearer(token) : {} }).catch(
    failure => {
      throw new Error((failure instanceof PhoneFailure && failure.errMsg) || '下载失败', { cause: failure })
    },
  )
  if (!tempFilePath) throw new Error(`下载失败 HTTP ${statusCode}`)
  return tempFilePath
}
