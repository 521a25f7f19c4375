import { expect, test } from 'vitest'
import { frontPage, openPhone } from '../support/harness'
import { listen } from '../support/voices'

const path = '/#/subPkg/institution-detail/institution-detail?id=101'
const SLOW = { timeout: 15_000 }

test('a family reads a translated review, sorts by photos and plays a video', async () => {
  const page = await openPhone({ path, locale: 'en-US' })
  const card = frontPage(page).locator('.reviews')
  const first = card.locator('article').first()
  await first.getByText(/^After two weeks my son.*…$/).waitFor()
  expect(await card.locator('article').count()).toBe(5)
  await first.getByRole('button', { name: 'More' }).click()
  await first.getByText('before she asked him to the front.').waitFor()
  await first.getByRole('button', { name: 'Original' }).first().click()
  await first.getByText('两周下来最大的变化').waitFor()

  await card.getByRole('tab', { name: 'Photos' }).click()
  await card.getByText('Eight minutes on foot').waitFor()
  await card.getByRole('tab', { name: 'Negative' }).click()
  await card.getByText('I came with my grandson').waitFor()
  await card.getByRole('tab', { name: 'Latest', selected: true }).waitFor()

  await frontPage(page)
    .locator('.foot')
    .getByRole('button', { name: /Review/ })
    .click()
  const sheet = page.getByRole('dialog', { name: 'Reviews (13)' })
  await expect.poll(() => sheet.locator('article').count()).toBe(10)
  await sheet.locator('article').first().getByRole('button', { name: 'Video' }).click()
  const video = page.locator('video')
  await expect.poll(() => video.evaluate((element: HTMLVideoElement) => element.currentTime), SLOW).toBeGreaterThan(0)
  await page.goBack()
  await video.waitFor({ state: 'detached' })
  await sheet.getByRole('button', { name: 'Write a review' }).click()
  await page.getByText('Sign in to review').waitFor()
})

test('a video silences a voice, and so does closing the school', async () => {
  const page = await openPhone({ as: 'parent', path: '/#/pages/index/index?t=inst&id=101' })
  const sounding = await listen(page)
  const card = page.locator('.slide.open .reviews')
  const first = card.locator('article').first()
  await card.getByRole('button', { name: '追加评价' }).waitFor()

  await first.getByRole('button', { name: '语音' }).click()
  await expect.poll(sounding, SLOW).toBe(1)
  await first.getByRole('button', { name: '视频' }).click()
  await page.locator('video').waitFor()
  expect(await sounding()).toBe(0)
  await page.goBack()

  await first.getByRole('button', { name: '语音' }).click()
  await expect.poll(sounding, SLOW).toBe(1)
  await page.goBack()
  await expect.poll(sounding, { timeout: 3000 }).toBe(0)
})
