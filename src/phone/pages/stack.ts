/**
 * The page stack. One tab page lies at the bottom (unless a link opened another page first), pushed pages above it.
 * Tab pages stay alive while others cover them; a pushed page is new each time and leaves with its state.
 */
import { computed, markRaw, shallowReactive, shallowRef, type Component } from 'vue'
import { sleepMs } from '@/base/timers'
import { isAppInFront, onAppHide, onAppShow } from '../device/app-state'
import { whenDrawn } from '../device/idle'
import { PageNotLoaded, PhoneFailure } from '../failure'
import { ignoreSecondTap } from '../layers/double-tap'
import { createPage } from './create-page'
import { leaveApp, mirrorStack, startHistory } from './history'
import { readSavedStack, saveStack } from './saved-stack'
import { isCodeStuck } from './stuck-code'
import type { Page, PageChannel, PageMotion, PageRoute, PageUrl } from './types'
import { routePathOf } from './urls'

export type NavigationKind = 'push' | 'replace' | 'relaunch' | 'switchTab'
/** Returns false to turn the navigation away; it may start another one instead. */
export type NavigationGuard = (kind: NavigationKind, url: PageUrl) => boolean | void

interface PageSetup {
  routes: readonly PageRoute[]
  /** Loads the code of a page. */
  load: (path: string) => Promise<Component>
  /** The title of a page that has not set its own. Read in a render, so it may follow the language. */
  titleOf: (path: string) => string
  /** The tab that a plain start shows. */
  home: PageUrl
  /** What a tab page shows until its code is there: the way to the other tabs. */
  tabBar: Component
  /** What a page shows whose code could not be loaded. Its event "retry" asks for another try. */
  notLoaded: Component
}

/** How long a page slides in or out. */
const PAGE_MOTION_MS = 260
/** A page whose code takes longer than this shows its frame first. */
const SHOW_FRAME_AFTER_MS = 90

let setup: PageSetup
const guards: NavigationGuard[] = []
const tabs = shallowReactive(new Map<number, Page>())
const currentTab = shallowRef<Page | null>(null)
const pushed = shallowRef<readonly Page[]>([])
const leaving = shallowRef<readonly Page[]>([])

const stack = computed(() => (currentTab.value ? [currentTab.value, ...pushed.value] : pushed.value))

/** Every page that has a frame on the screen, the covered and the leaving ones included. */
export const framedPages = computed(() => [...tabs.values(), ...pushed.value, ...leaving.value])

export function topPage(): Page | undefined {
  return stack.value.at(-1)
}

export function titleOf(page: Page): string {
  const own = page.look.title
  return (typeof own === 'function' ? own() : own) || setup.titleOf(page.route.path)
}

export function tabBarOf({ route }: Page): Component | null {
  return route.tab === undefined ? null : setup.tabBar
}

export function notLoadedOf({ look }: Page): Component | null {
  return look.failed ? setup.notLoaded : null
}

export function findRoute(url: string): PageRoute | undefined {
  const path = routePathOf(url)
  return setup.routes.find(route => route.path === path)
}

/** For addresses that the compiler can't check: from storage, a link or the server. Undefined when there is no such page. */
export function toPageUrl(text: unknown): PageUrl | undefined {
  return typeof text === 'string' && findRoute(text) ? (text.replace(/^\/*/, '/') as PageUrl) : undefined
}

// --- opening and closing ---------------------------------------------------------------------------------------------

interface PushOptions {
  motion?: PageMotion
  /** Listeners on the opened page's channel. */
  events?: Record<string, (payload: unknown) => void>
}

/**
 * Opens a page over the current one. Gives the channel to it, or null when a guard turned the navigation away;
 * rejects when there is no such page or its code can't be loaded. The latter needs no `catch`: when nobody handles it,
 * the app tells the person.
 */
export function pushPage(url: PageUrl, options: PushOptions = {}): Promise<PageChannel | null> {
  return navigate('push', url, async route => {
    const page = createPage(route, url, options.motion)
    for (const [name, listener] of Object.entries(options.events ?? {})) page.channel.on(name, listener)
    await showWhenLoaded(page, () => (pushed.value = [...pushed.value, page]))
    return page
  })
}

/** Opens a page in place of the current one. A tab page stays underneath. */
export function replacePage(url: PageUrl): Promise<PageChannel | null> {
  return navigate('replace', url, async route => {
    const page = createPage(route, url, 'none')
    const old = pushed.value.at(-1)
    await showWhenLoaded(page, () => {
      pushed.value = [...pushed.value.filter(other => other !== old), page]
      if (old) unload(old)
    })
    return page
  })
}

/** Closes everything, tab pages included, and opens one page. */
export function relaunchPage(url: PageUrl): Promise<PageChannel | null> {
  return navigate('relaunch', url, async route => {
    const page = createPage(route, url, 'none')
    await showWhenLoaded(page, () => {
      const old = [...tabs.values(), ...pushed.value]
      tabs.clear()
      pushed.value = []
      currentTab.value = null
      old.forEach(unload)
      if (route.tab === undefined) pushed.value = [page]
      else openTab(page, route.tab)
    })
    return page
  })
}

/** Goes to a tab page and closes what lies over it. A query is dropped. */
export function switchTab(url: PageUrl): Promise<PageChannel | null> {
  return navigate('switchTab', url, async route => {
    if (route.tab === undefined) throw new PhoneFailure('switchTab:fail can not switch to no-tabBar page')
    const page = tabs.get(route.tab) ?? createPage(route, `/${route.path}` as PageUrl, 'none')
    await showWhenLoaded(page, () => {
      const old = pushed.value
      pushed.value = []
      old.forEach(unload)
      openTab(page, route.tab!)
    })
    return page
  })
}

interface BackOptions {
  /** How many pages to close. */
  delta?: number
  motion?: PageMotion
  /** Where to go when no page lies beneath, as after a link; by default to the home tab. */
  atFirstPage?: () => unknown
}

/** The way to leave a page, however it was opened. A tab page stays. */
export async function goBack({ delta = 1, motion, atFirstPage = leaveToHome }: BackOptions = {}): Promise<void> {
  if (stack.value.length < 2) return void (await atFirstPage())
  const steps = Math.max(1, Math.min(delta, stack.value.length - 1))
  const gone = pushed.value.slice(-steps)
  pushed.value = pushed.value.slice(0, -steps)
  const top = gone.at(-1)!
  slideOut(top, motion ?? top.motion)
  gone.forEach(unload)
  settleFront()
}

async function leaveToHome(): Promise<void> {
  if (!currentTab.value) await relaunchPage(setup.home)
}

/** Loads the code of a page ahead of its first opening. */
export async function preloadPage(url: PageUrl): Promise<void> {
  const route = findRoute(url)
  if (route) await setup.load(route.path)
}

/** Guards run in the order in which they came, before every navigation but going back. */
export function addNavigationGuard(guard: NavigationGuard): void {
  guards.push(guard)
}

function mayNavigate(kind: NavigationKind, url: PageUrl): boolean {
  return guards.every(guard => guard(kind, url) !== false)
}

/** Pages show in the order in which they were asked for, whatever they take to load. */
let lastNavigation: Promise<unknown> = Promise.resolve()
/** The newest navigation whose page is not shown yet. The second tap of a double tap asks for the same and joins it. */
let opening: { kind: NavigationKind; url: PageUrl; shown: Promise<Page> } | undefined

async function navigate(
  kind: NavigationKind,
  url: PageUrl,
  open: (route: PageRoute) => Promise<Page>,
): Promise<PageChannel | null> {
  if (!mayNavigate(kind, url)) return null
  const route = findRoute(url)
  if (!route) throw new PhoneFailure(`${kind}:fail page "${routePathOf(url)}" is not found`)
  if (kind !== 'switchTab' && kind !== 'relaunch' && route.tab !== undefined)
    throw new PhoneFailure(`${kind}:fail can not ${kind} a tabbar page`)
  if (opening?.kind !== kind || opening.url !== url) {
    const next = { kind, url, shown: lastNavigation.then(() => open(route)) }
    opening = next
    lastNavigation = next.shown
      .catch(() => {})
      .then(() => {
        if (opening === next) opening = undefined
      })
  }
  const page = await opening.shown
  try {
    await loadComponent(page)
  } catch (error) {
    if (topPage() === page && stack.value.length > 1) {
      page.look.failed = false
      await goBack()
    }
    throw error
  }
  return page.channel
}

async function showWhenLoaded(page: Page, show: () => void): Promise<void> {
  await Promise.race([loadComponent(page), sleepMs(SHOW_FRAME_AFTER_MS)])
  show()
  settleFront()
}

const runningLoads = new WeakMap<Page, Promise<void>>()

/** Whoever asks while the page is loading waits for the same answer. */
function loadComponent(page: Page): Promise<void> {
  const load = runningLoads.get(page) ?? fetchComponent(page).finally(() => runningLoads.delete(page))
  runningLoads.set(page, load)
  return load
}

async function fetchComponent(page: Page): Promise<void> {
  if (page.component.value) return
  page.look.failed = false
  try {
    const component = markRaw(await setup.load(page.route.path))
    // A page that was left meanwhile must not start while it slides out.
    if (!page.look.leaving) page.component.value = component
  } catch (error) {
    if (await isCodeStuck(page.route.path, error)) {
      // By then the page stands on the stack that a reload takes up again.
      await sleepMs(SHOW_FRAME_AFTER_MS)
      location.reload()
      return await new Promise(() => {})
    }
    page.look.failed = true
    throw new PageNotLoaded(`navigateTo:fail ${error instanceof Error ? error.message : 'page code not loaded'}`)
  }
}

function openTab(page: Page, index: number): void {
  tabs.set(index, page)
  currentTab.value = page
}

function unload(page: Page): void {
  setFront(page, false)
  run(page.hooks.unload)
}

function slideOut(page: Page, motion: PageMotion): void {
  if (motion === 'none') return
  ignoreSecondTap()
  page.look.leaving = motion
  leaving.value = [...leaving.value, page]
  setTimeout(() => (leaving.value = leaving.value.filter(other => other !== page)), PAGE_MOTION_MS)
}

// --- who is in front -------------------------------------------------------------------------------------------------

/** Tells the pages who is shown now, and the browser where we are. Runs after every change of the stack. */
export function settleFront(): void {
  const top = topPage()
  if (!top) return
  for (const page of [...tabs.values(), ...pushed.value]) {
    if (page === top) continue
    const isStillSeen = page.look.covered !== 'now' && stack.value.includes(page) && top.motion !== 'none'
    page.look.covered = isStillSeen ? 'soon' : 'now'
    blurIn(page)
    setFront(page, false)
  }
  top.look.covered = ''
  whenDrawn(() => setTimeout(() => top === topPage() && hideCovered(), PAGE_MOTION_MS))
  // Pages of an earlier run come back without their code; they load it when they are seen.
  if (!top.component.value && !runningLoads.has(top))
    void loadComponent(top).catch(error => console.error('[pages]', error))
  setFront(top, isAppInFront())
  mirrorStack(stack.value.map(page => page.url))
  saveStackSoon()
}

let stackSave: ReturnType<typeof setTimeout> | undefined

/** The browser's storage takes its time, and the page that is coming up needs none of it. */
function saveStackSoon(): void {
  clearTimeout(stackSave)
  stackSave = setTimeout(saveStackNow)
}

function saveStackNow(): void {
  clearTimeout(stackSave)
  stackSave = undefined
  saveStack(stack.value)
}

/** Once the page above has come to rest. Earlier it would hold that one up, since a browser styles all that it hides anew. */
function hideCovered(): void {
  for (const { look } of stack.value) if (look.covered) look.covered = 'now'
}

/** Closes the keyboard of a page that goes out of sight. */
function blurIn({ scroller }: Page): void {
  const focused = document.activeElement
  if (focused instanceof HTMLElement && scroller.value?.parentElement?.contains(focused)) focused.blur()
}

function setFront(page: Page, front: boolean): void {
  if (page.look.front === front) return
  page.look.front = front
  run(front ? page.hooks.show : page.hooks.hide)
}

function run(hooks: Set<() => void>): void {
  for (const hook of [...hooks]) {
    try {
      hook()
    } catch (error) {
      console.error('[pages] a page hook failed', error)
    }
  }
}

// --- the back key ----------------------------------------------------------------------------------------------------

/** Layers of the phone itself (dialogs, pickers, previews) take the back key before any page; the newest first. */
const layers: (() => void)[] = []

/** `close` runs when the back key is pressed while this layer is the newest. Returns the function that takes it off. */
export function coverBackKey(close: () => void): () => void {
  layers.push(close)
  return () => {
    const at = layers.lastIndexOf(close)
    if (at >= 0) layers.splice(at, 1)
  }
}

/** What the phone's back key and the arrow in a page's top bar do. */
export function pressBack(): void {
  answerBackKey()
}

function answerBackKey(motion?: PageMotion): void {
  const layer = layers.at(-1)
  if (layer) return layer()
  const page = topPage()
  if (!page) return
  for (const hook of [...page.hooks.back].reverse()) if (hook()) return
  if (page.route.tab === undefined) void goBack({ motion })
  else leaveApp()
}

// --- start -----------------------------------------------------------------------------------------------------------

/** Opens the page that `url` names, or the stack of the run that a reload interrupted. */
export function startPages(options: PageSetup, url: string): void {
  setup = options
  const resumed = startHistory({
    onBackKey: hasMoved => answerBackKey(hasMoved ? 'none' : undefined),
    onOutsideUrl: async text => {
      const outside = toPageUrl(text)
      if (!outside) return
      const open = findRoute(outside)!.tab === undefined ? pushPage : switchTab
      await open(outside).catch(error => console.error('[pages]', error))
    },
  })
  // A busy phone may reload before the timer has run.
  addEventListener('pagehide', () => stackSave !== undefined && saveStackNow())
  onAppShow(settleFront)
  onAppHide(settleFront)
  // Without the pages that this version of the app no longer has.
  const saved = (resumed ? readSavedStack() : []).flatMap(text => toPageUrl(text) ?? [])
  const wanted = saved.length > 0 ? saved : [toPageUrl(url) ?? setup.home]
  for (const each of mayNavigate('relaunch', wanted.at(-1)!) ? wanted : [setup.home]) {
    const route = findRoute(each)!
    const page = createPage(route, each, 'none', saved.length > 0)
    if (route.tab === undefined) pushed.value = [...pushed.value, page]
    else openTab(page, route.tab)
  }
  settleFront()
}
