/**
 * The link that opened the app. A browser has only addresses, so a link of the product arrives as one:
 * "/app/inst/5", or any address with "?launch=" and the link ("tarnwell://app/inst/5"), encoded.
 */
let latest: string | undefined

/** "/app/inst/5" or "tarnwell://app/inst/5"; "" when the app was opened without a link. */
export function getLaunchArguments(): string {
  // The page stack takes over the address bar at the start, but the browser remembers what it loaded.
  latest ??= linkIn(performance.getEntriesByType('navigation')[0]?.name ?? location.href)
  return latest
}

/**
 * Calls `listener` when another link reaches the running app: "#/app/inst/5", put into its address.
 * A link that is opened in a window of its own starts the app there.
 */
export function onNewIntent(listener: (launchArguments: string) => void): () => void {
  const watch = new AbortController()
  const take = ({ state }: PopStateEvent) => {
    // The way back and forth leads by the address again; it then has a state.
    const link = state === null ? linkIn(location.href) : ''
    if (!link) return
    latest = link
    listener(link)
  }
  addEventListener('popstate', take, { signal: watch.signal })
  return () => watch.abort()
}

export function linkIn(address: string): string {
  const { pathname, search, searchParams, hash } = new URL(address)
  const inside = hash.slice(1)
  if (inside.startsWith('/app/')) return inside
  return searchParams.get('launch') ?? (pathname.startsWith('/app/') ? pathname + search : '')
}
