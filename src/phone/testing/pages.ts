/** A page stack that only notes where the app goes: `vi.mock('@/phone/pages', () => import('@/phone/testing/pages'))`. */
import type { NavigationGuard, NavigationKind, PageRoute, PageUrl } from '../pages'
import { pageUrl, routePathOf } from '../pages/urls'

export { pageUrl, routePathOf }

/** "push /subPkg/login/login", in the order of the calls. */
export const navigations: string[] = []
const guards: NavigationGuard[] = []
let top = '/pages/index/index'

export function openAt(url: string): void {
  top = url
  navigations.length = 0
}

/** Every page exists; those of the main package are tabs. */
export function findRoute(url: string): PageRoute {
  const path = routePathOf(url)
  return { path, tab: path.startsWith('pages/') ? 0 : undefined }
}

export const toPageUrl = (text: unknown) => text || undefined

export function topPage() {
  return { url: top, route: findRoute(top) }
}

export function addNavigationGuard(guard: NavigationGuard): void {
  guards.push(guard)
}

const navigate = (kind: NavigationKind) => async (url: PageUrl) => {
  if (guards.some(guard => guard(kind, url) === false)) return null
  navigations.push(`${kind} ${url}`)
  top = url
  return {}
}

export const pushPage = navigate('push')
export const replacePage = navigate('replace')
export const relaunchPage = navigate('relaunch')
export const switchTab = navigate('switchTab')
