import type { MessageFamily } from '../family'

/** Labels of the custom tab bar. */
export const tab = {
  home: ['首页', 'Home'],
  messages: ['消息', 'Messages'],
  promo: ['分享', 'Share'],
  cart: ['清单', 'Wishlist'],
  profile: ['我的', 'Profile'],
} satisfies MessageFamily
