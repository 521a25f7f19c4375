/*
 * Drives a development page whose buttons call simulated phone features: a fingerprint check, a
 * carrier login, a web page laid over the app, and push messages. Each test opens that page
 * afresh, taps buttons by their exact label and waits until the expected text stands in an output
 * element. Within a test the steps build on each other, so their order matters.
 */
import type { Page } from 'playwright-core'
import { expect, test } from 'vitest'
import { openPhone } from '../support/harness'

const openStandIns = () => openPhone({ path: '/#/dev/stand-ins' })
const tap = (page: Page, name: string) => page.getByRole('button', { name, exact: true }).tap()
const result = (page: Page, text: string) => page.locator('output', { hasText: text }).waitFor()

test('the fifth wrong finger locks the check, and the back key cancels it', async () => {
  const page = await openStandIns()
  await tap(page, '验证')
  for (let tries = 0; tries < 5; tries++) await tap(page, '手指不匹配')
  await result(page, 'LOCKOUT')
  // A second check is opened just to be cancelled. Going back has to close its dialog without
  // leaving the page, so both the dialog count and the address are looked at.
  await tap(page, '验证')
  await page.getByRole('dialog').waitFor()
  await page.goBack()
  await result(page, 'CANCELLED')
  expect(await page.getByRole('dialog').count()).toBe(0)
  expect(page.url()).toContain('dev/stand-ins')
})

test('the carrier hands out the number only after its terms were agreed to', async () => {
  const page = await openStandIns()
  await tap(page, '本机号码')
  await tap(page, '本机号码一键登录')
  await page.getByRole('alert').waitFor()
  await page.getByRole('checkbox').check()
  await tap(page, '本机号码一键登录')
  await result(page, 'access_token')
  await tap(page, '本机号码')
  await tap(page, '取消')
  await result(page, '30003')
})

test('a web page over the app closes itself, and only its own window can ask for that', async () => {
  const page = await openStandIns()
  await tap(page, '浮层网页')
  const overlay = page.frameLocator('iframe')
  await overlay.getByText('Post a message').waitFor()
  // Sent from the app's own window instead of the frame. Had it closed the overlay, the next tap
  // would find no "Store a result" to press.
  await page.evaluate(() => postMessage({ webView: 'close' }))
  await overlay.getByText('Store a result').tap()
  await result(page, 'verified')
  // With its document blocked the overlay cannot load, so it has to report the failure and take
  // its frame away.
  await page.route('**/web-page-sample*', route => route.abort())
  await tap(page, '浮层网页')
  await result(page, 'webview:fail')
  expect(await page.locator('iframe').count()).toBe(0)
})

test('the app can write into a web page of our own site, and into no other', async () => {
  const page = await openStandIns()
  // Answers in place of the foreign site, so that the test needs no network and there surely is a
  // field to write into.
  await page.route('https://example.com/', route =>
    route.fulfill({ contentType: 'text/html', body: '<input id=name>' }),
  )
  await tap(page, '本站网页')
  await page.frameLocator('iframe').getByText('Post a message').waitFor()
  await tap(page, '填写')
  await expect.poll(() => page.frameLocator('iframe').getByRole('textbox').inputValue()).toBe('LIN XIAO')
  await tap(page, '外部网页')
  await page.frameLocator('iframe[src*=example]').getByRole('textbox').waitFor()
  await tap(page, '填写')
  expect(await page.frameLocator('iframe').getByRole('textbox').inputValue()).toBe('')
})

test('a push reaches the phone that it is sent to', async () => {
  const page = await openStandIns()
  await tap(page, '通知状态')
  const [clientId] = (await page.locator('output').innerText()).match(/[0-9a-f]{32}/)!
  const push = { clientId, type: 'system', title: '审核通过', content: '您的机构已上线' }
  await page.request.post(new URL('/dev/outbox/push', page.url()).href, { data: push })
  await result(page, '"type":"receive"')
})
