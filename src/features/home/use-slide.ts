/** A layer that slides in from the right and out again. Whatever was asked for last counts, also in mid-course. */
import { nextTick, ref, type Ref } from 'vue'
import { latestOnly } from '../../base/latest'

/** A finger that begins so near to the left edge can push the layer away (pixels), */
const REACH = 44
/** when it ends so far to the right, and no further up or down. */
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

  let start: PointerEvent | null = null
  /** The browser takes a finger that scrolls away after its first move. */
  let isOurs = false

  function pointerdown(event: PointerEvent): void {
    if (!event.isPrimary || event.pointerType !== 'touch') return
    start = event.clientX < REACH ? event : null
    isOurs = false
  }

  function pointermove({ pointerId, clientX }: PointerEvent): void {
    if (pointerId !== start?.pointerId) return
    const across = Math.max(0, clientX - start.clientX)
    if (isOurs) Object.assign(layer.value!.style, { transition: 'none', transform: `translateX(${across}px)` })
    isOurs = true
  }

  function pointerend({ type, pointerId, clientX, clientY }: PointerEvent): void {
    if (pointerId !== start?.pointerId) return
    const isAcross = clientX - start.clientX > ACROSS && Math.abs(clientY - start.clientY) < ASIDE
    start = null
    // From where the finger has left it, it goes on or back by itself.
    Object.assign(layer.value!.style, { transition: '', transform: '' })
    if (type === 'pointerup' && isAcross) close()
  }

  return {
    isOpen,
    isActive,
    isSettled,
    open: () => void move(true),
    close,
    /** For the layer. Where it scrolls, `touch-action: pan-y` leaves it what goes across. */
    swipe: { pointerdown, pointermove, pointerup: pointerend, pointercancel: pointerend },
  }
}
