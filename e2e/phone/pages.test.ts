import type { Page } from 'playwright-core'
import { expect, test } from 'vitest'
import { sleepMs } from '@/base/timers'
import { putFinger } from '../support/finger'
import { frontPage, openPhone, reopenApp } from '../support/harness'

/** The home tab with as many numbered pages over it. */
async function openPages(depth: number): Promise<Page> {
  const page = await openPhone()
  await page.evaluate(() => (location.hash = '/dev/page-stack?number=1'))
  await expectFront(page, 'Page 1')
  for (let number = 2; number <= depth; number++) {
    await tap(page, 'Push')
    await expectFront(page, `Page ${number}`)
  }
  return page
}

const tap = (page: Page, name: string) => frontPage(page).getByRole('button', { name, exact: true }).click()
const expectFront = (page: Page, heading: string) =>
  frontPage(page).getByRole('heading', { name: heading, exact: true }).waitFor()
const expectTab = (page: Page, name: string) =>
  frontPage(page).locator('.tabbar [aria-current]', { hasText: name }).waitFor()
const heard = (page: Page) => frontPage(page).getByRole('listitem').allTextContents()
/** The pages that have left are still sliding out for a moment. */
const expectPages = (page: Page, count: number) =>
  expect.poll(() => page.locator('.page').count(), { message: 'pages in the document' }).toBe(count)
/** What the phone's back key does. The app decides what comes of it, so there may be no navigation to wait for. */
const pressBackKey = (page: Page) => page.evaluate(() => history.back())

test('tabs stay alive, pages over them leave with their state', async () => {
  const page = await openPhone()
  await frontPage(page).evaluate(home => (home.id = 'seen-before'))
  await tap(page, '我的')
  await expectTab(page, '我的')
  await page.evaluate(() => (location.hash = '/dev/page-stack'))
  await expectFront(page, 'Page 1')
  await expectPages(page, 3)
  await tap(page, 'Switch to the last tab')
  await expectTab(page, '我的')
  await expectPages(page, 2)
  await tap(page, '首页')
  await expectTab(page, '首页')
  expect(await frontPage(page).getAttribute('id')).toBe('seen-before')
})

test('an opened page answers the one that opened it', async () => {
  const page = await openPages(1)
  await tap(page, 'Push and ask')
  await expectFront(page, 'Page 2')
  await tap(page, 'Answer and close')
  await expectFront(page, 'Page 1')
  expect(await heard(page)).toEqual([
    '1 load {"number":"1"}',
    '1 show',
    '1 hide',
    '2 load {"number":"2"}',
    '2 show',
    '1 answer 2',
    '2 hide',
    '2 unload',
    '1 show',
    '1 closed',
  ])
})

test('the back key closes one page at a time, unless the page uses it', async () => {
  const page = await openPages(3)
  await frontPage(page).getByRole('checkbox').check()
  await pressBackKey(page)
  await expect.poll(() => heard(page)).toContain('3 back key')
  await frontPage(page).getByRole('checkbox').uncheck()
  await pressBackKey(page)
  await expectFront(page, 'Page 2')
  await page.evaluate(() => history.forward())
  await page.waitForTimeout(300)
  await expectFront(page, 'Page 2')
  await tap(page, 'Replace')
  await expectFront(page, 'Page 3')
  await pressBackKey(page)
  await expectFront(page, 'Page 1')
  await pressBackKey(page)
  await expectTab(page, '首页')
  await expectPages(page, 1)
})

test.each([0, 150])('a second tap on the back arrow after %i ms does not close a second page', async gap => {
  const page = await openPages(3)
  await page.evaluate(async ms => {
    const tapTheArrow = () => {
      const arrow = document.elementFromPoint(25, 25)!
      arrow.dispatchEvent(new PointerEvent('pointerdown', { bubbles: true }))
      arrow.dispatchEvent(new MouseEvent('click', { bubbles: true, detail: 1 }))
    }
    await Promise.all(document.getAnimations().map(motion => motion.finished))
    tapTheArrow()
    await new Promise(resolve => setTimeout(resolve, ms))
    tapTheArrow()
  }, gap)
  await page.waitForTimeout(400)
  await expectFront(page, 'Page 2')
})

test('a double tap opens a page once, also while its code is still loading', async () => {
  const page = await openPhone({ path: '/#/dev/index' })
  await page.getByText('Lines', { exact: true }).evaluate((link: HTMLElement) => {
    link.click()
    link.click()
  })
  await frontPage(page).getByRole('textbox').waitFor()
  await page.waitForTimeout(300)
  await expectPages(page, 2)
})

test('a start whose page could not be loaded offers another try', async () => {
  const page = await openPhone({ path: '/#/dev/index', serviceWorkers: 'block', expectErrors: [/navigateTo:fail/] })
  await page.route('**/assets/home-*', route => route.abort())
  await page.goto(new URL('/', page.url()).href)
  await page.reload()
  const retry = frontPage(page).getByRole('button', { name: '再试一次' })
  await retry.waitFor()
  await page.unroute('**/assets/home-*')
  await retry.tap()
  await frontPage(page).getByRole('searchbox').waitFor()
  expect(await retry.count()).toBe(0)
})

test.each([0, 400])('a page whose code fails after %i ms says so, though nobody waits for it', async delay => {
  const page = await openPhone({ path: '/#/dev/index', serviceWorkers: 'block' })
  await page.route('**/assets/PageStack*.js', route => sleepMs(delay).then(() => route.abort()))
  await page.getByText('PageStack', { exact: true }).click()
  await page.getByText('加载失败').waitFor()
  await expectPages(page, 1)
})

test('so does one whose navigation was started and forgotten', async () => {
  const page = await openPhone({
    path: '/#/subPkg/institution-detail/institution-detail?id=101',
    serviceWorkers: 'block',
  })
  const favorite = frontPage(page).getByRole('button', { name: '收藏' }).first()
  await favorite.waitFor()
  await page.route('**/assets/*.js', route => route.abort())
  // A guest is led to the login page.
  await favorite.tap()
  await page.getByText('加载失败').waitFor()
})

test('a page that was left before its code came never starts', async () => {
  const page = await openPhone({ path: '/#/dev/index', serviceWorkers: 'block' })
  let letCodeCome = () => {}
  const held = new Promise<void>(resolve => (letCodeCome = resolve))
  await page.route('**/assets/PageStack*.js', route => held.then(() => route.continue()))
  const link = page.getByText('PageStack', { exact: true })
  await link.click()
  await expectPages(page, 2)
  await pressBackKey(page)
  await expectPages(page, 1)
  letCodeCome()
  await page.waitForTimeout(500)
  await link.click()
  await expectFront(page, 'Page 1')
  expect(await heard(page)).toEqual(['1 load {}', '1 show'])
})

test('the back key still closes one page at a time after a link has cut in on it', async () => {
  const page = await openPages(3)
  await frontPage(page).getByRole('checkbox').check()
  await page.evaluate(() => {
    // The app is on its way back to the entry of the page that has used the press.
    addEventListener('popstate', () => (location.hash = '/dev/page-stack?number=8'), { once: true })
    history.back()
  })
  await expectFront(page, 'Page 8')
  await page.waitForTimeout(1500)
  await pressBackKey(page)
  await expectFront(page, 'Page 3')
  await frontPage(page).getByRole('checkbox').uncheck()
  await pressBackKey(page)
  await expectFront(page, 'Page 2')
})

test('a page that a link opens stays, though the browser still takes a slow step back', async () => {
  const page = await openPages(3)
  await page.evaluate(() => {
    const { traverseTo } = Navigation.prototype
    navigation.traverseTo = key => ({
      committed: new Promise(landed => setTimeout(() => landed(traverseTo.call(navigation, key).committed!), 1200)),
    })
  })
  await tap(page, 'Back by two')
  await expectFront(page, 'Page 1')
  await page.evaluate(() => (location.hash = '/dev/page-stack?number=8'))
  await page.waitForTimeout(1500)
  await expectFront(page, 'Page 8')
  await pressBackKey(page)
  await expectFront(page, 'Page 1')
})

test('a page that is pulled down far enough loads anew, and tells when it has', async () => {
  const page = await openPages(1)
  const pullBy = async (distance: number, onTheWay?: () => Promise<unknown>) => {
    const start = { x: 200, y: 400 }
    const finger = await putFinger(page, start)
    await finger.moveTo({ ...start, y: start.y + 40 }, 2)
    await onTheWay?.()
    await finger.moveTo({ ...start, y: start.y + distance }, 3)
    await finger.lift()
  }
  await pullBy(60)
  expect(await heard(page)).not.toContain('1 pull down')
  await pullBy(200)
  await expect.poll(() => heard(page)).toContain('1 pull down')
  await frontPage(page).locator('.spinner').waitFor()
  await frontPage(page).locator('.spinner').waitFor({ state: 'detached' })

  // What it was pulled by gives way to what has just arrived.
  const bone = await frontPage(page)
    .locator('.app')
    .evaluateHandle(app =>
      app.appendChild(Object.assign(document.createElement('div'), { style: 'position: fixed; inset: 0' })),
    )
  await pullBy(200, () => bone.evaluate(element => element.remove()))
  await expect.poll(async () => (await heard(page)).filter(line => line === '1 pull down')).toHaveLength(2)
  await frontPage(page).locator('.pulled').waitFor({ state: 'detached' })
})

test('a reload comes back to the same page, with those below it', async () => {
  const page = await openPages(3)
  await page.reload()
  await expectFront(page, 'Page 3')
  await tap(page, 'Back by two')
  await expectFront(page, 'Page 1')
  await pressBackKey(page)
  await expectTab(page, '首页')
})

test('a reload in the middle of opening a link does not stop the app', async () => {
  const page = await openPhone()
  await page.goto(new URL('/#/dev/page-stack?number=1', page.url()).href)
  await page.reload({ timeout: 15_000 })
  await frontPage(page).waitFor()
})

test('a page that a link has opened as the first one goes back to the home tab', async () => {
  const page = await openPhone({ path: '/#/dev/page-stack' })
  await tap(page, 'Back by two')
  await expectTab(page, '首页')
})

test('a reload into a version without the open page starts at home', async () => {
  const page = await openPhone()
  await page.evaluate(() => sessionStorage.setItem('tarnwell_pages', '["/dev/gone"]'))
  await page.reload()
  await expectTab(page, '首页')
})

test('a relaunch ends every page and its timers', async () => {
  const page = await openPages(3)
  await tap(page, 'Tick in a second')
  await tap(page, 'Relaunch to the first tab')
  await expectTab(page, '首页')
  await expectPages(page, 1)
  await page.waitForTimeout(1100)
  await page.evaluate(() => (location.hash = '/dev/page-stack?number=9'))
  await expectFront(page, 'Page 9')
  const texts = await heard(page)
  expect(texts).toContain('3 unload')
  expect(texts).not.toContain('3 tick')
})

test('a navigation that can not be is reported', async () => {
  const page = await openPages(1)
  await tap(page, 'Push a guarded page')
  await tap(page, 'Push a missing page')
  await expect
    .poll(() => heard(page))
    .toEqual(expect.arrayContaining(['1 turned away', '1 push:fail page "nowhere" is not found']))
  await expectFront(page, 'Page 1')
})

test('a link opens a page without a tab, and back leads home', async () => {
  const page = await openPhone({ path: '/#/dev/page-stack?number=5&name=%E5%BC%A0%20%26' })
  expect(await heard(page)).toContain('5 load {"number":"5","name":"张 &"}')
  await page.touchscreen.tap(200, 400)
  await pressBackKey(page)
  await expectTab(page, '首页')
})

test('the back key on a tab leaves the app at the second press', async () => {
  const page = await openPhone()
  await page.getByRole('button', { name: '首页' }).tap()
  await pressBackKey(page)
  await page.getByText('再按一次退出应用').waitFor()
  await expectTab(page, '首页')
  // On a busy machine the second press may come too late to count as one.
  await expect.poll(() => pressBackKey(page).then(() => page.url()), { interval: 500 }).toBe('about:blank')
})

test.each(['tap', 'key'])(
  'the first %s makes the entries for the back key: browsers step over earlier ones',
  async by => {
    const page = await openPhone()
    // Each call of the test would count as a touch.
    await page.addInitScript(() => {
      const userActivation = { hasBeenActive: false }
      Object.defineProperty(navigator, 'userActivation', { value: userActivation })
      for (const touch of ['pointerdown', 'keydown'])
        addEventListener(touch, () => (userActivation.hasBeenActive = true), { capture: true })
    })
    await reopenApp(page, '/#/dev/page-stack')
    const depth = () => page.evaluate(() => history.state.depth)
    expect(await depth()).toBe(0)
    if (by === 'tap') await page.touchscreen.tap(200, 400)
    else await page.keyboard.press('Tab')
    expect(await depth()).toBe(1)
  },
)
