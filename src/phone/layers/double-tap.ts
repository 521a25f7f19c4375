/** The second tap of a double tap is not for what the first one has brought under the finger. */
const DOUBLE_TAP_MS = 300
/** As computers have it. */
const DOUBLE_CLICK_MS = 500
const FINGER_WIDTH = 40

let lastPress = { timeStamp: -Infinity, clientX: 0, clientY: 0 }
let openedAt = -Infinity
let decidedAt = -Infinity
let isSecond = false

/** For when something else has come under the finger: a page, a layer or a picture has opened or gone. */
export function ignoreSecondTap(): void {
  openedAt = performance.now()
}

/**
 * For when a record of a list is decided on, since the next one moves up to where it was. Many people click everything
 * twice, and slowly; elsewhere, as on "back", two slow clicks are meant.
 */
export function ignoreSecondClick(): void {
  openedAt = decidedAt = performance.now()
}

/** For those who follow the touches themselves. Clicks of such a tap reach nobody. */
export const isSecondTap = (): boolean => isSecond

function onPress(press: PointerEvent): void {
  const { timeStamp, clientX, clientY } = lastPress
  // Firefox rounds both, so a quick tap may seem to take no time.
  const ms = press.pointerType === 'mouse' && decidedAt >= timeStamp ? DOUBLE_CLICK_MS : DOUBLE_TAP_MS
  isSecond =
    openedAt >= timeStamp &&
    press.timeStamp - timeStamp < ms &&
    Math.hypot(press.clientX - clientX, press.clientY - clientY) < FINGER_WIDTH
  lastPress = press
}

function dropSecond(event: MouseEvent): void {
  // A click without a count comes from a key or from the app.
  if (!isSecond || event.detail === 0) return
  event.preventDefault()
  event.stopImmediatePropagation()
}

/** To be called before anything else listens for taps. */
export function watchDoubleTaps(): void {
  addEventListener('pointerdown', onPress, true)
  addEventListener('mousedown', dropSecond, true)
  addEventListener('click', dropSecond, true)
}
