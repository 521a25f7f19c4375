/** What a page's components and composables hear from the phone. All are called in `setup`. */
import { hasInjectionContext, inject, onBeforeMount, onUnmounted, provide, type InjectionKey } from 'vue'
import { topPage } from './stack'
import type { Page, PageQuery, PageShare } from './types'

const PAGE: InjectionKey<Page> = Symbol('page')

export function providePage(page: Page): void {
  provide(PAGE, page)
}

/** The page that this component stands on. */
export function usePage(): Page {
  const page = inject(PAGE)
  if (!page) throw new Error('usePage() outside of a page')
  return page
}

/** The function tells whether the person is still on this page: after an answer, nobody is called back from another one. */
export function useIsOnTop(): () => boolean {
  const page = usePage()
  return () => topPage() === page
}

/**
 * Whether the page has no other language than Chinese: in a render the page that the component stands on, in all else,
 * such as an answer to a tap, the page in front.
 */
export function isPageChinese(): boolean {
  const page = hasInjectionContext() ? inject(PAGE, undefined) : topPage()
  return page?.route.language === 'zh'
}

/** Runs once, before the first render, with the decoded query. */
export function onPageLoad(hook: (query: PageQuery) => void): void {
  const page = usePage()
  onBeforeMount(() => hook(page.query))
}

/** Runs each time the page comes to the front. A component that joins a page in front runs it before its first render. */
export function onPageShow(hook: () => void): void {
  const page = usePage()
  onBeforeMount(() => page.look.front && hook())
  listen(page.hooks.show, hook)
}

/** Runs when another page covers this one, when it closes, and when the app leaves the front. */
export function onPageHide(hook: () => void): void {
  listen(usePage().hooks.hide, hook)
}

/** Runs when the page leaves the stack for good, before its last picture has slid out. */
export function onPageUnload(hook: () => void): void {
  listen(usePage().hooks.unload, hook)
}

/** Return true to use the press yourself. The newest handler is asked first. */
export function onBackPress(hook: () => boolean): void {
  listen(usePage().hooks.back, hook)
}

/** For pages whose table entry has `pullDown`; `stopPullDown` ends the indicator. */
export function onPullDown(hook: () => void): void {
  listen(usePage().hooks.pullDown, hook)
}

/** Runs on every move, with the pixels that lie above the screen. */
export function onPageScroll(hook: (top: number) => void): void {
  listen(usePage().hooks.scroll, hook)
}

export function onSharePage(hook: () => PageShare): void {
  listen(usePage().hooks.share, hook)
}

/**
 * The card that a page gives of itself, by default the front one. For a phone whose share menu asks for it: a browser's
 * menu shares the address alone.
 * @public
 */
export function sharePayloadOf(page: Page | undefined = topPage()): PageShare | undefined {
  return page && [...page.hooks.share].at(-1)?.()
}

export function stopPullDown(page: Page | undefined = topPage()): void {
  if (page) page.look.refreshing = false
}

/** Timers that end with their page. They go on while it is covered. Each gives the function that calls it off. */
export function usePageTimers() {
  const isOnTop = useIsOnTop()
  const running = new Set<ReturnType<typeof setTimeout>>()
  const stopAll = () => running.forEach(timer => clearTimeout(timer))
  onPageUnload(stopAll)
  onUnmounted(stopAll)

  function later(task: () => void, ms: number): () => void {
    const timer = setTimeout(() => {
      running.delete(timer)
      task()
    }, ms)
    running.add(timer)
    return () => clearTimeout(timer)
  }

  function every(task: () => void, ms: number): () => void {
    const timer = setInterval(task, ms)
    running.add(timer)
    return () => clearInterval(timer)
  }

  /** For delayed navigations: nothing happens when the page is no longer on top by then. */
  function laterOnTop(task: () => void, ms: number): () => void {
    return later(() => {
      if (isOnTop()) task()
    }, ms)
  }

  return { later, every, laterOnTop }
}

function listen<T>(hooks: Set<T>, hook: T): void {
  hooks.add(hook)
  onUnmounted(() => hooks.delete(hook))
}
