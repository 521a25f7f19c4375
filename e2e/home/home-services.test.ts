/*
 * Covers the service tiles and the section tabs of the home tab as a guest sees them. The first
 * test follows the rate calculator and the services that lead to other pages; the second changes
 * sections while answers come late or fail, then reaches sections and cards by search. The title
 * of the first visible card tells which list is on screen.
 */
import type { Page } from 'playwright-core'
import { expect, test } from 'vitest'
import { frontPage, openPhone } from '../support/harness'

const service = (page: Page, name: string) => frontPage(page).locator('.services').getByRole('button', { name })
const openTab = (page: Page, name: string) => frontPage(page).getByRole('tab', { name, exact: true }).tap()
/**
 * Limited to visible cards, so that one in a hidden section is not taken for the first.
 */
const firstCard = (page: Page) => frontPage(page).locator('article:visible h3').first().textContent()
const search = (page: Page) => frontPage(page).getByRole('searchbox')

async function submit(page: Page, text: string): Promise<void> {
  await search(page).fill(text)
  await search(page).press('Enter')
}

test('a service opens at the second tap, and the calculator goes when the page moves', async () => {
  const page = await openPhone()
  // The filter holds the tap back until the rate is on the tile.
  await service(page, '实时汇率')
    .filter({ hasText: /1马币≈\d\.\d+人民币/ })
    .tap()
  // Typed without tapping a field, so the focus must already be in one. The letters are dropped
  // and 100 remains; at a rate of 1.7 that gives about 58.8, which fits the pattern. Stopping at
  // the first letter would give about 0.6.
  await page.keyboard.type('1abc00')
  const calculator = frontPage(page).locator('.rate-calc')
  await expect.poll(() => calculator.getByLabel('马币').inputValue()).toMatch(/^5\d(\.\d+)?$/)
  await calculator.getByLabel('马币').tap()
  expect(await calculator.isVisible(), 'a tap on it leaves it open').toBe(true)
  await frontPage(page)
    .locator('.page-scroll')
    .first()
    .evaluate(area => area.scrollBy(0, 40))
  await calculator.waitFor({ state: 'detached' })

  await service(page, '实时汇率').tap()
  // This tap closes the calculator and must not also change the section, so the school is still
  // first.
  await openTab(page, '住宿')
  await calculator.waitFor({ state: 'detached' })
  expect(await firstCard(page), 'the tap that closes it does nothing else').toBe('Twin Palms Language Centre')

  await service(page, '入境卡').tap()
  await service(page, '拍照识别').tap()
  await expect.poll(() => page.url()).toContain('/subPkg/mdac/mdac')
  await page.getByRole('button', { name: '暂不同意' }).tap()
  await service(page, '攻略').tap()
  await service(page, '出行指南').tap()
  await expect
    .poll(() => page.url(), { message: 'it asks for a login first' })
    .toMatch(/login\?redirect=.*travel-guide$/)
})

test('each section lists its kinds, and a submitted word leads to its section', async () => {
  const page = await openPhone({ expectErrors: [/ERR_FAILED/] })
  // A gate: share-room requests wait until answerRooms is called. The promise runs its function at
  // once, so the real resolve is in place before any request.
  let answerRooms = () => {}
  const roomsMayCome = new Promise<void>(resolve => (answerRooms = resolve))
  await page.route(/share-room/, route => roomsMayCome.then(() => route.continue()))
  await openTab(page, '住宿')
  await openTab(page, '旅游')
  await expect.poll(() => firstCard(page)).toBe('双塔公园早茶半日')
  // Listening starts before the gate opens, and finished waits for the whole body. Checking sooner
  // could pass before the late answer has had a chance to do harm.
  const late = page.waitForResponse(/share-room/)
  answerRooms()
  await (await late).finished()
  expect(await firstCard(page), 'a late answer changes nothing').toBe('双塔公园早茶半日')

  // Fails a single request, so that the retry gets through. This is why ERR_FAILED is expected
  // above.
  await page.route(/local-service/, route => route.abort(), { times: 1 })
  await openTab(page, '生活')
  await openTab(page, '本地服务')
  await frontPage(page).getByRole('button', { name: '再试一次' }).tap()
  await expect.poll(() => firstCard(page)).toBe('中文司机机场接送')

  // Tapping the tab that is already open must ask the server again.
  const again = page.waitForRequest(/local-service/)
  await openTab(page, '本地服务')
  await again

  await submit(page, '语言机构')
  await expect.poll(() => firstCard(page)).toBe('Twin Palms Language Centre')
  await submit(page, '生活')
  await expect.poll(() => firstCard(page)).toBe('猫山王当天现开')
  // Filled in but not submitted: finding cards needs no Enter, whereas the words above were
  // submitted to open a section.
  await search(page).fill('早市')
  await expect.poll(() => firstCard(page)).toBe('早市水果家庭箱')
  expect(await frontPage(page).locator('.services').isVisible(), 'what is found stands alone').toBe(false)
  await frontPage(page).getByRole('button', { name: '英文' }).tap()
  await expect.poll(() => firstCard(page)).toBe('A family box from the morning market')
  await submit(page, 'Whole Unit')
  await expect.poll(() => firstCard(page)).toBe('Three bedrooms with a view of the towers')
  await frontPage(page).locator('article:visible').first().tap()
  await expect.poll(() => page.url()).toMatch(/hub-detail\?id=\d+&sub=whole-rent$/)
})
