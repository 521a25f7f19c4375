/** Calls with tokens that are not, or not yet, those of the session. They touch nothing that is stored. */
import { isRecord, toRecord, type LooseRecord } from '@/base/fields'
import { readOwnAccount } from '@/model/account/calls'
import type { SignInAnswer } from '@/model/sign-in/answers'
import { renewTokens } from '@/model/sign-in/calls'
import { sendRequest } from '@/phone/network/http'
import { answerError, readAnswerBody, transportError, type ApiError } from './api-error'
import { buildApiUrl } from './base-url'
import { requestOf } from './calls'
import { deviceHeaders } from './device'
import { bearer, isSuccess, withDevice, type ApiRequest } from './request'

const TIMEOUT_MS = 15_000

export interface FailedTrade {
  error: ApiError
  /** The API itself has said no. Not so when it is out of reach, busy or out of order, or a network answers in its place. */
  isRefusal: boolean
}

/** New tokens for a refresh token. */
export async function tradeRefreshToken(refreshToken: string): Promise<{ tokens: SignInAnswer } | FailedTrade> {
  const answer = await ask(requestOf(renewTokens, { refreshToken }))
  if ('error' in answer) return answer
  if (answer.body.token) return { tokens: answer.body }
  return { error: answerError(502, toRecord(answer.body)), isRefusal: false }
}

/** The record of the person whose access token this is. */
export async function fetchUserOf(accessToken: string): Promise<{ user: LooseRecord } | FailedTrade> {
  const answer = await ask(requestOf(readOwnAccount), bearer(accessToken))
  return 'error' in answer ? answer : { user: toRecord(answer.body.user) }
}

async function ask<Answer>(
  { path, method = 'GET', data: fields }: ApiRequest<Answer>,
  headers?: Record<string, string>,
): Promise<{ body: Answer } | FailedTrade> {
  try {
    const { statusCode, data } = await sendRequest({
      url: buildApiUrl(path),
      method,
      data: fields && withDevice(method, fields),
      headers: { ...deviceHeaders(), ...headers },
      timeout: TIMEOUT_MS,
    })
    const body = readAnswerBody(data)
    if (isSuccess(statusCode)) return { body: body as Answer }
    const isRefusal =
      isRecord(data) && statusCode >= 400 && statusCode < 500 && statusCode !== 408 && statusCode !== 429
    return { error: answerError(statusCode, body), isRefusal }
  } catch (failure) {
    return { error: transportError(failure), isRefusal: false }
  }
}
