export { setNavColors, setNavTitle } from './bar'
export * from './hooks'
export { default as PageHost } from './PageHost.vue'
export {
  addNavigationGuard,
  coverBackKey,
  findRoute,
  goBack,
  pageStack,
  preloadPage,
  pressBack,
  pushPage,
  relaunchPage,
  replacePage,
  startPages,
  switchTab,
  titleOf,
  toPageUrl,
  topPage,
  type NavigationGuard,
  type NavigationKind,
} from './stack'
export type { Page, PageChannel, PageMotion, PageQuery, PageRoute, PageShare, PageUrl } from './types'
export { leaveApp } from './history'
export { pageUrl, parseQuery, routePathOf } from './urls'
