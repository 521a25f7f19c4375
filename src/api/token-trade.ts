/** Calls with tokens that are not, or not yet, those of the session. They touch nothing that is stored. */
import { isRecord, toRecord, type LooseRecord } from '@/base/fields'
import { sendRequest } from '@/phone/network/http'
import { answerError, readAnswerBody, transportError, type ApiError } from './api-error'
import { buildApiUrl } from './base-url'
import { deviceHeaders, getDeviceId, getDeviceLabel } from './device'
import { bearer, isSuccess } from './request'
import type { TokenAnswer } from './tokens'

const TIMEOUT_MS = 15_000

export interface FailedTrade {
  error: ApiError
  /** The API itself has said no. Not so when it is out of reach, busy or out of order, or a network answers in its place. */
  isRefusal: boolean
}

/** New tokens for a refresh token. */
export async function tradeRefreshToken(
  refreshToken: string,
): Promise<{ tokens: TokenAnswer & { user?: unknown } } | FailedTrade> {
  const data = { refreshToken, deviceId: getDeviceId(), deviceLabel: getDeviceLabel() }
  const answer = await call('/auth/token/refresh', { method: 'POST', data })
  if ('error' in answer) return answer
  if (answer.body.token) return { tokens: answer.body }
  return { error: answerError(502, answer.body), isRefusal: false }
}

/** The record of the person whose access token this is. */
export async function fetchUserOf(accessToken: string): Promise<{ user: LooseRecord } | FailedTrade> {
  const answer = await call('/user/me', { headers: bearer(accessToken) })
  return 'error' in answer ? answer : { user: toRecord(answer.body.user) }
}

async function call(
  path: string,
  request: { method?: string; data?: LooseRecord; headers?: Record<string, string> },
): Promise<{ body: LooseRecord } | FailedTrade> {
  try {
    const { statusCode, data } = await sendRequest({
      ...request,
      url: buildApiUrl(path),
      headers: { ...deviceHeaders(), ...request.headers },
      timeout: TIMEOUT_MS,
    })
    const body = readAnswerBody(data)
    if (isSuccess(statusCode)) return { body }
    const isRefusal =
      isRecord(data) && statusCode >= 400 && statusCode < 500 && statusCode !== 408 && statusCode !== 429
    return { error: answerError(statusCode, body), isRefusal }
  } catch (failure) {
    return { error: transportError(failure), isRefusal: false }
  }
}
