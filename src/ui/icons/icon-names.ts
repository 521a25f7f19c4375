/** The line icons of icons/sprite.svg, "back" for its symbol "i-back". */
// prettier-ignore
export const ICON_NAMES = [
  'addlist', 'back', 'back2', 'bell', 'book', 'camera', 'cart', 'check', 'clock', 'close', 'copy', 'down', 'edit',
  'face', 'gear', 'home', 'image', 'lock', 'mic', 'mine', 'minus', 'msg', 'next', 'paid', 'pin', 'play', 'plus', 'qr',
  'refresh', 'review', 'scan', 'search', 'service', 'share', 'star', 'trash', 'users', 'video', 'wallet', 'wave',
  'keyboard', 'pause',
] as const

export type IconName = (typeof ICON_NAMES)[number]
