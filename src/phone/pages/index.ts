export * from './hooks'
export { default as PageHost } from './PageHost.vue'
export {
  addNavigationGuard,
  coverBackKey,
  findRoute,
  goBack,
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
export type { Page, PageQuery, PageRoute, PageShare, PageUrl } from './types'
export { leaveApp } from './history'
export { pageUrl, routePathOf } from './urls'
