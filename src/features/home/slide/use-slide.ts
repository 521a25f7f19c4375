/** A layer that slides in from the right and out again. Whatever was asked for last counts, also in mid-course. */
import { nextTick, ref, type Ref } from 'vue'
import { latestOnly } from '@/base/latest'
import { whenDrawn } from '@/phone/device/idle'

/** Pixels from the left edge where a finger may begin that pushes the layer away, */
const REACH = 44
/** and where it does so even on an album, which it would turn otherwise. */
const EDGE = 16
/** A tap may move by so much. */
const TAP = 6
/** The layer closes when the finger ends so far to the right, and no further up or down. */
const ACROSS = 72
const ASIDE = 88

export function useSlide(layer: Readonly<Ref<HTMLElement | null>>) {
  const isOpen = ref(false)
  /** Follows `isOpen` once the layer is on its way, so that what begins with it doesn't hold up the first frame. */
  const isActive = ref(false)
  /** It has come to rest in its place, and has not left the screen since. */
  const isSettled = ref(false)
  const moves = latestOnly()

  async function move(open: boolean, onWay?: () => void): Promise<void> {
    const isLatest = moves.begin()
    isOpen.value = open
    await nextTick()
    const motions = layer.value?.getAnimations() ?? []
    // Where nothing moves, the layer is in full sight at once and may not be empty.
    if (motions.length > 0) {
      await Promise.allSettled(motions.map(({ ready }) => ready))
      await new Promise<void>(whenDrawn)
    }
    if (!isLatest()) return
    onWay?.()
    isActive.value = open
    await Promise.allSettled(motions.map(({ finished }) => finished))
    if (isLatest()) isSettled.value = open
  }

  const close = () => void move(false)

  /** Where the finger began that may push the layer. */
  let start: Touch | null = null
  let isPushed = false

  function touchstart({ touches, target }: TouchEvent): void {
    if (isPushed) return
    const finger = touches[0]!
    start = finger.clientX < (scrollsAcross(target as Element) ? EDGE : REACH) ? finger : null
  }

  /** An album, or a row of tags. */
  function scrollsAcross(element: Element | null): boolean {
    if (!element || element === layer.value) return false
    const isWider = element.scrollWidth > element.clientWidth
    return (isWider && getComputedStyle(element).overflowX === 'auto') || scrollsAcross(element.parentElement)
  }

  function touchmove(event: TouchEvent): void {
    if (!start) return
    const { clientX, clientY } = event.touches[0]!
    const across = clientX - start.clientX
    const aside = Math.abs(clientY - start.clientY)
    if (!isPushed && Math.max(Math.abs(across), aside) < TAP) return
    isPushed ||= event.cancelable && across > aside
    if (!isPushed) {
      // The finger scrolls the page.
      start = null
      return
    }
    // Otherwise the browser scrolls as well, and the next tap only ends that scrolling.
    event.preventDefault()
    Object.assign(layer.value!.style, { transition: 'none', transform: `translateX(${Math.max(0, across)}px)` })
  }

  function touchend({ type, changedTouches }: TouchEvent): void {
    if (!start || !isPushed) return
    const { clientX, clientY } = changedTouches[0]!
    const isAcross = clientX - start.clientX > ACROSS && Math.abs(clientY - start.clientY) < ASIDE
    isPushed = false
    // From where the finger has left it, it goes on or back by itself.
    Object.assign(layer.value!.style, { transition: '', transform: '' })
    if (type === 'touchend' && isAcross) close()
  }

  return {
    isOpen,
    isActive,
    isSettled,
    /** `onWay` runs before `isActive` follows. */
    open: (onWay: () => void) => void move(true, onWay),
    close,
    /** For the layer. */
    swipe: { touchstart, touchmove, touchend, touchcancel: touchend },
  }
}
