/** The way to the login page and back to where a person wanted to go. */
import { localText } from '@/locale/lookup'
import { showToast } from '@/phone/layers/feedback'
import {
  findRoute,
  pageUrl,
  pushPage,
  relaunchPage,
  routePathOf,
  switchTab,
  topPage,
  type PageUrl,
} from '@/phone/pages'
import { storage } from '@/phone/storage/storage'
import { LOGIN_ROUTE } from '@/routes/access'
import { dockedSectionOf, MSG_HUB_TAB, setPendingMsgHubSection } from './message-hub'
import { isLoggedIn } from './session-store'

const LOGIN_URL = `/${LOGIN_ROUTE}` as const
const MINE_TAB = '/pages/mine/mine'
const REDIRECT_TAB_KEY = 'login_redirect_tab'

export function isTabRoute(route: string): boolean {
  return findRoute(route)?.tab !== undefined
}

/** Opens the login page; after the login the person lands on `target`, by default the current page. */
export function redirectToLogin(target?: PageUrl): void {
  if (topPage()?.route.path === LOGIN_ROUTE) return
  const login = pageUrl(LOGIN_URL, { redirect: returnTarget(target ?? topPage()?.url) })
  relaunchPage(login).catch(() => pushPage(login))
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

/** Like `ensureLogin`, with a word of why. */
export function requireLogin(target?: PageUrl, message = localText(['请先登录', 'Please sign in first'])): boolean {
  if (isLoggedIn()) return true
  if (message) showToast(message)
  redirectToLogin(target)
  return false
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
