/**
 * The way to the login page and back to where a person wanted to go. A button that needs an account asks by
 * `requireLogin`, a page by `ensureLogin`.
 */
import { nextTick } from 'vue'
import { localText } from '@/locale/lookup'
import { showToast } from '@/phone/layers/feedback'
import {
  findRoute,
  pageUrl,
  pushPage,
  relaunchPage,
  replacePage,
  routePathOf,
  switchTab,
  topPage,
  type PageUrl,
} from '@/phone/pages'
import { storage } from '@/phone/storage/storage'
import { LOGIN_ROUTE } from '@/routes/page-table'
import { dockedSectionOf, MSG_HUB_TAB, setPendingMsgHubSection } from './message-hub'
import { isLoggedIn } from './session-store'

const LOGIN_URL = `/${LOGIN_ROUTE}` as const
const MINE_TAB = '/pages/mine/mine'
const REDIRECT_TAB_KEY = 'login_redirect_tab'
/** Stands in place of a target: the login page closes, and the page beneath it is there as it was left. */
export const PAGE_BENEATH = 'beneath'

export function isTabRoute(route: string): boolean {
  return findRoute(route)?.tab !== undefined
}

/**
 * Closes every page and opens the login page, for a session that has ended. After the login the person lands on
 * `target`, by default the current page.
 */
export function redirectToLogin(target?: PageUrl): void {
  if (topPage()?.route.path === LOGIN_ROUTE) return
  const login = pageUrl(LOGIN_URL, { redirect: returnTarget(target ?? topPage()?.url) })
  relaunchPage(login).catch(() => pushPage(login))
}

/** For a guest on the way to `target`. The pages that are open stay, and going back leads to them. */
export function signInOnTheWayTo(target: PageUrl, open: typeof pushPage | typeof replacePage): void {
  if (topPage()?.route.path !== LOGIN_ROUTE) void open(pageUrl(LOGIN_URL, { redirect: target }))
}

/** For pages inside the tabs: the login panel of the profile tab takes over, and the tab bar stays. */
export function redirectToLoginKeepingTabBar(target: PageUrl): void {
  if (isLoggedIn()) return
  const url = returnTarget(target)
  const section = dockedSectionOf(url)
  if (section) setPendingMsgHubSection(section)
  if (url) storage.set(REDIRECT_TAB_KEY, section ? MSG_HUB_TAB : url)
  void switchTab(MINE_TAB)
}

/** Nobody wants to land on the login page after a login. */
function returnTarget(url?: PageUrl): PageUrl | '' {
  return !url || url.startsWith(LOGIN_URL) ? '' : url
}

export function hasLoginRedirectTab(): boolean {
  return Boolean(storage.get(REDIRECT_TAB_KEY))
}

/** The target that the profile tab's login panel opens after a login; read once, then forgotten. */
export function consumeLoginRedirectTab(): string {
  const target = String(storage.get(REDIRECT_TAB_KEY) ?? '')
  storage.remove(REDIRECT_TAB_KEY)
  return target
}

/** True with a session; otherwise the person is sent to log in. */
export function ensureLogin(target?: PageUrl): boolean {
  if (isLoggedIn()) return true
  const url = target ?? topPage()?.url
  if (url && (`/${routePathOf(url)}` === MINE_TAB || dockedSectionOf(url))) redirectToLoginKeepingTabBar(url)
  else redirectToLogin(target)
  return false
}

/**
 * For whatever needs an account on a page that doesn't: true with a session. A guest signs in on a page above this one,
 * and comes back to it with all that was chosen there. Then `goOn` runs; it should only open what was asked for, and
 * leave what can't be taken back to another tap.
 */
export function requireLogin(goOn?: () => unknown, message = localText(['请先登录', 'Please sign in first'])): boolean {
  if (isLoggedIn()) return true
  if (message) showToast(message)
  void signInAbove(goOn)
  return false
}

async function signInAbove(goOn?: () => unknown): Promise<void> {
  const page = topPage()
  if (page?.route.path === LOGIN_ROUTE) return
  const login = await pushPage(pageUrl(LOGIN_URL, { redirect: PAGE_BENEATH }))
  await login?.closed
  // By then the page has noticed that it is in front again, and whose it is.
  await nextTick()
  if (isLoggedIn() && topPage() === page) goOn?.()
}

/** Where a login leads back to when a review was about to be written. */
export function buildReviewWriteReturnUrl(id?: string | number, scope = '', mode = '', reviewId = ''): PageUrl {
  const isLater = mode === 'followup' || mode === 'edit'
  return pageUrl('/subPkg/institution-review-write/institution-review-write', {
    id,
    scope: scope === 'hub' ? scope : '',
    ...(isLater && { mode, reviewId }),
  })
}
