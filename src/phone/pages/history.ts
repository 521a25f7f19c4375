/**
 * Mirrors the page stack in the browser's history, one entry a page above a base entry, so that the browser's back
 * button becomes the phone's back key and a reload finds its place.
 *
 * The browser moves through its history at its own pace, and a link may open while it is on its way. So a press of the
 * back key is told by where it leads and never by time: to an earlier entry, and not to one that we have asked for.
 */
interface Entry {
  depth: number
}

const RETRY_MS = 50

let urls: readonly string[] = []
/** The entry that was open when we last looked. */
let place = 0
/** While the browser takes a step that we have asked for: the key of the entry it leads to, or "" where it has none. */
let destination: string | undefined
let leaving = false

let onBackKey: (hasMoved: boolean) => void = () => {}
let onOutsideUrl: (url: string) => Promise<void> = async () => {}

/** Null after a link or the address bar has opened another place inside the app. */
function openEntry(): Entry | null {
  return history.state as Entry | null
}

/**
 * True when this document was reloaded in the middle of a run, so that an earlier stack may be taken up again.
 * `onBackKey` hears whether the browser has moved the page out by itself, as after a swipe from the edge of an iPhone.
 * `onOutsideUrl` resolves when it has opened the page or turned it away.
 */
export function startHistory(handlers: {
  onBackKey: (hasMoved: boolean) => void
  onOutsideUrl: (url: string) => Promise<void>
}): boolean {
  onBackKey = handlers.onBackKey
  onOutsideUrl = handlers.onOutsideUrl
  history.scrollRestoration = 'manual'
  const resumed = openEntry()?.depth !== undefined
  if (!resumed) history.replaceState({ depth: 0 } satisfies Entry, '')
  addEventListener('popstate', followBrowser)
  // A drag gives no click, and a screen reader may give nothing else.
  for (const touch of ['pointerup', 'click', 'keydown']) addEventListener(touch, settle, { capture: true, once: true })
  return resumed
}

/** `stack` holds the URL of each open page, the front one last. */
export function mirrorStack(stack: readonly string[]): void {
  urls = stack
  settle()
}

function settle(): void {
  const entry = openEntry()
  if (!entry || destination !== undefined || leaving) return
  place = entry.depth
  // Where that can't be done, the entries of closed pages stay. Each serves for one more press of the back key.
  if (place > urls.length && stepBy(urls.length - place)) return
  // Safari and Firefox step over entries that were made before the first touch.
  const isTouched = navigator.userActivation?.hasBeenActive ?? true
  while (isTouched && place < urls.length) {
    place += 1
    history.pushState({ depth: place } satisfies Entry, '', addressOf(place))
  }
  history.replaceState({ depth: place } satisfies Entry, '', addressOf(urls.length))
}

function addressOf(depth: number): string {
  return `/#${urls[depth - 1] ?? ''}`
}

/**
 * By our own entries: the browser's history also holds one for each page that was opened inside a frame. Without
 * `window.navigation` we can't tell our own step back from the back key. There we never step back.
 */
function stepBy(steps: number): boolean {
  const navigation = window.navigation as Navigation | undefined
  if (!navigation) {
    if (steps < 0) return false
    destination = ''
    history.go(steps)
    return true
  }
  const target = navigation.entries()[(navigation.currentEntry?.index ?? 0) + steps]
  if (!target) return false
  destination = target.key
  const { committed, finished } = navigation.traverseTo(target.key)
  finished?.catch(() => {})
  committed?.catch(() => {
    // A link or the back key has called it off, or a reload has begun: until that is through, each further step is refused
    // at once, and trying without a pause would stop the phone.
    if (destination !== target.key) return
    destination = undefined
    setTimeout(settle, RETRY_MS)
  })
  return true
}

function followBrowser({ hasUAVisualTransition = false }: PopStateEvent): void {
  const entry = openEntry()
  if (!entry) {
    leaving = false
    place += 1
    history.replaceState({ depth: place } satisfies Entry, '')
    void onOutsideUrl(location.hash.slice(1)).then(settle)
    return
  }
  const isBack = entry.depth < place
  const isAskedFor = destination !== undefined && destination === window.navigation?.currentEntry?.key
  place = entry.depth
  destination = undefined
  if (isBack && !isAskedFor) {
    onBackKey(hasUAVisualTransition)
    returnAhead()
  }
  settle()
}

/** A press of the back key that has closed no page leaves us one entry too early. */
function returnAhead(): void {
  if (!leaving && place < urls.length) stepBy(1)
}

/** Leaves the app for whatever was open before it; without such a place the app stays. */
export function leaveApp(): void {
  leaving = true
  history.go(-(openEntry()?.depth ?? 0) - 1)
  // No browser tells that there is no such place. Who touches the app is still here.
  addEventListener('pointerup', stay, { once: true })
}

function stay(): void {
  leaving = false
  returnAhead()
  settle()
}
