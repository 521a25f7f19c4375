/*
 * A fixed table of the tabs, each tying a page to its label key and icon.
 */
import type { MessageKey } from '@/locale/lookup'
import type { PageUrl } from '@/phone/pages'

export interface TabBarItem {
  readonly pagePath: PageUrl
  readonly textKey: MessageKey
  readonly icon: string
  /** The raised disc in the middle. */
  readonly center?: boolean
}

/**
 * The centre item is third of five, with two on either side; adding a single tab would take it out
 * of the middle.
 */
export const TAB_BAR_ITEMS: readonly TabBarItem[] = [
  { pagePath: '/pages/index/index', textKey: 'tab.home', icon: 'home' },
  { pagePath: '/pages/customer-service/customer-service', textKey: 'tab.messages', icon: 'msg' },
  { pagePath: '/pages/affiliate-promo/affiliate-promo', textKey: 'tab.promo', icon: 'qr', center: true },
  { pagePath: '/pages/enrollment-cart/enrollment-cart', textKey: 'tab.cart', icon: 'cart' },
  { pagePath: '/pages/mine/mine', textKey: 'tab.profile', icon: 'mine' },
]
