import type { Locator, Page } from 'playwright-core'
import { sleepMs } from '@/base/timers'

interface Point {
  x: number
  y: number
}

export async function middleOf(element: Locator): Promise<Point> {
  // Waits until it has stopped moving.
  await element.tap({ trial: true })
  const { x, y, width, height } = (await element.boundingBox())!
  return { x: x + width / 2, y: y + height / 2 }
}

/** A finger that stays on the screen until it is lifted. */
export async function putFinger(page: Page, start: Point) {
  const screen = await page.context().newCDPSession(page)
  let at = start
  await screen.send('Input.dispatchTouchEvent', { type: 'touchStart', touchPoints: [at] })
  return {
    async moveTo(end: Point, steps = 10): Promise<void> {
      for (let left = steps; left > 0; left--) {
        at = { x: at.x + (end.x - at.x) / left, y: at.y + (end.y - at.y) / left }
        await screen.send('Input.dispatchTouchEvent', { type: 'touchMove', touchPoints: [at] })
      }
    },
    lift: () => screen.send('Input.dispatchTouchEvent', { type: 'touchEnd', touchPoints: [] }),
    /** The phone takes it away, as for a call. */
    cancel: () => screen.send('Input.dispatchTouchEvent', { type: 'touchCancel', touchPoints: [] }),
  }
}

/** A tap as the phone has felt it at that moment, however late the busy machine delivers it. */
export async function tapAt(page: Page, point: Point, time: number): Promise<void> {
  const screen = await page.context().newCDPSession(page)
  const send = (type: 'touchStart' | 'touchEnd', touchPoints: Point[], ms: number) =>
    screen.send('Input.dispatchTouchEvent', { type, touchPoints, timestamp: ms / 1000 })
  await send('touchStart', [point], time)
  await send('touchEnd', [], time + 30)
}

/** The same with a mouse. */
export async function clickAt(page: Page, point: Point, time: number): Promise<void> {
  const screen = await page.context().newCDPSession(page)
  const send = (type: 'mousePressed' | 'mouseReleased', ms: number) =>
    screen.send('Input.dispatchMouseEvent', { type, ...point, button: 'left', clickCount: 1, timestamp: ms / 1000 })
  await send('mousePressed', time)
  await send('mouseReleased', time + 30)
}

/**
 * So many pixels to the right, or to the left when they are negative. It goes in small steps and rests before it is
 * lifted: on a busy machine the browser would lose the last of a few long ones, and take others for a throw.
 */
export async function swipe(page: Page, start: Point, across: number): Promise<void> {
  const finger = await putFinger(page, start)
  await finger.moveTo({ ...start, x: start.x + across }, Math.ceil(Math.abs(across) / 15))
  await sleepMs(60)
  await finger.lift()
}
