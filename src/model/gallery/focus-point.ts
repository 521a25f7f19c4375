/** Which part of a picture stays in view when a frame crops it. */
import { toNumber, toRecord } from '@/base/fields'
import type { MediaValue } from '@/base/media-ref'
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

export function toFocusFields(focus?: FocusPoint | Partial<FocusFields>): FocusFields {
  const { x, y, scale } = normalizeFocusPoint(focus)
  return { focusX: x, focusY: y, focusScale: scale }
}

/** "50% 50%" */
export function formatFocusPosition(x = 50, y = 50): string {
  return `${x}% ${y}%`
}

/** For an image that fills its frame. */
export function buildFocusImageStyle(x = 50, y = 50, scale = 1): Record<string, string> {
  const position = formatFocusPosition(x, y)
  if (scale <= 1.001) return { objectPosition: position }
  return { objectPosition: position, transform: `scale(${scale})`, transformOrigin: position }
}

/** Only an address can be a background: a reference has to be signed first. */
export function buildFocusBackgroundStyle(media: MediaValue, x = 50, y = 50): Record<string, string> {
  if (typeof media !== 'string' || !media) return {}
  return {
    backgroundImage: `url(${JSON.stringify(media)})`,
    backgroundSize: 'cover',
    backgroundPosition: formatFocusPosition(x, y),
    backgroundRepeat: 'no-repeat',
  }
}
