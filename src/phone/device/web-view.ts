/** Web pages inside the app. `stand-ins/web-frame.ts` tells how such a page talks to the phone. */
import { PhoneFailure } from '../failure'
import { topPage } from '../pages'
import { showOverApp } from '../stand-ins/over-app'
import OverlayPage from '../stand-ins/OverlayPage.vue'
import { frameAddress, isForeign, isReachable, pageFrames } from '../stand-ins/web-frame'

export { hostOf, sharedStorage } from '../stand-ins/web-frame'
export { default as WebView } from '../stand-ins/WebView.vue'

// --- over the app's pages --------------------------------------------------------------------------------------------

const overlays = new Map<string, () => void>()

/**
 * Lays a web page over the app's front page, see-through where it paints nothing; one with the same id closes first.
 * Resolves when it has closed: by itself, by the back key, by `closeOverlayPage` or with the page beneath.
 * Rejects when it can't be loaded.
 */
export async function openOverlayPage(id: string, url: string): Promise<void> {
  const address = frameAddress(url)
  if (!address) throw new PhoneFailure(`webview:fail "${url}" is no web address`)
  closeOverlayPage(id)
  let close = () => {}
  const closed = new Promise<void>(resolve => {
    close = () => {
      if (overlays.get(id) === close) overlays.delete(id)
      resolve()
    }
  })
  overlays.set(id, close)
  const beneath = topPage()?.hooks.unload
  beneath?.add(close)
  const takeAway = showOverApp(OverlayPage, { url: address, onClose: close })
  try {
    await Promise.race([closed, failWhenUnreachable(address)])
  } finally {
    close()
    takeAway()
    beneath?.delete(close)
  }
}

export function closeOverlayPage(id: string): void {
  overlays.get(id)?.()
}

/** Never resolves. */
async function failWhenUnreachable(address: string): Promise<never> {
  if (!(await isReachable(address))) throw new PhoneFailure('webview:fail the page could not be loaded')
  return new Promise(() => {})
}

// --- inside a page ---------------------------------------------------------------------------------------------------

export interface ChildWebView {
  /** Runs a script in the web page and gives the value of its last expression. */
  evaluate(script: string): Promise<unknown>
}

/** A browser runs no script in another site's page. */
export const canScriptWebPage = (url: string): boolean => !isForeign(frameAddress(url))

/**
 * The `WebView` on a page of the app, by default on the front one. Undefined as long as its web page can't be scripted:
 * it is not there yet or, in a browser, belongs to another site.
 */
export function findWebView(page = topPage()): ChildWebView | undefined {
  const frame = page && pageFrames.get(page)?.value
  if (!frame || !ownWindowOf(frame)) return undefined
  return {
    async evaluate(script) {
      const target = ownWindowOf(frame)
      if (!target) throw new PhoneFailure('evalJS:fail the page has gone')
      return target.eval(script)
    },
  }
}

function ownWindowOf(frame: HTMLIFrameElement): (Window & { eval: typeof eval }) | undefined {
  try {
    const target = frame.contentWindow as (Window & { eval: typeof eval }) | null
    return target && target.location.href !== 'about:blank' ? target : undefined
  } catch {
    // Another site's window tells nothing of itself.
    return undefined
  }
}
