/** Where a dragged item would land, and how the others make room. Lengths are pixels of the screen. */

export interface Point {
  x: number
  y: number
}

export type Box = Pick<DOMRect, 'left' | 'top' | 'width' | 'height'>

/** A row of tabs, a list, or a grid. */
export type DragAxis = 'x' | 'y' | 'both'

/** "nearest" passes a neighbour half-way there; "midpoint" only once its middle is reached. */
export type LandingRule = 'nearest' | 'midpoint'

const middleOf = ({ left, top, width, height }: Box): Point => ({ x: left + width / 2, y: top + height / 2 })

export function landingIndex(
  boxes: readonly Box[],
  from: number,
  offset: Point,
  axis: DragAxis,
  rule: LandingRule,
): number {
  const start = middleOf(boxes[from]!)
  const ways = boxes.map(middleOf).map(({ x, y }) => ({
    x: axis === 'y' ? 0 : x - start.x - offset.x,
    y: axis === 'x' ? 0 : y - start.y - offset.y,
  }))
  if (rule === 'midpoint' && axis !== 'both') {
    const ahead = ways.map(way => way[axis])
    return offset[axis] >= 0 ? ahead.filter(way => way <= 0).length - 1 : ahead.findIndex(way => way >= 0)
  }
  const distances = ways.map(({ x, y }) => Math.hypot(x, y))
  return distances.indexOf(Math.min(...distances))
}

/** How far the item at `index` moves aside while the one at `from` is over the place `over`. */
export function roomShift(boxes: readonly Box[], index: number, from: number, over: number, axis: DragAxis): Point {
  const step = from < index && index <= over ? -1 : over <= index && index < from ? 1 : 0
  if (!step) return { x: 0, y: 0 }
  // In a line, items may differ in size: each one moves by the room that the dragged one leaves.
  const [own, next, dragged] = [boxes[index]!, boxes[index + step]!, boxes[from]!]
  const [first, second] = boxes as [Box, Box]
  if (axis === 'x') return { x: step * (dragged.width + second.left - first.left - first.width), y: 0 }
  if (axis === 'y') return { x: 0, y: step * (dragged.height + second.top - first.top - first.height) }
  return { x: next.left - own.left, y: next.top - own.top }
}
