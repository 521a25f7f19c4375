/** Turns the calls that phone and server share into requests. */
import type { Call } from '@/base/calls'
import { encodeQuery } from '@/base/query-text'
import { publicApiGet, type ApiRequest } from './request'

/** The fields may be left out where none is needed. */
export type SentFields<Fields, Options> = NoInfer<
  object extends Fields ? [fields?: Fields, options?: Options] : [fields: Fields, options?: Options]
>

/** For `apiRequest`. Whoever may be signed in sends it by `send`. */
export function requestOf<Fields, Answer>(
  { method, path: pattern }: Call<Fields, Answer>,
  ...[fields, options]: SentFields<Fields, Pick<ApiRequest, 'timeout'>>
): ApiRequest<Answer> {
  const data: Record<string, unknown> = { ...fields }
  const path = pattern.replace(/:(\w+)/g, (_, name: string) => {
    const value = encodeURIComponent(String(data[name]))
    delete data[name]
    return value
  })
  if (method !== 'GET') return { path, method, data, ...options }
  const query = encodeQuery(data)
  return { path: query ? `${path}?${query}` : path, ...options }
}

/** By `publicApiGet`: a read that anybody may make. */
export function readPublicly<Fields, Answer>(
  call: Call<Fields, Answer>,
  ...[fields, options]: SentFields<Fields, Parameters<typeof publicApiGet>[1]>
): Promise<Answer> {
  return publicApiGet<Answer>(requestOf(call, ...([fields] as SentFields<Fields, object>)).path, options)
}
