/** Nobody reaches a page around these: they stand before every navigation. */
import { localText } from '@/locale/lookup'
import { showToast } from '@/phone/layers/feedback'
import {
  addNavigationGuard,
  pushPage,
  replacePage,
  routePathOf,
  type NavigationKind,
  type PageUrl,
} from '@/phone/pages'
import { AUTH_REQUIRED_PAGE_ROUTES, LOGIN_ROUTE, ROLE_RULES } from '@/routes/access'
import { redirectToLogin, redirectToLoginKeepingTabBar, signInOnTheWayTo } from './login-redirect'
import { isMsgHubDockRoute } from './message-hub'
import { getCurrentRole, isLoggedIn } from './session-store'

export function setupAuthInterceptor(): void {
  addNavigationGuard(mayOpen)
}

function mayOpen(kind: NavigationKind, url: PageUrl): boolean {
  const path = routePathOf(url)
  if (kind === 'switchTab' && isMsgHubDockRoute(path) && !isLoggedIn()) {
    redirectToLoginKeepingTabBar(url)
    return false
  }
  if (path === LOGIN_ROUTE || !AUTH_REQUIRED_PAGE_ROUTES.has(path)) return true
  if (isLoggedIn()) return hasRoleFor(path)
  if (kind === 'push') signInOnTheWayTo(url, pushPage)
  else if (kind === 'replace') signInOnTheWayTo(url, replacePage)
  else redirectToLogin(url)
  return false
}

function hasRoleFor(path: string): boolean {
  const rule = ROLE_RULES[path]
  if (!rule || rule.roles.includes(getCurrentRole() ?? '')) return true
  showToast(localText(rule.refusal))
  return false
}
