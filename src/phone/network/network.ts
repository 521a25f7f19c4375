/** "unknown" wherever the browser doesn't tell: a computer never names its kind of network. */
type NetworkType = 'none' | 'wifi' | 'ethernet' | '2g' | '3g' | '4g' | '5g' | 'unknown'

interface Connection extends EventTarget {
  readonly type?: string
  readonly effectiveType?: string
}

function connection(): Connection | undefined {
  return (navigator as { connection?: Connection }).connection
}

/** "none" only when the phone is sure to be offline. */
export function getNetworkType(): NetworkType {
  const { type, effectiveType } = connection() ?? {}
  if (!navigator.onLine || type === 'none') return 'none'
  if (type === 'wifi' || type === 'ethernet') return type
  // Without a cellular `type`, `effectiveType` only says how fast the network seems.
  if (type === 'cellular' && effectiveType) return effectiveType.replace('slow-', '') as NetworkType
  return 'unknown'
}

/** Calls `listener` with each new type until the returned function is called. */
export function onNetworkChange(listener: (type: NetworkType) => void): () => void {
  const watch = new AbortController()
  const { signal } = watch
  let known = getNetworkType()
  const follow = () => {
    const type = getNetworkType()
    if (type === known) return
    known = type
    listener(type)
  }
  addEventListener('online', follow, { signal })
  addEventListener('offline', follow, { signal })
  connection()?.addEventListener('change', follow, { signal })
  return () => watch.abort()
}
