import { dialAngleAt, nearestHourAmong } from '@/model/level-test/dial'
import { preventFling } from '@/ui/prevent-fling'
import type { Dial } from './use-dial'
import type { Tour } from './use-tour'

/** A drag sets the level only outside this share of the face's radius. */
const LEVEL_RING_RATIO = 0.42
const SLACK_PX = 8

/** What a finger or a mouse does on the dial. `face` gives the element of the round face. */
export function useDialTouch(dial: Dial, tour: Tour, face: () => HTMLElement) {
  let drag: { x: number; y: number; ring?: 'age' | 'level' | 'inner' } | undefined
  let dragMoved = false

  function touchToDeg({ clientX, clientY }: PointerEvent) {
    const box = face().getBoundingClientRect()
    const radius = box.width / 2
    const distance = Math.hypot(clientX - box.left - radius, clientY - box.top - radius)
    return { angle: dialAngleAt(clientX, clientY, box), ratio: distance / radius }
  }

  function applyDrag(event: PointerEvent): void {
    const { angle, ratio } = touchToDeg(event)
    const ring = dial.isLocked ? 'level' : !dial.picksLevel ? 'age' : ratio >= LEVEL_RING_RATIO ? 'level' : 'inner'
    if (ring === 'age') dial.applyAgeDeg(angle)
    else if (ring === 'level') dial.applyLevelHour(nearestHourAmong(dial.slots, angle))
    drag!.ring = ring
  }

  function pointerdown(event: PointerEvent): void {
    if (!event.isPrimary || event.button !== 0) return
    dragMoved = false
    if ((event.target as Element).closest('.heart')) return
    drag = { x: event.clientX, y: event.clientY }
    applyDrag(event)
  }

  function pointermove(event: PointerEvent): void {
    if (!drag || !event.isPrimary) return
    if (!dragMoved && Math.hypot(event.clientX - drag.x, event.clientY - drag.y) > SLACK_PX) {
      dragMoved = true
      // Not earlier: a captured pointer's click doesn't reach the label under it.
      face().setPointerCapture(event.pointerId)
    }
    applyDrag(event)
  }

  function pointerup(event: PointerEvent): void {
    if (!event.isPrimary) return
    if (dragMoved && drag?.ring === 'level') tour.notifyDemo('level')
    if (dragMoved && drag?.ring === 'age') {
      dial.enterPickLevelPhase()
      tour.notifyDemo('age-outer')
    }
    drag = undefined
  }

  const touchmove = (event: TouchEvent) => dragMoved && preventFling(event)

  /** A browser also reports the end of a short drag as a click. One that comes from a key has no `detail`. */
  const endsDrag = (click: MouseEvent) => dragMoved && click.detail > 0

  function backToAge(): void {
    dial.enterPickAgePhase()
    tour.notifyDemo('back-age')
  }

  return {
    pointers: { pointerdown, pointermove, pointerup, pointercancel: pointerup, touchmove },
    onLabelTap(click: MouseEvent, hour: number): void {
      if (endsDrag(click)) return
      const action = dial.picksLevel ? 'level' : 'age-outer'
      if (dial.picksLevel) dial.applyLevelHour(hour)
      else dial.applyAgeHour(hour)
      tour.notifyDemo(action)
    },
    onCenterTap(click: MouseEvent): void {
      if (endsDrag(click)) return
      if (dial.picksLevel && !dial.isLocked) return backToAge()
      dial.matchLevelToAge()
      if (dial.isLocked) tour.notifyDemo('center')
    },
    onClockFaceTap(click: MouseEvent): void {
      if (!endsDrag(click) && dial.picksLevel && !dial.isLocked) backToAge()
    },
  }
}
