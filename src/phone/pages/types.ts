import type { Component, ShallowRef } from 'vue'
import type { EventBus } from '@/base/event-bus'

export type PageMotion = 'slide' | 'fade-in' | 'none'

/** One entry of the page table: what the phone must know of a page before it loads its code. */
export interface PageRoute {
  /** Without a leading slash: "subPkg/login/login". */
  readonly path: string
  /** The page has no other language, nor have the dialogs and toasts that stand over it. */
  readonly language?: 'zh'
  /** Its place in the tab bar; tab pages stay alive. */
  readonly tab?: number
  /** The page draws its own top bar. */
  readonly ownBar?: boolean
  readonly pullDown?: boolean
  readonly background?: string
  readonly motion?: PageMotion
}

/** The phone knows no page of the app: each table of pages adds its paths here, by `declare module`. */
export interface PagePaths {}

export type BarePageUrl = `/${PagePaths[keyof PagePaths]}`

/** The address of a page that exists. `pageUrl` builds one with a query; `toPageUrl` checks one from outside. */
export type PageUrl = BarePageUrl | `${BarePageUrl}?${string}`

export type PageQuery = Readonly<Record<string, string>>

/** What a page answers when the phone asks for a card of it. */
export interface PageShare {
  title: string
  path: string
  imageUrl?: string
}

export interface PageHooks {
  show: Set<() => void>
  hide: Set<() => void>
  unload: Set<() => void>
  /** A handler that returns true has used the press. */
  back: Set<() => boolean>
  pullDown: Set<() => void>
  share: Set<() => PageShare>
  scroll: Set<(top: number) => void>
}

/** Events between a page and the one that opened it, in both directions. */
export type PageChannel = EventBus<Record<string, unknown>> & {
  /** Settles when the opened page has left, with or without a result. */
  readonly closed: Promise<void>
}

export interface Page {
  readonly id: number
  readonly route: PageRoute
  /** "/" + path, with the query as it was given. */
  readonly url: PageUrl
  readonly query: PageQuery
  readonly motion: PageMotion
  /** It was open before the browser reloaded the app, and may take up its work again. */
  readonly isResumed: boolean
  readonly channel: PageChannel
  readonly hooks: PageHooks
  /** Loaded when the page first comes to the front. */
  readonly component: ShallowRef<Component | null>
  /** What scrolls when a finger moves the page; null until the page is on the screen. */
  readonly scroller: ShallowRef<HTMLElement | null>
  readonly look: {
    /** Set by the page; empty shows the title of its table entry. A function follows the language. */
    title: string | (() => string)
    /** Classes of the page's root, such as "glow" or "travel". */
    classes: string
    barColor: string
    barBackground: string
    refreshing: boolean
    /** Its code could not be loaded. */
    failed: boolean
    /** On top of the stack while the app is in front. */
    front: boolean
    /** Another page lies over it: "soon" while that one is still sliding in. */
    covered: '' | 'soon' | 'now'
    /** Gone from the stack, still sliding out. */
    leaving: PageMotion | ''
  }
}
