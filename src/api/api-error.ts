import { isRecord, toRecord, toText, type LooseRecord } from '@/base/fields'
import { localText } from '@/locale/lookup'

/** The failure of a request to the API server. Its message is written for people. */
export class ApiError extends Error {
  /** The server's code: "PHONE_REVERIFY_REQUIRED", "ACCOUNT_DELETED", ... */
  code?: string
  /** Missing when there was no answer. */
  statusCode?: number
  /** The record that an "ID_CARD_CONFLICT" clashes with. */
  conflict?: unknown
  phoneRestrictionLevel?: string
  phoneCorrectionAvailable?: boolean
  restrictedActions?: unknown
  /** The whole answer. */
  body?: LooseRecord
  /** The phone's own failure, when there was no answer. */
  raw?: unknown

  constructor(message: string, details: Partial<Omit<ApiError, keyof Error>> = {}) {
    super(message)
    this.name = 'ApiError'
    Object.assign(this, details)
  }
}

export function answerError(statusCode: number, body: LooseRecord): ApiError {
  return new ApiError(toText(body.message) || `${localText(['请求失败', 'Request failed:'])} HTTP ${statusCode}`, {
    code: toText(body.error) || undefined,
    statusCode,
    conflict: body.conflict,
    phoneRestrictionLevel: body.phoneRestrictionLevel as string | undefined,
    phoneCorrectionAvailable: body.phoneCorrectionAvailable as boolean | undefined,
    restrictedActions: body.restrictedActions,
    body,
  })
}

export function transportError(failure: unknown): ApiError {
  const text = toText(toRecord(failure).errMsg)
  if (/timeout/i.test(text))
    return new ApiError(localText(['请求超时，请检查网络或服务器是否运行', 'Request timed out. Check your network.']))
  if (!text || /network error/i.test(text))
    return new ApiError(localText(['网络错误', 'Network error']), { raw: failure })
  if (text.includes('url not in domain list'))
    return new ApiError('小程序未配置合法域名，请在开发者工具勾选不校验域名，或改用 HTTPS 域名', { raw: failure })
  return new ApiError(text, { raw: failure })
}

/** The server's code of any failure that a request may end with. */
export function errorCodeOf(error: unknown): string {
  const { code, body } = toRecord(error)
  return toText(code) || toText(toRecord(body).error)
}

/** Asked too often. The app asks again by itself, so this is mostly nothing to tell people. */
export function isRateLimitError(error: unknown): boolean {
  const { statusCode, message } = toRecord(error)
  return (
    statusCode === 429 || /^RATE_LIMIT(ED)?$/.test(errorCodeOf(error)) || /过于频繁|RATE_LIMITED/.test(toText(message))
  )
}

/** A change was refused because somebody else was faster: what is on screen is no longer how things stand. */
export function isOutdated(error: unknown): boolean {
  return error instanceof ApiError && [404, 409].includes(error.statusCode ?? 0)
}

/** An answer body as a record, a bare list as its `list`. A proxy's error page says nothing to people; a short text may. */
export function readAnswerBody(data: unknown): LooseRecord {
  if (isRecord(data)) return data
  if (Array.isArray(data)) return { list: data }
  if (typeof data !== 'string') return {}
  const text = data.trim()

  const isForPeople = text !== '' && !text.startsWith('<') && !/[\0-\x08\x0b\x0c\x0e-\x1f]/.test(text.slice(0, 80))
  return isForPeople ? { message: text.slice(0, 120) } : {}
}
