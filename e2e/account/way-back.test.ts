import type { Page } from 'playwright-core'
import { expect, test } from 'vitest'
import { signIn } from '../support/accounts'
import { followLink, frontPage, openPhone } from '../support/harness'

const PARENT = '13800010001'
const button = (page: Page, name: string | RegExp) => frontPage(page).getByRole('button', { name })
const openAt = (page: Page, path: string) => expect.poll(() => page.url()).toContain(`#${path}`)

test('whoever has to sign in on the way finds the class that they had chosen', async () => {
  const page = await openPhone()
  await frontPage(page).locator('#home-inst-101 h3').tap()
  await frontPage(page)
    .getByRole('radio', { name: /青少年班/ })
    .tap()
  await frontPage(page).getByRole('radio', { name: /4周/ }).tap()
  await button(page, '立即报名').tap()
  const sheet = page.getByRole('dialog', { name: '选择报名选项' })
  const pay = sheet.getByRole('button', { name: /立即付款/ })
  const price = await pay.innerText()
  await pay.tap()
  await signIn(page, PARENT)
  expect(await pay.innerText()).toBe(price)
  expect(await sheet.getByRole('radio', { name: /青少年班/ }).getAttribute('aria-checked')).toBe('true')

  // The way to a first password, for instance
  await followLink(page, '/subPkg/my-favorites/my-favorites')
  await frontPage(page).getByRole('heading', { name: '我的收藏' }).waitFor()
  await page.goBack()
  expect(await pay.innerText()).toBe(price)
})

test('a guest comes back to each page on which a button asked for an account', async () => {
  const page = await openPhone({ path: '/#/subPkg/hub-detail/hub-detail?id=531&sub=swim' })
  await button(page, '收藏').tap()
  await page.getByText('请先登录后收藏').waitFor()
  // Leaving the login page is no dead end either.
  await page.waitForURL(/login/)
  await page.goBack()
  await button(page, '加入清单').tap()
  await signIn(page, PARENT)
  await openAt(page, '/subPkg/hub-detail/hub-detail?id=531')
})

test('a page that needs an account opens over the one that led to it', async () => {
  const page = await openPhone({ path: '/#/pages/index/index' })
  await followLink(page, '/subPkg/hub-detail/hub-detail?id=531&sub=swim')
  await followLink(page, '/subPkg/my-favorites/my-favorites')
  await signIn(page, PARENT)
  await openAt(page, '/subPkg/my-favorites/my-favorites')
  await page.goBack()
  await openAt(page, '/subPkg/hub-detail/hub-detail?id=531')
})

test('whoever goes on to another page while the sign-in is slow stays there, and finds the way back', async () => {
  const page = await openPhone({ path: '/#/subPkg/hub-detail/hub-detail?id=531&sub=swim' })
  await button(page, '收藏').tap()
  await page.waitForURL(/login/)
  let answer = () => {}
  const held = new Promise<void>(resolve => (answer = resolve))
  await page.context().route('**/auth/password/login', route => held.then(() => route.continue()))
  const asked = page.waitForRequest('**/auth/password/login')
  const signedIn = signIn(page, PARENT)
  await asked
  await followLink(page, '/subPkgTravel/exchange-rate/exchange-rate')
  answer()
  await signedIn
  await openAt(page, '/subPkgTravel/exchange-rate/exchange-rate')
  await page.goBack()
  await openAt(page, '/subPkg/hub-detail/hub-detail?id=531')
})
