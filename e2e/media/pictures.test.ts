import type { Page } from 'playwright-core'
import { expect, test } from 'vitest'
import { openPhone, restartPhone } from '../support/harness'
import { picturesAreShown, restartOffline } from '../support/kept-pictures'

const path = '/#/dev/pictures'

test('what was seen is there after a restart without network', async () => {
  const page = await openPhone({ path, keepsApp: true, expectErrors: [/ERR_INTERNET_DISCONNECTED/] })
  await picturesAreShown(page)
  await picturesAreShown(await restartOffline(page, path))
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
  const replaced = page.waitForResponse(/postcards\/1$/)
  await page.getByText('Replace the first').tap()
  await replaced
  const next = await restartPhone(page, path)
  await picturesAreShown(next)
  await expect.poll(async () => before.equals(await first(next))).toBe(false)
})
