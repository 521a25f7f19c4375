import type { Page } from 'playwright-core'

/** Ends the app and leaves these lines on an account's wish list. Open the app again afterwards. */
export async function storeWishList(page: Page, uid: number, lines: readonly object[]): Promise<void> {
  // Any document of the app's origin in which the app doesn't run.
  await page.goto(new URL('/worker.js', page.url()).href)
  const value = lines.map((line, index) => ({ ...line, id: `line:${index}`, status: 'cart' }))
  await page.evaluate(
    async row => {
      const opening = indexedDB.open('tarnwell-storage')
      await new Promise(resolve => (opening.onsuccess = resolve))
      const writing = opening.result.transaction('rows', 'readwrite')
      writing.objectStore('rows').put(row)
      await new Promise(resolve => (writing.oncomplete = resolve))
    },
    { key: `enrollment_list_v2_u${uid}`, value },
  )
}
