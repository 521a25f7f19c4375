import type { Page } from 'playwright-core'
import { expect, test } from 'vitest'
import { clickAt, middleOf, tapAt } from '../support/finger'
import { frontPage, openPhone, type PhoneOptions } from '../support/harness'

const openLook = async (section: string, options?: PhoneOptions): Promise<Page> => {
  const page = await openPhone({ path: '/#/dev/look-blocks', ...options })
  await page.getByRole('tab', { name: section, exact: true }).click()
  return page
}
const tap = (page: Page, name: string) => page.getByRole('button', { name, exact: true }).click()
const pressBackKey = (page: Page) => page.evaluate(() => history.back())
const expectLayers = (page: Page, count: number) =>
  expect.poll(() => page.locator('.layer, .preview').count(), { message: 'open layers' }).toBe(count)

test('the back key closes the newest layer and leaves the page where it is', async () => {
  const page = await openLook('弹层')
  for (const name of ['dialog', 'dialog one button', 'action sheet', 'preview', 'AppSheet']) {
    await tap(page, name)
    await expectLayers(page, 1)
    await pressBackKey(page)
    await expectLayers(page, 0)
  }
  expect(page.url()).toMatch(/look-blocks$/)
})

test.each([
  ['double tap', tapAt, 100],
  ['slow double click', clickAt, 400],
])('a %s opens a layer and chooses nothing in it', async (_, press, pause) => {
  const page = await openLook('弹层', { doubleTaps: true })
  for (const name of ['action sheet', 'preview', 'AppSheet']) {
    const place = await middleOf(page.getByRole('button', { name, exact: true }))
    const now = Date.now()
    await press(page, place, now)
    await expectLayers(page, 1)
    await press(page, place, now + pause)
    await page.waitForTimeout(700)
    await expectLayers(page, 1)
    await pressBackKey(page)
    await expectLayers(page, 0)
  }
})

test('a dialog and a sheet answer with what was typed and chosen', async () => {
  const page = await openLook('弹层')
  const answered = (text: string) => page.locator('.toast', { hasText: text }).waitFor()
  await tap(page, 'dialog input')
  await page.keyboard.type('照片不清晰')
  await page.keyboard.press('Enter')
  await answered('"照片不清晰"')
  await tap(page, 'action sheet')
  await tap(page, '从相册选择')
  await answered('1')
  await expectLayers(page, 0)
  await tap(page, 'action sheet')
  await tap(page, '取消')
  await answered('cancel')
})

test('a sheet waits under a page that was opened from it', async () => {
  const page = await openLook('弹层')
  await tap(page, 'AppSheet')
  await tap(page, '说明')
  await frontPage(page).getByText('PageStack').waitFor()
  await pressBackKey(page)
  await page.getByRole('dialog', { name: '选择班级' }).waitFor()
  await pressBackKey(page)
  await expectLayers(page, 0)
  expect(page.url()).toMatch(/look-blocks$/)
})

test('wheels turn for a finger and a mouse, and those that still turn count where they come to rest', async () => {
  const page = await openLook('填')
  const region = page.getByLabel('所在地区')
  await region.click()
  await flick(page, '雪兰莪', -90)
  await tap(page, '完成')
  await expect.poll(() => region.textContent()).toBe('槟城 乔治市')
  await region.click()
  await flick(page, '槟城', 90)
  await tap(page, '取消')
  await expectLayers(page, 0)
  expect(await region.textContent()).toBe('槟城 乔治市')

  await region.click()
  await page.getByRole('button', { name: '槟城', exact: true }).hover()
  await page.mouse.wheel(0, -1000)
  await tap(page, '完成')
  await expect.poll(() => region.textContent()).toBe('雪兰莪 巴生')
})

/** A finger moves from this text by `distance` pixels and lets go while it moves. */
async function flick(page: Page, text: string, distance: number): Promise<void> {
  const row = page.getByRole('button', { name: text, exact: true })
  await row.click({ trial: true })
  const { x, y, width, height } = (await row.boundingBox())!
  const finger = await page.context().newCDPSession(page)
  const touch = (type: 'touchStart' | 'touchMove' | 'touchEnd', moved?: number) =>
    finger.send('Input.dispatchTouchEvent', {
      type,
      touchPoints: moved === undefined ? [] : [{ x: x + width / 2, y: y + height / 2 + moved }],
    })
  await touch('touchStart', 0)
  for (let step = 1; step <= 5; step++) await touch('touchMove', (distance * step) / 5)
  await touch('touchEnd')
}
