/** Nobody reaches a page around these: they stand before every navigation. */
import {
  addNavigationGuard,
  pushPage,
  replacePage,
  routePathOf,
  type NavigationKind,
  type PageUrl,
} from '@/phone/pages'
import { redirectToLogin, redirectToLoginKeepingTabBar, signInOnTheWayTo } from './login-redirect'
import { isMsgHubDockRoute } from './message-hub'
import { audienceOf, isInAudience, tellRefusal } from './page-access'
import { isLoggedIn } from './session-store'

export function setupAuthInterceptor(): void {
  addNavigationGuard(mayOpen)
}

/**
 * False stops the navigation; a guest is then sent to sign in by a navigation of its own.
 */
function mayOpen(kind: NavigationKind, url: PageUrl): boolean {
  const path = routePathOf(url)
  const audience = audienceOf(path)
  // For guests the docked pages come before the audience check, so they lead to the login even if
  // the table names no audience. A signed-in person outside the audience falls through to the
  // final false.
  if (isLoggedIn()) {
    if (!audience || isInAudience(audience)) return true
    tellRefusal(path, audience)
  } else if (isMsgHubDockRoute(path)) redirectToLoginKeepingTabBar(url)
  else if (!audience) return true
  else if (kind === 'push') signInOnTheWayTo(url, pushPage)
  else if (kind === 'replace') signInOnTheWayTo(url, replacePage)
  else redirectToLogin(url)
  return false
}
