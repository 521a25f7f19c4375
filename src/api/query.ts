import { getAppLocale } from '@/locale/lookup'

/** Asks the server to answer in the person's language. */
export function localeQueryParam(): string {
  return `locale=${encodeURIComponent(getAppLocale())}`
}

export function withLocaleQuery(path: string): string {
  return path + (path.includes('?') ? '&' : '?') + localeQueryParam()
}

/** Adds the params that have a value. */
export function appendQueryParams(path: string, params: Readonly<Record<string, unknown>>): string {
  const query = Object.entries(params)
    .filter(([, value]) => value !== undefined && value !== null && value !== '')
    .map(([name, value]) => `${encodeURIComponent(name)}=${encodeURIComponent(String(value))}`)
    .join('&')
  return query ? path + (path.includes('?') ? '&' : '?') + query : path
}
