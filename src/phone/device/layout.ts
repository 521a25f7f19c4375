import { getCachedSystemInfo } from './system'

/** Pixels of a length in layout units, of which the app's width has 750 (`--u` in styles). */
export function unitsToPixels(units: number): number {
  return (units * getCachedSystemInfo().windowWidth) / 750
}

/** Where the element with this id stands in the window; undefined when `root` holds none. Measure after `nextTick`. */
export function elementRect(root: ParentNode | null | undefined, id: string): DOMRect | undefined {
  return root?.querySelector(`#${CSS.escape(id)}`)?.getBoundingClientRect()
}

/** The person has told the phone so: nothing should move by itself. */
export function wantsLessMotion(): boolean {
  return matchMedia('(prefers-reduced-motion: reduce)').matches
}
