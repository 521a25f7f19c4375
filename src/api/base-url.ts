/** Where the API server is. */
import { API_BASE_SETTING, FORMER_API_HOST_SETTING } from '@/base/settings'
import { appOrigin } from '@/phone/device/system'

/** Scheme, host, port and perhaps a path, without a slash at the end. */
export function getApiBaseUrl(): string {
  return (API_BASE_SETTING || appOrigin()).replace(/\/+$/, '')
}

/** The absolute URL of a path on the API server; a missing slash is added. */
export function buildApiUrl(path: string): string {
  return getApiBaseUrl() + (path.startsWith('/') ? path : `/${path}`)
}

/** Whether the API server itself is asked, so that a token may go along. */
export function isApiUrl(url: string): boolean {
  try {
    return new URL(url).origin === new URL(getApiBaseUrl()).origin
  } catch {
    return false
  }
}

/** Hosts under which earlier versions stored absolute URLs of the API server. */
const LEGACY_HOSTS = new Set(['127.0.0.1', 'localhost', FORMER_API_HOST_SETTING].filter(Boolean))

/** Moves a stored absolute URL from a former address of the server to the present one. */
export function rewriteLegacyApiHost(url: unknown): string {
  if (typeof url !== 'string') return ''
  const text = url.trim()
  const [origin, scheme, host, port] = /^(https?):\/\/([^/?#:]+)(?::(\d+))?(?=[/?#]|$)/i.exec(text) ?? []
  if (!origin || !scheme || !host) return text
  const isOldTestServer = scheme.toLowerCase() === 'http' && port === '3000' && /^\d+(\.\d+){3}$/.test(host)
  return LEGACY_HOSTS.has(host.toLowerCase()) || isOldTestServer ? getApiBaseUrl() + text.slice(origin.length) : text
}
