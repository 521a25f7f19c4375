/** Which part of a picture stays in view when a frame crops it. */
import { toNumber, toRecord } from '@/base/fields'
import { normalizeMediaValue } from '@/base/media-ref'
import { clamp } from '@/base/numbers'

export interface FocusPoint {
  /** Percent from the left. */
  x: number
  /** Percent from the top. */
  y: number
  /** Zoom, 1 to 3. */
  scale: number
}

/** A focus as pictures of the gallery carry it. */
export interface FocusFields {
  focusX: number
  focusY: number
  focusScale: number
}

export function normalizeFocusPoint(value: unknown): FocusPoint {
  const { x, focusX, y, focusY, scale, focusScale } = toRecord(value)
  return {
    x: clamp(toNumber(x ?? focusX) ?? 50, 0, 100),
    y: clamp(toNumber(y ?? focusY) ?? 50, 0, 100),
    scale: clamp(toNumber(scale ?? focusScale) ?? 1, 1, 3),
  }
}

export function toFocusFields(focus?: unknown): FocusFields {
  const { x, y, scale } = normalizeFocusPoint(focus)
  return { focusX: x, focusY: y, focusScale: scale }
}

/** "50% 50%" */
export function formatFocusPosition(x: unknown = 50, y: unknown = 50): string {
  const focus = normalizeFocusPoint({ x, y })
  return `${focus.x}% ${focus.y}%`
}

/** For an image that fills its frame. */
export function buildFocusImageStyle(x: unknown = 50, y: unknown = 50, scale: unknown = 1): Record<string, string> {
  const position = formatFocusPosition(x, y)
  const zoom = normalizeFocusPoint({ scale }).scale
  if (zoom <= 1.001) return { objectPosition: position }
  return { objectPosition: position, transform: `scale(${zoom})`, transformOrigin: position }
}

/** Only an address can be a background: a reference has to be signed first. */
export function buildFocusBackgroundStyle(media: unknown, x: unknown = 50, y: unknown = 50): Record<string, string> {
  const url = normalizeMediaValue(media)
  if (typeof url !== 'string') return {}
  return {
    backgroundImage: `url(${JSON.stringify(url)})`,
    backgroundSize: 'cover',
    backgroundPosition: formatFocusPosition(x, y),
    backgroundRepeat: 'no-repeat',
  }
}
