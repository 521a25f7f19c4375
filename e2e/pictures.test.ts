/*
 * Checks that a long list of pictures shows quickly, survives a restart without network and picks
 * up a replaced picture. Each test first waits for the pictures in view to load. The offline test
 * then also waits for two separate stores, the picture files in IndexedDB and the app's start page
 * in the cache, because a start without network needs both.
 */
import type { Page } from 'playwright-core'
import { expect, test } from 'vitest'
import { openPhone, restartPhone, setOnline } from './harness'

const path = '/#/dev/pictures'

test('what was seen is there after a restart without network', async () => {
  const page = await openPhone({ path, expectErrors: [/ERR_INTERNET_DISCONNECTED/] })
  await picturesAreShown(page)
  await expect.poll(() => keptFiles(page)).toBeGreaterThan(6)
  await expect.poll(() => startsOffline(page), { timeout: 20_000 }).toBe(true)
  await setOnline(page, false)
  await picturesAreShown(await restartPhone(page, path))
})

test('the end of 300 pictures is there soon after a long scroll', async () => {
  const page = await openPhone({ path })
  await picturesAreShown(page)
  await page.locator('.item .cached-image').last().scrollIntoViewIfNeeded()
  await picturesAreShown(page)
})

test('a picture that was replaced on the server is the new one at the next visit', async () => {
  const page = await openPhone({ path })
  await picturesAreShown(page)
  const first = (on: Page) => on.locator('.item .cached-image').first().screenshot()
  const before = await first(page)
  // The listener is set up before the tap, and the restart waits for the answer, so that the
  // server has the new picture by the next visit.
  const replaced = page.waitForResponse(/postcards\/1$/)
  await page.getByText('Replace the first').tap()
  await replaced
  const next = await restartPhone(page, path)
  await picturesAreShown(next)
  // An old picture counts as loaded too, so the screenshot is taken again until it differs from
  // the one before.
  await expect.poll(async () => before.equals(await first(next))).toBe(false)
})

/** Waits until every picture on the screen has loaded. */
async function picturesAreShown(page: Page): Promise<void> {
  const missing = () =>
    page.locator('.item .cached-image').evaluateAll(boxes => {
      const inView = boxes.filter(
        box => box.getBoundingClientRect().bottom > 0 && box.getBoundingClientRect().top < innerHeight,
      )
      // With five or fewer boxes in view the result is NaN, which never equals 0. A page that is
      // still empty therefore does not pass as loaded. A box without an image, or with one of
      // width 0, counts as missing.
      return inView.length > 5 ? inView.filter(box => !box.querySelector('img')?.naturalWidth).length : NaN
    })
  await expect.poll(missing).toBe(0)
}

function keptFiles(page: Page): Promise<number> {
  return page.evaluate(async () => {
    const opening = indexedDB.open('tarnwell-files')
    await new Promise(resolve => (opening.onsuccess = resolve))
    const counting = opening.result.transaction('rows').objectStore('rows').count()
    await new Promise(resolve => (counting.onsuccess = resolve))
    // This is polled, so each round closes its connection. Open ones could hold up an upgrade or
    // deletion of the database.
    opening.result.close()
    return counting.result
  })
}

function startsOffline(page: Page): Promise<boolean> {
  return page.evaluate(async () => Boolean(await (await caches.open('tarnwell-app')).match('/')))
}
