/** The way to the login page and back to where a person wanted to go. */
import { localText } from '@/locale/lookup'
import { showToast } from '@/phone/layers/feedback'
import { findRoute, pushPage, relaunchPage, routePathOf, switchTab, topPage } from '@/phone/pages'
import { storage } from '@/phone/storage/storage'
import { LOGIN_ROUTE } from '@/routes/access'
import { dockedSectionOf, MSG_HUB_TAB, setPendingMsgHubSection } from './message-hub'
import { isLoggedIn } from './session-store'

const LOGIN_URL = `/${LOGIN_ROUTE}`
const MINE_TAB = '/pages/mine/mine'
const REDIRECT_TAB_KEY = 'login_redirect_tab'

export function isTabRoute(route: string): boolean {
  return findRoute(route)?.tab !== undefined
}

/** Opens the login page; after the login the person lands on `target`, by default the current page. */
export function redirectToLogin(target?: string): void {
  if (topPage()?.route.path === LOGIN_ROUTE) return
  const url = returnTarget(target || topPage()?.url || '')
  const login = url ? `${LOGIN_URL}?redirect=${encodeURIComponent(url)}` : LOGIN_URL
  relaunchPage(login).catch(() => pushPage(login))
}

/** For pages inside the tabs: the login panel of the profile tab takes over, and the tab bar stays. */
export function redirectToLoginKeepingTabBar(target: string): void {
  if (isLoggedIn()) return
  const url = returnTarget(target)
  const section = dockedSectionOf(url)
  if (section) setPendingMsgHubSection(section)
  if (url) storage.set(REDIRECT_TAB_KEY, section ? MSG_HUB_TAB : url)
  void switchTab(MINE_TAB)
}

/** Nobody wants to land on the login page after a login. */
function returnTarget(url: string): string {
  const target = url && !url.startsWith('/') ? `/${url}` : url
  return target.startsWith(LOGIN_URL) ? '' : target
}

/** The target that the profile tab's login panel opens after a login; read once, then forgotten. */
export function consumeLoginRedirectTab(): string {
  const target = String(storage.get(REDIRECT_TAB_KEY) ?? '')
  storage.remove(REDIRECT_TAB_KEY)
  return target
}

/** True with a session; otherwise the person is sent to log in. */
export function ensureLogin(target?: string): boolean {
  if (isLoggedIn()) return true
  const url = target || topPage()?.url || ''
  if (`/${routePathOf(url)}` === MINE_TAB || dockedSectionOf(url)) redirectToLoginKeepingTabBar(url)
  else redirectToLogin(target)
  return false
}

/** Like `ensureLogin`, with a word of why. */
export function requireLogin(target?: string, message = localText(['请先登录', 'Please sign in first'])): boolean {
  if (isLoggedIn()) return true
  if (message) showToast(message)
  redirectToLogin(target)
  return false
}

/** Where a login leads back to when a review was about to be written. */
export function buildReviewWriteReturnUrl(id?: string | number, scope = '', mode = '', reviewId = ''): string {
  const isLater = mode === 'followup' || mode === 'edit'
  const query = [
    id !== undefined && id !== '' && `id=${encodeURIComponent(id)}`,
    scope === 'hub' && 'scope=hub',
    isLater && `mode=${mode}`,
    isLater && reviewId && `reviewId=${encodeURIComponent(reviewId)}`,
  ].filter(Boolean)
  return ['/subPkg/institution-review-write/institution-review-write', query.join('&')].filter(Boolean).join('?')
}
