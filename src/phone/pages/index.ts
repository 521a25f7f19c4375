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
  topPage,
  type NavigationGuard,
  type NavigationKind,
} from './stack'
export type { Page, PageChannel, PageMotion, PageQuery, PageRoute, PageShare } from './types'
export { leaveApp } from './history'
export { parseQuery, routePathOf } from './urls'
