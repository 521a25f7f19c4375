import { expect, test } from 'vitest'
import { openPhone, restartPhone, takeShot } from './harness'

test('the app starts', async () => {
  const page = await openPhone()
  await page.locator('.tabbar button').nth(4).click()
  await takeShot(page, 'mine')
  await page.reload()
  const again = await restartPhone(page)
  expect(await again.locator('.tabbar').count()).toBe(1)
})
