/** Pixels that a smaller copy may have. */
interface Bounds {
  width?: number
  longestSide?: number
}

/** A picture so much longer than wide is read piece by piece: a timetable, a whole chat, a panorama. */
const LONG = 2.5
/** No canvas of an iPhone holds more. */
const MOST_PIXELS = 4096 * 4096
/** No WebP picture is longer. */
const MOST_LENGTH = 16_383

/** By how much a picture is made smaller, 1 for not at all. Of a long one the bounds hold for the shorter side. */
export function scaleToFit(width: number, height: number, bounds: Bounds): number {
  const { width: widest = Infinity, longestSide = Infinity } = bounds
  const [shorter, longer] = width < height ? [width, height] : [height, width]
  if (longer <= LONG * shorter) return Math.min(1, widest / width, longestSide / longer)
  // As wide as an upright film whose longest side is that.
  const shorterSide = Math.min(widest, (longestSide * 9) / 16)
  return Math.min(1, shorterSide / shorter, Math.sqrt(MOST_PIXELS / (width * height)), MOST_LENGTH / longer)
}
