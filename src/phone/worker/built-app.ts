/**
 * The built app, kept for starts without network. A page and all that it can load come from one build: names in
 * "assets" carry the hash of their content, and the start page of a new build takes its place after the last of them.
 */
import { answerWith } from './ranges'
import { scope, type Route } from './scope'

export interface BuiltApp {
  /** The text of index.html. */
  page: string
  /** Paths such as "/assets/index-4f2a.js". */
  assets: readonly string[]
  /** Everything else that the app ships, with a hash of the content: kept once it was used. */
  shipped: Readonly<Record<string, string>>
}

/** Filled in by the build; null while the app is served from its sources. */
declare const __BUILT_APP__: BuiltApp | null
const app = __BUILT_APP__

const CACHE = 'tarnwell-app'
const PAGE = '/'
/** Half of the connections that a browser opens to a server, so that the running page keeps the rest. */
const FETCHES_AT_ONCE = 3
const openCache = () => caches.open(CACHE)

/** What needs no worker, so that neither a start nor the app's requests wait until it has woken up. */
export function routesPastWorker(): Route[] {
  const at = (pathname: string) => ({ urlPattern: { baseURL: location.origin, pathname } })
  const folders = Object.keys(app?.shipped ?? {}).map(path => path.replace(/^(\/[^/]+\/).*/, '$1*'))
  const ours = [PAGE, '/app/*', '/_doc/*', '/_www/*', ...new Set(folders)]
  const start = { urlPattern: { ...at(PAGE).urlPattern, search: '' }, requestMode: 'navigate' as const }
  const kept = app ? [start, at('/assets/*')] : []
  return [
    ...kept.map(condition => ({ condition, source: { cacheName: CACHE } })),
    { condition: { not: { or: ours.map(at) } }, source: 'network' },
  ]
}

/** Nothing for what isn't part of the app, above all the answers of its server. */
export function answerFromApp(request: Request, path: string): Promise<Response> | undefined {
  if (!app) return undefined
  if (path.startsWith('/assets/')) return keptOr(path, request)
  if (request.mode === 'navigate') return /^\/(app\/.*)?$/.test(path) ? keptOr(PAGE, request) : undefined
  return Object.hasOwn(app.shipped, path) ? shippedFile(path, request.headers.get('range')) : undefined
}

/** What the app ships at this path: kept from the first use on. */
export async function shippedFile(path: string, range: string | null): Promise<Response> {
  const answer = await keptAtFirstUse(path)
  return answer.ok && range ? answerWith(await answer.blob(), range) : answer
}

async function keptAtFirstUse(path: string): Promise<Response> {
  const revision = app?.shipped[path]
  if (!revision) return fetch(path)
  const cache = await openCache()
  const name = `${path}?${revision}`
  const kept = await cache.match(name)
  if (kept) return kept
  const answer = await fetch(path)
  if (answer.ok && !isForeignPage(path, answer)) await cache.put(name, answer.clone())
  return answer
}

/**
 * Fetches what is missing of this build. What belongs to no build any more goes when this page alone runs, and runs
 * this build.
 */
export async function keepApp(entry: string): Promise<void> {
  if (!app) return void (await caches.delete(CACHE))
  const cache = await openCache()
  const names = (await cache.keys()).map(({ url }) => url.slice(location.origin.length))
  const missing = app.assets.filter(path => !names.includes(path))
  const fetchMissing = async () => {
    for (let path = missing.shift(); path; path = missing.shift()) {
      let answer = await fetch(path)
      // The browser may have kept such a page itself.
      if (isForeignPage(path, answer)) answer = await fetch(path, { cache: 'no-cache' })
      if (!answer.ok || isForeignPage(path, answer)) throw new Error(`${path} is out of reach`)
      await cache.put(path, answer)
    }
  }
  await Promise.all(Array.from({ length: FETCHES_AT_ONCE }, fetchMissing))
  // As the server sends it: no other site may show the app in a frame and have people tap there.
  const headers = { 'Content-Type': 'text/html; charset=utf-8', 'Content-Security-Policy': "frame-ancestors 'self'" }
  await cache.put(PAGE, new Response(app.page, { headers }))
  const pages = await scope.clients.matchAll({ type: 'window', includeUncontrolled: true })
  if (pages.length > 1 || !app.assets.includes(entry)) return
  const current = new Set([
    PAGE,
    ...app.assets,
    ...Object.entries(app.shipped).map(([path, hash]) => `${path}?${hash}`),
  ])
  await Promise.all(names.filter(name => !current.has(name)).map(name => cache.delete(name)))
}

/** A network that wants a sign-in, or a proxy, may answer every address with a page of its own. */
const isForeignPage = (path: string, answer?: Response) =>
  !/(\/|\.html)$/.test(path) && /html/.test(answer?.headers.get('Content-Type') ?? '')

/** Earlier versions kept such pages as the app's files. A phone that has one starts as on its first visit. */
export async function dropBrokenApp(): Promise<void> {
  const cache = await openCache()
  for (const file of await cache.keys()) {
    if (isForeignPage(new URL(file.url).pathname, await cache.match(file))) return void (await caches.delete(CACHE))
  }
}

async function keptOr(name: string, request: Request): Promise<Response> {
  return (await (await openCache()).match(name)) ?? fetch(request)
}
