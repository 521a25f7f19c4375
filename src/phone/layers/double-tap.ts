/** The second tap of a double tap is not for what the first one has brought under the finger. */
const DOUBLE_TAP_MS = 300
/** As computers have it. */
const DOUBLE_CLICK_MS = 500
const FINGER_WIDTH = 40

let lastPress = { timeStamp: -Infinity, clientX: 0, clientY: 0 }
let openedAt = -Infinity
let decidedAt = -Infinity
let movedUpAt = -Infinity
let isSamePlace = false
let isSecond = false

/** For when something else has come under the finger: a page, a layer or a picture has opened or gone. */
export function ignoreSecondTap(): void {
  openedAt = performance.now()
}

/**
 * For when a record of a list is decided on, since the next one moves up to where it was, and for layers, whose buttons
 * decide things. Many people click everything twice, and slowly; elsewhere, as on "back", two slow clicks are meant.
 */
export function ignoreSecondClick(): void {
  openedAt = decidedAt = performance.now()
}

/** For when the next record has moved up. Who goes on tapping there can't have read it yet. */
export function ignoreTapsOnUnread(): void {
  movedUpAt = performance.now()
}

/** For those who follow the touches themselves. Clicks of such a tap reach nobody. */
export const isSecondTap = (): boolean => isSecond

function onPress(press: PointerEvent): void {
  const { timeStamp, clientX, clientY } = lastPress
  // Firefox rounds both, so a quick tap may seem to take no time.
  const ms = press.pointerType === 'mouse' && decidedAt >= timeStamp ? DOUBLE_CLICK_MS : DOUBLE_TAP_MS
  isSamePlace = Math.hypot(press.clientX - clientX, press.clientY - clientY) < FINGER_WIDTH
  isSecond = isSamePlace && openedAt >= timeStamp && press.timeStamp - timeStamp < ms
  lastPress = press
}

function dropSecond(event: MouseEvent): void {
  const isOnUnread = isSamePlace && event.timeStamp - movedUpAt < DOUBLE_CLICK_MS
  // A click without a count comes from a key or from the app.
  if (!(isSecond || isOnUnread) || event.detail === 0) return
  // Of a slow double click the second may come later than that.
  if (isOnUnread) ignoreSecondClick()
  event.preventDefault()
  event.stopImmediatePropagation()
}

/** To be called before anything else listens for taps. */
export function watchDoubleTaps(): void {
  addEventListener('pointerdown', onPress, true)
  addEventListener('mousedown', dropSecond, true)
  addEventListener('click', dropSecond, true)
}
