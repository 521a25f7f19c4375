/** A layer that slides in from the right and out again. Whatever was asked for last counts, also in mid-course. */
import { nextTick, ref, type Ref } from 'vue'
import { latestOnly } from '../../base/latest'

/** A finger that comes from the edge closes when it ends so far to the right, and no further up or down (pixels). */
const ACROSS = 72
const ASIDE = 88

export function useSlide(layer: Readonly<Ref<HTMLElement | null>>) {
  const isOpen = ref(false)
  /** Follows `isOpen` once the layer is on its way, so that what begins with it doesn't hold up the first frame. */
  const isActive = ref(false)
  /** It has come to rest in its place, and has not left the screen since. */
  const isSettled = ref(false)
  const moves = latestOnly()

  async function move(open: boolean): Promise<void> {
    const isLatest = moves.begin()
    isOpen.value = open
    await nextTick()
    const motions = layer.value?.getAnimations() ?? []
    await Promise.allSettled(motions.map(({ ready }) => ready))
    if (isLatest()) isActive.value = open
    await Promise.allSettled(motions.map(({ finished }) => finished))
    if (isLatest()) isSettled.value = open
  }

  const close = () => void move(false)

  let start = { x: 0, y: 0 }

  function touchstart({ touches }: TouchEvent): void {
    start = { x: touches[0]!.clientX, y: touches[0]!.clientY }
  }

  function touchmove({ touches }: TouchEvent): void {
    const across = Math.max(0, touches[0]!.clientX - start.x)
    Object.assign(layer.value!.style, { transition: 'none', transform: `translateX(${across}px)` })
  }

  function touchend({ type, changedTouches }: TouchEvent): void {
    const { clientX, clientY } = changedTouches[0]!
    // From where the finger has left it, it goes on or back by itself.
    Object.assign(layer.value!.style, { transition: '', transform: '' })
    if (type === 'touchend' && clientX - start.x > ACROSS && Math.abs(clientY - start.y) < ASIDE) close()
  }

  return {
    isOpen,
    isActive,
    isSettled,
    open: () => void move(true),
    close,
    /** For a strip along the left edge. */
    edgeTouches: { touchstart, touchmove, touchend, touchcancel: touchend },
  }
}
