/*
 * Plays finger movements on the gestures without a browser and compares the placements with
 * numbers worked out by hand. A width of 375 gives a square frame of 320, which a picture of 1280
 * by 640 covers at scale 0.5.
 */
import { expect, test } from 'vitest'
import { cropShapeOf, placeInFile } from './crop-geometry'
import { useCropGestures } from './use-crop-gestures'

const shape = cropShapeOf('circle', 375)
const landscape = { width: 1280, height: 640 }

function openPicture() {
  const crop = useCropGestures(shape)
  crop.reset(landscape)
  const touch = (type: keyof typeof crop.gestures, pointerId: number, clientX: number, clientY: number) =>
    crop.gestures[type]({
      pointerId,
      clientX,
      clientY,
      currentTarget: { setPointerCapture: () => {} } as unknown as EventTarget,
    } as PointerEvent)
  return { ...crop, touch }
}

test('a picture begins in the middle, fills the frame, and is held there', () => {
  const { placement, zoom, touch } = openPicture()
  // At 0.5 the picture measures 640 by 320: x is (320 - 640) / 2 = -160, and the height fits
  // exactly.
  expect(placement.value).toEqual({ scale: 0.5, x: -160, y: 0 })
  touch('pointerdown', 1, 200, 200)
  touch('pointermove', 1, 900, 250)
  // The finger went 700 to the right and 50 down, but x may lie between -320 and 0, and y has no
  // room at all.
  expect(placement.value).toEqual({ scale: 0.5, x: 0, y: 0 })

  zoom.value = 10
  // 10 percent is raised to half the covering scale, 0.25. The picture is then 160 high and
  // centred at (320 - 160) / 2 = 80; in the file that is 80 * 400 / 320 = 100.
  expect(placement.value, 'smaller than the frame').toEqual({ scale: 0.25, x: 0, y: 80 })
  expect(placeInFile(shape, landscape, placement.value)).toEqual({ left: 0, top: 100, width: 400, height: 200 })
  zoom.value = 1000
  expect(zoom.value).toBe(200)
})

test('two fingers zoom about the middle, and the one that stays goes on without a jump', () => {
  const { placement, touch } = openPicture()
  touch('pointerdown', 1, 100, 100)
  touch('pointerdown', 2, 200, 100)
  touch('pointermove', 2, 300, 100)
  // The distance grows from 100 to 200, so the scale doubles. About the middle at 160, x becomes
  // 160 - (160 + 160) * 2 = -480.
  expect(placement.value).toEqual({ scale: 1, x: -480, y: -160 })
  touch('pointerup', 1, 100, 100)
  expect(placement.value).toEqual({ scale: 1, x: -480, y: -160 })
  touch('pointermove', 2, 310, 120)
  // Lifting the first finger made a new start, so the second moves the picture by just its own 10
  // and 20.
  expect(placement.value).toEqual({ scale: 1, x: -470, y: -140 })
})

test('a book cover is cut at its own proportions', () => {
  expect(cropShapeOf('book', 375)).toEqual({
    area: { width: 320, height: 412 },
    frame: { width: 260, height: 364 },
    file: { width: 660, height: 924 },
  })
})
