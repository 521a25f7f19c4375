/**
 * Mirrors the page stack in the browser's history, one entry a page above a base entry, so that the browser's back
 * button becomes the phone's back key and a reload finds its place.
 *
 * The browser moves through its history at its own pace. So nothing here assumes where it stands: `settle` compares the
 * entry that is open with the one that should be, and takes one step at a time towards it.
 */
interface Entry {
  depth: number
}

let urls: readonly string[] = []
/** The highest entry that still exists ahead of or at the open one. */
let furthest = 0
/** The entry that was open when we last looked. */
let place = 0
/** Runs while the event of a step that we took ourselves has not come yet. */
let stepping: ReturnType<typeof setTimeout> | undefined
let leaving = false
/** A step that takes longer was called off, as by a link that was opened meanwhile. */
const STEP_MS = 1000

let onBackKey: () => void = () => {}
let onOutsideUrl: (url: string) => void = () => {}

function openDepth(): number {
  return (history.state as Entry | null)?.depth ?? 0
}

/** True when this document was reloaded in the middle of a run, so that an earlier stack may be taken up again. */
export function startHistory(handlers: { onBackKey: () => void; onOutsideUrl: (url: string) => void }): boolean {
  onBackKey = handlers.onBackKey
  onOutsideUrl = handlers.onOutsideUrl
  history.scrollRestoration = 'manual'
  const resumed = (history.state as Entry | null)?.depth !== undefined
  if (!resumed) history.replaceState({ depth: 0 } satisfies Entry, '')
  furthest = openDepth()
  addEventListener('popstate', followBrowser)
  return resumed
}

/** `stack` holds the URL of each open page, the front one last. */
export function mirrorStack(stack: readonly string[]): void {
  urls = stack
  settle()
}

function settle(): void {
  if (stepping || leaving) return
  const depth = (place = openDepth())
  const wanted = urls.length
  if (depth === wanted) {
    history.replaceState({ depth } satisfies Entry, '', addressOf(depth))
  } else if (depth > wanted || furthest >= wanted) {
    stepping = setTimeout(giveUpStep, STEP_MS)
    goBy(wanted - depth)
  } else {
    furthest = depth + 1
    history.pushState({ depth: furthest } satisfies Entry, '', addressOf(furthest))
    settle()
  }
}

function giveUpStep(): void {
  stepping = undefined
  // What could not be reached ahead is made anew.
  furthest = openDepth()
  settle()
}

/** By our own entries: the browser's history also holds one for each page that was opened inside a frame. */
function goBy(steps: number): void {
  const entries = window.navigation?.entries() ?? []
  const target = entries[(window.navigation?.currentEntry?.index ?? 0) + steps]
  if (!target) return history.go(steps)
  const { committed, finished } = window.navigation.traverseTo(target.key)
  for (const step of [committed, finished]) step?.catch(() => {})
}

function addressOf(depth: number): string {
  return `/#${urls[depth - 1] ?? ''}`
}

function followBrowser(): void {
  if ((history.state as Entry | null) === null) {
    // A link or the address bar opened another place inside the app.
    const url = location.hash.slice(1)
    furthest = place + 1
    place = furthest
    history.replaceState({ depth: place } satisfies Entry, '')
    onOutsideUrl(url)
    settle()
    return
  }
  place = openDepth()
  if (stepping) {
    clearTimeout(stepping)
    stepping = undefined
    settle()
    return
  }
  if (place < urls.length) onBackKey()
  settle()
}

/** Leaves the app for whatever was open before it; without such a place the app stays. */
export function leaveApp(): void {
  leaving = true
  history.go(-openDepth() - 1)
  setTimeout(() => {
    leaving = false
    settle()
  }, 500)
}
