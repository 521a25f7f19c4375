import { computed, ref, shallowRef } from 'vue'
import { clamp } from '@/base/numbers'
import {
  centred,
  coveringScale,
  heldInFrame,
  scaledTo,
  type CropShape,
  type Placement,
  type Size,
} from './crop-geometry'

interface Point {
  x: number
  y: number
}

/** What a zoom button adds to `zoom` or takes from it. */
export const ZOOM_STEP = 8

/** One finger or the mouse moves the picture, two zoom it about the middle of the frame. */
export function useCropGestures(shape: CropShape) {
  const picture = shallowRef<Size | null>(null)
  const placement = ref<Placement>({ scale: 1, x: 0, y: 0 })
  const fingers = new Map<number, Point>()
  /** How things stood when a finger was last put down or lifted. */
  let start = { points: [] as Point[], placement: placement.value }

  /** From half to four times the scale at which the picture just fills the frame. */
  const scales = computed(() => {
    const covering = picture.value ? coveringScale(shape, picture.value) : 1
    return { min: covering / 2, max: covering * 4 }
  })
  /** The scale in percent. */
  const zoom = computed({
    get: () => Math.round(placement.value.scale * 100),
    set: percent => {
      if (picture.value) scaleFrom(placement.value, percent / 100)
    },
  })
  const zoomRange = computed(() => ({
    min: Math.round(scales.value.min * 100),
    max: Math.round(scales.value.max * 100),
  }))

  function scaleFrom(from: Placement, scale: number): void {
    placement.value = scaledTo(shape, picture.value!, from, clamp(scale, scales.value.min, scales.value.max))
  }

  function reset(size = picture.value): void {
    picture.value = size
    if (size) placement.value = centred(shape, size, coveringScale(shape, size))
  }

  function beginAnew(): void {
    start = { points: [...fingers.values()], placement: placement.value }
  }

  function onDown(event: PointerEvent): void {
    ;(event.currentTarget as Element).setPointerCapture(event.pointerId)
    fingers.set(event.pointerId, { x: event.clientX, y: event.clientY })
    beginAnew()
  }

  function onMove({ pointerId, clientX, clientY }: PointerEvent): void {
    if (!picture.value || !fingers.has(pointerId)) return
    fingers.set(pointerId, { x: clientX, y: clientY })
    const [finger, second] = [...fingers.values()]
    const [from, secondFrom] = start.points
    if (second && secondFrom) {
      const distance = distanceOf(from!, secondFrom)
      if (distance >= 1) scaleFrom(start.placement, (start.placement.scale * distanceOf(finger!, second)) / distance)
    } else {
      const { scale, x, y } = start.placement
      const moved = { scale, x: x + finger!.x - from!.x, y: y + finger!.y - from!.y }
      placement.value = heldInFrame(shape, picture.value, moved)
    }
  }

  function onUp({ pointerId }: PointerEvent): void {
    fingers.delete(pointerId)
    beginAnew()
  }

  const gestures = { pointerdown: onDown, pointermove: onMove, pointerup: onUp, pointercancel: onUp }
  return { picture, placement, zoom, zoomRange, reset, gestures }
}

function distanceOf(a: Point, b: Point): number {
  return Math.hypot(a.x - b.x, a.y - b.y)
}
