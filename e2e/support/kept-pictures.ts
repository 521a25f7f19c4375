/** What a phone shows without network. It has to be opened with `keepsApp`. */
import type { Page } from 'playwright-core'
import { expect } from 'vitest'
import { restartPhone, setOnline } from './harness'

/** Waits until the app has kept itself and so many pictures. */
export async function untilKept(page: Page, pictures: number): Promise<void> {
  await expect.poll(() => keptFiles(page)).toBeGreaterThanOrEqual(pictures)
  await expect.poll(() => startsOffline(page), { timeout: 60_000 }).toBe(true)
}

/** Cuts the network and starts the app anew, once it has kept itself and the pictures of the first screen. */
export async function restartOffline(page: Page, path: string, pictures = 7): Promise<Page> {
  await untilKept(page, pictures)
  await setOnline(page, false)
  return restartPhone(page, path)
}

/** Waits until every picture on the screen has loaded. */
export async function picturesAreShown(page: Page): Promise<void> {
  const missing = () =>
    page.locator('.item .cached-image').evaluateAll(boxes => {
      const inView = boxes.filter(
        box => box.getBoundingClientRect().bottom > 0 && box.getBoundingClientRect().top < innerHeight,
      )
      return inView.length > 5 ? inView.filter(box => !box.querySelector('img')?.naturalWidth).length : NaN
    })
  await expect.poll(missing).toBe(0)
}

function keptFiles(page: Page): Promise<number> {
  return page.evaluate(async () => {
    // To open it before the app does would leave it without its table.
    if (!(await indexedDB.databases()).some(({ name }) => name === 'tarnwell-files')) return 0
    const opening = indexedDB.open('tarnwell-files')
    await new Promise(resolve => (opening.onsuccess = resolve))
    const counting = opening.result.transaction('rows').objectStore('rows').count()
    await new Promise(resolve => (counting.onsuccess = resolve))
    opening.result.close()
    return counting.result
  })
}

function startsOffline(page: Page): Promise<boolean> {
  return page.evaluate(async () => Boolean(await (await caches.open('tarnwell-app')).match('/')))
}
