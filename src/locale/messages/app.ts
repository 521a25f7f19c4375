import type { MessageFamily } from '../family'

/** Texts that belong to no single page. */
export const app = {
  pressBackAgainToExit: ['再按一次退出应用', 'Press back again to exit'],
} satisfies MessageFamily
