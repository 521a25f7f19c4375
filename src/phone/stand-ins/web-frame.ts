/**
 * The frame of a web page inside the app. What the page wants from the phone it posts to its parent window:
 *
 *     parent.postMessage({ webView: 'message', data: 'anything' }, originOfTheApp)
 *
 * A page that lies over the app can also store a text for it, and close itself:
 *
 *     parent.postMessage({ webView: 'store', key: 'result', value: 'text' }, originOfTheApp)
 *     parent.postMessage({ webView: 'close' }, originOfTheApp)
 */
import { onUnmounted, type ShallowRef } from 'vue'
import { toRecord, toText } from '@/base/fields'
import type { Page } from '../pages'

interface WebFrameEvents {
  message?: (data: unknown) => void
  store?: (key: string, value: string) => void
  close?: () => void
}

/** Texts that web pages and the app keep for each other while the app runs. */
export const sharedStorage = new Map<string, string>()

type FrameRef = Readonly<ShallowRef<HTMLIFrameElement | null>>

/** The frames of the pages that show a web view. */
export const pageFrames = new Map<Page, FrameRef>()

/** The address as a frame may open it: "" for scripts and everything else that would run as a part of the app. */
export function frameAddress(url: string): string {
  try {
    const { protocol, href } = new URL(url, location.href)
    return protocol === 'https:' || protocol === 'http:' ? href : ''
  } catch {
    return ''
  }
}

/** Whose page a frame would show; "" when it would show none. */
export function hostOf(url: string): string {
  const address = frameAddress(url)
  return address && new URL(address).host
}

export function isForeign(address: string): boolean {
  return address !== '' && new URL(address).origin !== location.origin
}

/**
 * A frame doesn't tell whether its page could be loaded, so this asks for the page once more. Another site may refuse that
 * and still be shown in a frame, so it counts as reachable while the phone is online.
 */
export async function isReachable(address: string): Promise<boolean> {
  if (isForeign(address) && navigator.onLine) return true
  return fetch(address, { method: 'HEAD', mode: 'no-cors' }).then(
    () => true,
    () => false,
  )
}

/** Keeps a foreign page from leading the whole app away. Undefined, so no limits, for our own. */
export function sandboxFor(address: string): string | undefined {
  if (!isForeign(address)) return undefined
  return 'allow-scripts allow-same-origin allow-forms allow-modals allow-popups allow-popups-to-escape-sandbox'
}

/** Hears only what comes from the frame's own window. */
export function hearFrame(frame: FrameRef, events: WebFrameEvents): void {
  function onMessage({ source, data }: MessageEvent<unknown>): void {
    if (!source || source !== frame.value?.contentWindow) return
    const { webView, data: content, key, value } = toRecord(data)
    if (webView === 'message') events.message?.(content)
    if (webView === 'store') events.store?.(toText(key), toText(value))
    if (webView === 'close') events.close?.()
  }
  addEventListener('message', onMessage)
  onUnmounted(() => removeEventListener('message', onMessage))
}
