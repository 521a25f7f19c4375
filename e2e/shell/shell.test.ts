/*
 * Tests the frame around the pages: links from outside, the stack of open pages, the tab bar,
 * sharing, and starting without network. Most checks compare the address behind '#' with the page
 * expected on top, and the number of page elements with the expected depth of the stack. Links are
 * followed by changing the hash of the running app, or given as the starting path. Sign-ins happen
 * in between to see whether what was opened or remembered before them survives.
 */
import type { Page } from 'playwright-core'
import { expect, test } from 'vitest'
import { demoAccounts } from '../../server/demo/accounts'
import { demoAgentCode } from '../../server/demo/affiliates'
import { signIn } from '../support/accounts'
import { frontPage, openPhone, restartPhone, setOnline, startOwnServer } from '../support/harness'
import { untilKept } from '../support/kept-pictures'

const HOME = '/pages/index/index'
const MINE = '/pages/mine/mine'
const school = (id: number) => `/subPkg/institution-detail/institution-detail?id=${id}`

const tab = (page: Page, name: string) => frontPage(page).locator('.tabbar').getByRole('button', { name })
const told = (page: Page, text: string) => page.locator('.toast', { hasText: text }).waitFor()
/**
 * Compares the part behind '#' exactly, query included, and keeps trying until it fits.
 * '…/#/pages/mine/mine' gives '/pages/mine/mine'.
 */
const openAt = (page: Page, path: string) => expect.poll(() => page.url().split('#')[1]).toBe(path)
/**
 * Counts covered pages too, so it gives the depth of the stack and not what is visible.
 */
const pageCount = (page: Page) => page.locator('.page').count()
/** As a link that is tapped elsewhere reaches the app while it runs. */
const follow = (page: Page, link: string) => page.evaluate(hash => void (location.hash = hash), link)

test('the link of a school opens its page once, whether the app runs or not', async () => {
  const page = await openPhone({ path: '/app/inst/101' })
  await openAt(page, school(101))
  await follow(page, '/app/inst/102')
  await openAt(page, school(102))
  // Leaves time for a second opening of the same link, which would come late and raise the count.
  await page.waitForTimeout(1500)
  // Home, school 101 and school 102, one page each.
  expect(await pageCount(page)).toBe(3)
  await page.goBack()
  await openAt(page, school(101))
  await page.reload()
  // After a reload the link must not be followed again; a single step back then has to reach home.
  await page.waitForTimeout(1500)
  await openAt(page, school(101))
  await page.goBack()
  await openAt(page, HOME)
})

test('a link that comes while somebody signs in opens at once, and the sign-in goes on behind it', async () => {
  const page = await openPhone({ path: '/#/subPkg/my-reviews/my-reviews' })
  await follow(page, '/app/hub/sport/42')
  // The link's last two parts become the query: 'sport' is `sub` and 42 is `id`.
  await openAt(page, '/subPkg/hub-detail/hub-detail?id=42&sub=sport')
  await page.goBack()
  await signIn(page, demoAccounts.parent.phone)
  await openAt(page, '/subPkg/my-reviews/my-reviews')
  // Neither the login page nor the link's page may remain beneath the reviews.
  expect(await pageCount(page)).toBe(1)
})

test("a promoter's link is remembered until its finder has signed in", async () => {
  const page = await openPhone({ path: `/app/ref/${demoAgentCode}` })
  await told(page, '已记录推广码')
  await openAt(page, '/pages/affiliate-promo/affiliate-promo')
  // signIn returns only after the success message, and the binding may be answered by then, so the
  // waiting starts first.
  const bound = page.waitForResponse('**/user/affiliate/bind')
  await follow(page, '/subPkg/login/login')
  await signIn(page, demoAccounts.parent.phone)
  expect(await (await bound).json()).toMatchObject({ result: 'bound', attribution: { agentCode: demoAgentCode } })
})

test('of three quick taps on tabs the last one wins, and no frame is without its tab bar', async () => {
  const page = await openPhone()
  // The whole sequence runs inside the page, so the 30 ms between taps aren't stretched by calls
  // from the test, and single frames can be watched.
  const marked = await page.evaluate(async () => {
    const bar = () => document.querySelector('.page:not([class*=covered]) .tabbar')
    const seen: string[] = []
    let isWatching = true
    const watch = () => {
      const name = bar()?.querySelector('[aria-current]')?.textContent?.trim() ?? 'none'
      // Notes a name only when it changes. A frame without a bar, or without a current tab, would
      // leave 'none' in the list.
      if (seen.at(-1) !== name) seen.push(name)
      if (isWatching) requestAnimationFrame(watch)
    }
    watch()
    // Index 2 is left out: that middle button shares the app for people who aren't promoters, as
    // here.
    for (const index of [1, 3, 4]) {
      bar()!.querySelectorAll('button')[index]!.click()
      await new Promise(resolve => setTimeout(resolve, 30))
    }
    // Gives a late switch from an earlier tap time to show itself before the watching stops.
    await new Promise(resolve => setTimeout(resolve, 1000))
    isWatching = false
    return seen
  })
  // Also proves the order: a tab that came back after '我的' would be a fifth entry.
  expect(marked).toEqual(['首页', '消息', '清单', '我的'])
  await openAt(page, MINE)
})

test('a shared school has a small picture, and a cancelled share says nothing', async () => {
  const page = await openPhone({ path: `/#${school(102)}` })
  await frontPage(page).getByRole('button', { name: '分享' }).first().click()
  await page.getByText('分享给微信好友').click()
  const picture = page.locator('.shared img')
  // The width is 0 until the picture has loaded, so this waits for a real one.
  await expect.poll(() => picture.evaluate((image: HTMLImageElement) => image.naturalWidth)).toBeGreaterThan(100)
  // Fetched within the page, where an address that only this document knows can be read as well.
  const size = await picture.evaluate(async (image: HTMLImageElement) => (await (await fetch(image.src)).blob()).size)
  // 20 × 1024 bytes.
  expect(size).toBeLessThan(20_480)
  await page.getByRole('dialog', { name: '发送给微信好友' }).getByRole('button', { name: '取消' }).click()
  await picture.waitFor({ state: 'detached' })
  // Looked at once the share sheet is gone, so that only a message about the cancelling could be
  // left.
  expect(await page.locator('.toast, .dialog').count()).toBe(0)
})

test('the middle of the tab bar shares the app, and for promoters is a tab', async () => {
  const page = await openPhone()
  await tab(page, '分享').click()
  await page.getByText('发现优质语言机构与研学').waitFor()
  await page.getByRole('button', { name: '取消' }).click()
  await follow(page, '/subPkg/login/login')
  await signIn(page, demoAccounts.promoter.phone)
  await tab(page, '分享').click()
  await openAt(page, '/pages/affiliate-promo/affiliate-promo')
})

test('without network the app stands as it was left, and goes on by itself when the network returns', async () => {
  // Such a token has run out at each start.
  const server = await startOwnServer({ accessMinutes: 1 })
  let page = await openPhone({ as: 'promoter', server, keepsApp: true })
  // Cutting the network before the app is kept would leave the restart with nothing to load.
  await untilKept(page, 0)
  await setOnline(page, false)
  // The restart hands back another page, which is why `page` is reassigned.
  page = await restartPhone(page, `/#/subPkg/my-reviews/my-reviews`)
  await openAt(page, '/subPkg/my-reviews/my-reviews')
  // Chromium tells a page that has started in this state that it is online, until the state changes.
  await setOnline(page, true)
  await setOnline(page, false)
  await follow(page, MINE)
  await frontPage(page).getByText(demoAccounts.promoter.nickName).waitFor()
  // Both waits are set up before the network returns, as the app asks by itself from that moment.
  const renewed = page.waitForResponse(`${server.url}/user/me`)
  const known = page.waitForResponse(`${server.url}/user/affiliate/me`)
  await setOnline(page, true)
  // A 200 shows that the app got past its expired token without a new sign-in.
  expect((await renewed).status()).toBe(200)
  // The middle button is a tab only for promoters, so this answer is awaited before the tap.
  await known
  await tab(page, '分享').click()
  await openAt(page, '/pages/affiliate-promo/affiliate-promo')
})
