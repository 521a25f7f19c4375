import type { Page } from 'playwright-core'
import { expect, test } from 'vitest'
import { followLink, frontPage, openPhone } from '../support/harness'
import { swipe } from '../support/finger'

const pathOf = (id: number) => `/#/subPkg/institution-detail/institution-detail?id=${id}`
const secondsPlayed = (page: Page) => page.locator('video').evaluate((video: HTMLVideoElement) => video.currentTime)
const heroPage = (page: Page) => page.locator('.album').evaluate(album => album.scrollLeft / album.clientWidth)
const SLOW = { timeout: 15_000 }

test('a family goes through the album, and the intro video plays on from where it was left', async () => {
  const page = await openPhone({ path: pathOf(101), reducedMotion: 'reduce' })
  const school = frontPage(page)
  const playIntro = school.getByRole('button', { name: '播放介绍视频' })
  await playIntro.waitFor()
  await swipe(page, { x: 330, y: 200 }, -240)
  await school.getByRole('tab', { name: '相册', selected: true }).waitFor()
  await expect.poll(() => heroPage(page), SLOW).toBe(1)

  await school.getByRole('button', { name: '相册 1' }).click()
  const viewer = page.getByRole('dialog', { name: '相册', exact: true })
  await viewer.getByText('+3').waitFor()
  await viewer.getByRole('tab', { name: '门头' }).click()
  await viewer.getByText('这个标签下还没有图片').waitFor()
  await viewer.getByRole('tab', { name: '教室' }).click()
  await viewer.getByRole('button', { name: '教室 2' }).click()
  await page.getByRole('heading', { name: '教室 2/3张图片' }).waitFor()
  await swipe(page, { x: 330, y: 420 }, -240)
  const lastPhoto = page.getByRole('heading', { name: '教室 3/3张图片' })
  await lastPhoto.waitFor()
  await page.goBack()
  await lastPhoto.waitFor({ state: 'detached' })
  await viewer.getByRole('tab', { name: '教室', selected: true }).waitFor()
  await page.goBack()
  await viewer.waitFor({ state: 'detached' })

  await school.getByRole('tab', { name: '视频' }).first().click()
  await playIntro.click()
  await expect.poll(() => secondsPlayed(page), SLOW).toBeGreaterThan(3)
  await page.getByRole('button', { name: '关闭' }).click()
  await page.locator('video').waitFor({ state: 'detached' })
  await playIntro.click()
  const resumedAt = await page.locator('video').evaluate(async (video: HTMLVideoElement) => {
    while (!video.played.length) await new Promise(resolve => setTimeout(resolve, 50))
    return video.played.start(0)
  })
  expect(resumedAt).toBeGreaterThan(2.5)
})

test('without a video the album springs back, and a swipe past its last photo opens the whole gallery', async () => {
  const page = await openPhone({ path: pathOf(116), reducedMotion: 'reduce' })
  await frontPage(page).getByRole('button', { name: '相册 1' }).waitFor()
  await page.locator('.album').evaluate(album => album.scrollTo(0, 0))
  await expect.poll(() => heroPage(page), SLOW).toBe(1)
  await swipe(page, { x: 330, y: 200 }, -240)
  await expect.poll(() => heroPage(page), SLOW).toBe(2)
  await swipe(page, { x: 330, y: 200 }, -240)
  const viewer = page.getByRole('dialog', { name: '相册' })
  await viewer.getByRole('tab', { name: '全部' }).waitFor()
  expect(await viewer.getByRole('tab', { name: '视频' }).count()).toBe(0)
})

test('pictures and videos that cannot be loaded say so in their frames', async () => {
  const page = await openPhone({ path: '/#/pages/mine/mine', serviceWorkers: 'block' })
  await page.route(/\/(demo\/scenes|mp4)\//, route => route.fulfill({ status: 404 }))
  await followLink(page, pathOf(101).slice(2))
  await page.locator('.album').getByText('图片加载失败').first().waitFor()
  await frontPage(page).getByRole('button', { name: '播放介绍视频' }).click()
  await page.getByRole('dialog', { name: '视频' }).getByText('视频加载失败，请稍后重试').waitFor()
})
