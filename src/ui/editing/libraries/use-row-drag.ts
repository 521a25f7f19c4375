import { unitsToPixels } from '@/phone/device/layout'

/** Pixels. */
const SLACK = 10
const ROW_UNITS = 88

/**
 * Rows that change places as soon as a finger moves up or down, without holding first. For short lists, since they
 * don't scroll under that finger. `v-on="touchesOf(row)"`; `move` is asked for one place at a time.
 */
export function useRowDrag<Row>(move: (row: Row, step: -1 | 1) => void | Promise<void>) {
  let start = { x: 0, y: 0 }
  let isActive = false

  return (row: Row) => ({
    touchstart({ touches }: TouchEvent): void {
      start = { x: touches[0]!.clientX, y: touches[0]!.clientY }
      isActive = false
    },
    async touchmove(event: TouchEvent): Promise<void> {
      if (event.cancelable) event.preventDefault()
      event.stopPropagation()
      const { clientX: x, clientY: y } = event.touches[0]!
      isActive ||= Math.abs(y - start.y) > Math.max(SLACK, Math.abs(x - start.x))
      const places = isActive ? Math.round((y - start.y) / unitsToPixels(ROW_UNITS)) : 0
      if (places) start = { x, y }
      for (let left = Math.abs(places); left > 0; left--) await move(row, places > 0 ? 1 : -1)
    },
  })
}
