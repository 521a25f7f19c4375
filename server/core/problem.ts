import type { FastifyError, FastifyInstance, FastifyRequest } from 'fastify'
import { firstText } from '@/base/fields'

/** The app's languages. */
export type Locale = 'zh-Hans' | 'en'

/** What the app shows to its user, in both of its languages. */
export type Texts = readonly [zh: string, en: string]

/**
 * Throw it anywhere in a route: the answer is `{ error: code, message, ...details }` with this status.
 * `retryAfterSeconds` among the details also becomes the answer's "Retry-After".
 */
export class ApiProblem extends Error {
  constructor(
    readonly status: number,
    readonly code: string,
    readonly texts: Texts,
    readonly details: Readonly<Record<string, unknown>> = {},
  ) {
    super(texts[1])
  }
}

export function notFound(): ApiProblem {
  return new ApiProblem(404, 'NOT_FOUND', ['没有找到', 'Not found'])
}

export function forbidden(): ApiProblem {
  return new ApiProblem(403, 'FORBIDDEN', ['没有权限', 'You have no access to this'])
}

export function answerProblems(app: FastifyInstance): void {
  app.setNotFoundHandler(() => {
    throw notFound()
  })
  app.setErrorHandler((error: FastifyError | ApiProblem, request, reply) => {
    const { status, code, texts, details } = error instanceof ApiProblem ? error : problemOf(error)
    // The address may carry a token or a code, so only the route is named.
    if (status >= 500) console.error(`[server] ${request.method} ${request.routeOptions.url} failed`, error)
    reply.code(status).header('cache-control', 'no-store')
    if (details.retryAfterSeconds) reply.header('retry-after', details.retryAfterSeconds)
    return reply.send({ error: code, message: textFor(request, texts), ...details })
  })
}

export function tooLarge(): ApiProblem {
  return new ApiProblem(413, 'TOO_LARGE', [
    '内容过大，请换小一些的再试',
    'This is too large. Please try something smaller',
  ])
}

export function diskFull(): ApiProblem {
  return new ApiProblem(507, 'DISK_FULL', [
    '服务器空间已满，暂时无法保存，请稍后再试',
    'The server has no room left and can’t save this now. Please try again later',
  ])
}

/** What went wrong inside stays inside. */
function problemOf({ statusCode = 500, code }: FastifyError): ApiProblem {
  if (code === 'SQLITE_FULL' || code === 'ENOSPC') return diskFull()
  if (statusCode === 413) return tooLarge()
  if (statusCode < 500) return new ApiProblem(statusCode, 'BAD_REQUEST', ['请求有误', 'The request is not right'])
  return new ApiProblem(500, 'SERVER_ERROR', [
    '服务器出错了，请稍后再试',
    'Something went wrong. Please try again later',
  ])
}

/** In the language of the app that asks. */
export function textFor(request: FastifyRequest, [zh, en]: Texts): string {
  return speaksEnglish(request) ? en : zh
}

export const localeOf = (request: FastifyRequest): Locale => (speaksEnglish(request) ? 'en' : 'zh-Hans')

export function speaksEnglish({ query, body, headers }: FastifyRequest): boolean {
  const language = firstText(query, 'locale') || firstText(body, 'locale') || (headers['accept-language'] ?? '')
  return language.toLowerCase().startsWith('en')
}
