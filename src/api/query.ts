import { encodeQuery, type QueryParams } from '@/base/query-text'
import { getAppLocale } from '@/locale/lookup'

/** Asks the server to answer in the person's language. */
function localeQueryParam(): string {
  return `locale=${encodeURIComponent(getAppLocale())}`
}

export function withLocaleQuery(path: string): string {
  return path + (path.includes('?') ? '&' : '?') + localeQueryParam()
}

/** Adds the params that have a value. */
export function appendQueryParams(path: string, params: QueryParams): string {
  const query = encodeQuery(params)
  return query ? path + (path.includes('?') ? '&' : '?') + query : path
}
