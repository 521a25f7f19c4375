/*
 * Drives the top bar of the home tab in three separate tests: place and language, scanning a code,
 * and searching for text still being composed. Position, camera results and keyboard input are
 * supplied by the browser or a stub, while the app's own buttons do the rest.
 */
import type { Page } from 'playwright-core'
import { expect, test } from 'vitest'
import { frontPage, openPhone, restartPhone } from '../support/harness'

const header = (page: Page) => frontPage(page).locator('.topbar')
const press = (page: Page, name: string) => header(page).getByRole('button', { name }).tap()

test('the header tells the place, and turns the home tab to the other language', async () => {
  // A position is set but not yet permitted, so the first press fails. The same press finds 深圳
  // once the permission is granted.
  let page = await openPhone({ geolocation: { latitude: 22.53, longitude: 114.05 } })
  await press(page, '吉隆坡')
  await page.getByText('定位失败，境外定位即将开通').waitFor()

  await page.context().grantPermissions(['geolocation'])
  await press(page, '吉隆坡')
  await header(page).getByText('深圳', { exact: true }).waitFor()

  // With the permission gone, the name after the restart has to come from what the phone
  // remembers.
  await page.context().clearPermissions()
  page = await restartPhone(page)
  await header(page).getByText('深圳', { exact: true }).waitFor()
  await frontPage(page).getByText('办学').first().waitFor()
  await press(page, '英文')
  await page.getByText('Language updated').waitFor()
  await header(page).getByText('Shenzhen').waitFor()
  await frontPage(page).getByText('Operating').first().waitFor()
  expect(await frontPage(page).getByText('办学').count()).toBe(0)
})

test('a scanned invite opens the promotion tab, any other code is shown', async () => {
  const page = await openPhone({ permissions: ['camera'] })
  await page.evaluate(() => {
    // Reads window.name at the time of the call, so one stub can serve several scans. Its
    // constructor returns an object, and that is what new yields.
    const detect = () => Promise.resolve([{ rawValue: window.name }])
    const getSupportedFormats = () => Promise.resolve(['qr_code'])
    Object.assign(window, {
      BarcodeDetector: Object.assign(
        function () {
          return { detect }
        },
        { getSupportedFormats },
      ),
    })
  })
  const scan = async (code: string) => {
    // The code has to be in place before the press that starts the scan.
    await page.evaluate(text => (window.name = text), code)
    await press(page, '扫一扫')
  }

  // Both links share a path and differ in the last part: P123 is shown as text, MAMA88 is recorded
  // as a promotion code.
  await scan('https://example.com/app/ref/P123')
  const result = page.getByRole('dialog', { name: '扫码结果' })
  await result.getByText('https://example.com/app/ref/P123').waitFor()
  await result.getByRole('button').tap()

  await scan('https://example.com/app/ref/MAMA88')
  await page.getByText('已记录推广码', { exact: true }).waitFor()
  await frontPage(page).locator('.tabbar [aria-current]', { hasText: '分享' }).waitFor()
})

test('a word that the keyboard is still composing can be searched for', async () => {
  const page = await openPhone()
  const keyboard = await page.context().newCDPSession(page)
  const compose = async (text: string) => {
    await header(page).getByRole('searchbox').tap()
    // Leaves the text in composition without committing it, which fill would not do. The search
    // must therefore work with unfinished input.
    await keyboard.send('Input.imeSetComposition', { text, selectionStart: text.length, selectionEnd: text.length })
  }
  await compose('stay')
  await press(page, '搜索')
  await frontPage(page).getByRole('tab', { name: '住宿', selected: true }).waitFor()

  await press(page, '清除')
  await press(page, '英文')
  await compose('quiet')
  await frontPage(page).locator('.services').waitFor({ state: 'hidden' })
  await frontPage(page).getByRole('heading', { name: 'A quiet study room' }).waitFor()
})
