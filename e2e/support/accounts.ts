import type { Page } from 'playwright-core'
import { followLink, frontPage, placeOfPuzzle } from './harness'

/** Signs a demo account in on the login page, by its password. Resolves once it has led on. */
export async function signIn(page: Page, phone: string, password = 'Tarnwell2026'): Promise<void> {
  const front = frontPage(page)
  await front.getByRole('button', { name: '注册账号密码登录' }).click()
  await front.getByRole('textbox', { name: '手机号' }).fill(phone)
  await front.getByText('请输入密码登录').waitFor()
  await front.getByRole('textbox', { name: '密码' }).fill(password)
  await front.getByRole('button', { name: '登录', exact: true }).click()
  await page.getByRole('button', { name: '同意', exact: true }).click()
  await page.getByText('登录成功').waitFor()
}

/** Signs out by the settings. The phone remembers the account. Resolves on the home tab. */
export async function signOut(page: Page): Promise<void> {
  await followLink(page, '/subPkg/mine-settings/mine-settings')
  await frontPage(page).getByRole('button', { name: '退出登录' }).click()
  await page.getByRole('dialog').getByRole('button', { name: '确定' }).click()
  await page.waitForURL(/#\/pages\/index\/index/)
}

/** Passes the security check that has just opened, and gives the code that then goes to `phone`. */
export async function receiveCode(page: Page, phone: string): Promise<string> {
  const check = page.frameLocator('iframe').last()
  const ticket = await check.locator('[data-ticket]').getAttribute('data-ticket')
  await check
    .getByRole('slider')
    .and(check.locator(':enabled'))
    .fill(String(await placeOfPuzzle(page, ticket!)))
  await page.locator('.toast', { hasText: '已发送' }).waitFor()
  const outbox = await page.request.get(new URL('/dev/outbox/sent', page.url()).href)
  const { sent } = (await outbox.json()) as { sent: { phone?: string; code?: string }[] }
  return sent.find(message => message.phone === phone)!.code!
}
