import { computed, onScopeDispose, reactive, shallowRef } from 'vue'
import { vibrate } from '@/phone/device/device'
import { landingIndex, roomShift, type Box, type DragAxis, type LandingRule, type Point } from './drag-places'

interface DragSortOptions {
  axis: DragAxis
  /** Only when the place has changed. */
  onMove: (from: number, to: number) => void
  /** Gives the drag a bin, which `DragLayer` shows. With it a single item can be lifted too. */
  onBin?: (index: number) => void
  /** Asked when the finger comes down, and again when the item would lift. */
  canDrag?: (index: number) => boolean
  holdMs?: number
  /** How far the finger may stray while it holds. */
  slack?: Point
  landing?: LandingRule
  /** True, as grids have it by default: the item stays faded in its place, and `DragLayer` may show a copy of it. */
  staysInPlace?: boolean
  /** The size of an item that follows the finger itself. */
  scale?: number
}

interface Drag {
  from: number
  over: number
  /** Measured once, when the item is lifted. */
  boxes: readonly Box[]
  finger: Point
  offset: Point
  isOverBin: boolean
}

/** Lifting the finger after a drag is no tap. */
const TAP_GUARD_MS = 240

/**
 * Sorting by holding an item and dragging it. The items are children of one element, which may have other children too.
 * A tap stays the item's own `@click`; a control in it that must not lift it takes `@pointerdown.stop`. Of lists within
 * lists the inner one gets the press: make it a component with its own `useDragSort`.
 *
 *     const drag = useDragSort({
 *       axis: 'both',
 *       onMove: (from, to) => (photos.value = moveListEntry(photos.value, from, to)),
 *       onBin: index => photos.value.splice(index, 1),
 *     })
 *
 *     <div class="shots">
 *       <div v-for="(photo, index) in photos" :key="photo" class="shot" v-bind="drag.item(index)" @click="show(photo)">…</div>
 *     </div>
 *     <DragLayer v-slot="{ index }" :drag bin-text="拖动到此处删除"><CachedImage class="pic" :src="photos[index]" /></DragLayer>
 *
 * A list or a row of tabs needs no `DragLayer`: `useDragSort({ axis: 'y', holdMs: 480, landing: 'midpoint', onMove })`.
 */
export function useDragSort(options: DragSortOptions) {
  const { axis, onMove, onBin, canDrag = () => true, holdMs = 380, slack = { x: 12, y: 12 } } = options
  const { landing = 'nearest', staysInPlace = axis === 'both', scale = 1.02 } = options

  const current = shallowRef<Drag | null>(null)
  const bin = shallowRef<Element | null>(null)
  let press: { pointerId: number; start: Point; timer: ReturnType<typeof setTimeout> } | undefined
  let droppedAt = -Infinity
  /** The items of the running drag. They are styled directly, since rendering a large gallery at each move is too slow. */
  let items: readonly HTMLElement[] = []

  function reset(): void {
    clearTimeout(press?.timer)
    press = undefined
    current.value = null
    for (const item of items) {
      Object.assign(item.style, { opacity: '', transform: '', transition: '' })
      item.dataset.dragItem = ''
    }
    items = []
  }
  onScopeDispose(reset)

  const itemsBeside = (item: Element) => [
    ...(item.parentElement?.querySelectorAll<HTMLElement>(':scope > [data-drag-item]') ?? []),
  ]

  function hold(index: number, event: PointerEvent): void {
    if (!event.isPrimary || event.button !== 0) return
    event.stopPropagation()
    reset()
    const item = event.currentTarget as Element
    if (!canDrag(index) || (!onBin && itemsBeside(item).length < 2)) return
    const timer = setTimeout(() => lift(index, item), holdMs)
    press = { pointerId: event.pointerId, start: { x: event.clientX, y: event.clientY }, timer }
  }

  function lift(from: number, item: Element): void {
    const all = itemsBeside(item)
    if (!press || all[from] !== item || !canDrag(from)) return reset()
    item.setPointerCapture(press.pointerId)
    items = all
    const boxes = items.map(each => each.getBoundingClientRect())
    current.value = { from, over: from, boxes, finger: press.start, offset: { x: 0, y: 0 }, isOverBin: false }
    if (!staysInPlace) items[from]!.dataset.dragItem = 'lifted'
    arrange(current.value)
    vibrate()
  }

  function follow({ pointerId, clientX: x, clientY: y }: PointerEvent): void {
    if (pointerId !== press?.pointerId) return
    const offset = { x: x - press.start.x, y: y - press.start.y }
    if (!current.value) {
      if (Math.abs(offset.x) > slack.x || Math.abs(offset.y) > slack.y) reset()
      return
    }
    const { from, boxes } = current.value
    const zone = bin.value?.getBoundingClientRect()
    const isOverBin = !!zone && x >= zone.left && x <= zone.right && y >= zone.top && y <= zone.bottom
    const over = isOverBin ? from : landingIndex(boxes, from, offset, axis, landing)
    current.value = { from, over, boxes, finger: { x, y }, offset, isOverBin }
    arrange(current.value)
  }

  const translation = ({ x, y }: Point) => `translate(${axis === 'y' ? 0 : x}px, ${axis === 'x' ? 0 : y}px)`

  function arrange({ boxes, from, over, offset }: Drag): void {
    const transition = `transform ${staysInPlace ? '0.1s linear' : '0.12s ease'}`
    for (const [index, { style }] of items.entries()) {
      if (index === from) {
        Object.assign(style, staysInPlace ? { opacity: 0.28 } : { transform: `${translation(offset)} scale(${scale})` })
        continue
      }
      const shift = roomShift(boxes, index, from, over, axis)
      const transform = shift.x || shift.y ? translation(shift) : ''
      // Most of them never move.
      if (transform || style.transform) Object.assign(style, { transform, transition })
    }
  }

  function drop({ pointerId }: PointerEvent): void {
    if (pointerId !== press?.pointerId) return
    const drag = current.value
    reset()
    if (!drag) return
    droppedAt = performance.now()
    if (drag.isOverBin) onBin?.(drag.from)
    else if (drag.over !== drag.from) onMove(drag.from, drag.over)
  }

  const listeners = {
    onPointermove: follow,
    onPointerup: drop,
    onPointercancel: drop,
    onPointerleave: () => current.value || reset(),
    onTouchmove(event: TouchEvent): void {
      if (!current.value) return
      // Neither the page scrolls nor a sheet is pulled down.
      if (event.cancelable) event.preventDefault()
      event.stopPropagation()
    },
    onClickCapture(event: Event): void {
      if (current.value || performance.now() - droppedAt < TAP_GUARD_MS) event.stopImmediatePropagation()
    },
    // The browser has ideas of its own for a picture that is held or dragged.
    onContextmenu: (event: Event) => press && event.preventDefault(),
    onDragstart: (event: Event) => event.preventDefault(),
  }

  /** What `v-bind` gives the item at this place. */
  function item(index: number) {
    return {
      ...listeners,
      'data-drag-item': '',
      onPointerdown: (event: PointerEvent) => hold(index, event),
    }
  }

  return reactive({
    item,
    isActive: computed(() => current.value !== null),
    /** For `DragLayer`. */
    current,
    setBin: onBin && ((element: unknown) => (bin.value = element as Element | null)),
  })
}

export type DragSort = ReturnType<typeof useDragSort>
