/** Where a picture lies under the frame that cuts it. Lengths are pixels of the screen. */
import { clamp } from '@/base/numbers'
import type { CropMode } from '@/media/upload/pick'

export interface Size {
  width: number
  height: number
}

/** The area that shows the picture, the frame in its middle, and the file that is made of what lies in the frame. */
export interface CropShape {
  area: Size
  frame: Size
  file: Size
}

export interface Placement {
  /** Pixels of the screen for each of the picture. */
  scale: number
  /** The picture's top left corner within the area. */
  x: number
  y: number
}

export function cropShapeOf(mode: CropMode, windowWidth: number): CropShape {
  const side = Math.min(windowWidth - 48, 320)
  const square = { width: side, height: side }
  if (mode !== 'book') return { area: square, frame: square, file: { width: 400, height: 400 } }
  const width = Math.min(0.88 * side, 260)
  const frame = { width, height: Math.round(1.4 * width) }
  return { area: { width: side, height: frame.height + 48 }, frame, file: { width: 660, height: 924 } }
}

/** The smallest scale at which the picture fills the frame. */
export function coveringScale({ frame }: CropShape, picture: Size): number {
  return Math.max(frame.width / picture.width, frame.height / picture.height)
}

export function centred({ area }: CropShape, picture: Size, scale: number): Placement {
  return { scale, x: (area.width - picture.width * scale) / 2, y: (area.height - picture.height * scale) / 2 }
}

/** Leaves no gap in the frame on a side where the picture is large enough, and centres it where it is not. */
export function heldInFrame(shape: CropShape, picture: Size, { scale, x, y }: Placement): Placement {
  const hold = (side: 'width' | 'height', offset: number) => {
    const [area, frame, length] = [shape.area[side], shape.frame[side], picture[side] * scale]
    if (length < frame) return (area - length) / 2
    return clamp(offset, (area + frame) / 2 - length, (area - frame) / 2)
  }
  return { scale, x: hold('width', x), y: hold('height', y) }
}

/** What lies in the middle of the frame stays there. */
export function scaledTo(shape: CropShape, picture: Size, from: Placement, scale: number): Placement {
  const [cx, cy] = [shape.area.width / 2, shape.area.height / 2]
  const ratio = scale / from.scale
  return heldInFrame(shape, picture, { scale, x: cx - (cx - from.x) * ratio, y: cy - (cy - from.y) * ratio })
}

/** Where the whole picture lies in the file, most of it outside. */
export function placeInFile({ area, frame, file }: CropShape, picture: Size, { scale, x, y }: Placement) {
  const enlarged = file.width / frame.width
  return {
    left: (x - (area.width - frame.width) / 2) * enlarged,
    top: (y - (area.height - frame.height) / 2) * enlarged,
    width: picture.width * scale * enlarged,
    height: picture.height * scale * enlarged,
  }
}
