import { decodeQueryValue, encodeQuery, type QueryParams } from '@/base/query-text'
import type { BarePageUrl, PageQuery, PageUrl } from './types'

/** `pageUrl('/subPkg/hub-detail/hub-detail', { id, sub })`: values are encoded, empty ones left out. */
export function pageUrl(page: BarePageUrl, params: QueryParams): PageUrl {
  const query = encodeQuery(params)
  return query ? `${page}?${query}` : page
}

/** "/subPkg/login/login?a=1" or "subPkg/login/login" to the route path, without slash and query. */
export function routePathOf(url: string): string {
  return url.split('?', 1)[0]!.replace(/^\/+/, '')
}

/** Queries reach pages decoded. "+" stays "+", since callers encode with `encodeURIComponent`. */
export function parseQuery(url: string): PageQuery {
  const query: Record<string, string> = {}
  const at = url.indexOf('?')
  if (at < 0) return query
  for (const part of url.slice(at + 1).split('&')) {
    if (!part) continue
    const eq = part.indexOf('=')
    const name = eq < 0 ? part : part.slice(0, eq)
    query[decodeQueryValue(name)] = eq < 0 ? '' : decodeQueryValue(part.slice(eq + 1))
  }
  return query
}
