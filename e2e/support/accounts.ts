import type { Page } from 'playwright-core'
import { frontPage } from './harness'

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
