import { phonesWithPushes } from '../support/arrange'
import type { Page } from 'playwright-core'
import { expect, test } from 'vitest'
import { CHAT_PAGE, composerOf } from '../chat/chat-steps'
import { receiveCode, signIn, signOut } from '../support/accounts'
import { frontPage, openPhone, setOnline, startOwnServer } from '../support/harness'

const NEW_NUMBER = '13900007001'
const LOGIN = '/subPkg/login/login'
const PARENT = '13800010001'
const MERCHANT = '13800010002'
const SUPERVISOR = '13800010003'

const button = (page: Page, name: string) => frontPage(page).getByRole('button', { name, exact: true })
const field = (page: Page, name: string) => frontPage(page).getByRole('textbox', { name: new RegExp(`^${name}`) })
const answer = (page: Page, name: string) => page.getByRole('dialog').getByRole('button', { name, exact: true }).click()
const told = (page: Page, text: string) => page.locator('.toast', { hasText: text }).waitFor()
const openAt = (page: Page, path: string) => expect.poll(() => page.url()).toContain(`#${path}`)

const goTo = (page: Page, path: string) => page.evaluate(hash => (location.hash = hash), path)

async function askForCode(page: Page): Promise<string> {
  await button(page, '获取验证码').last().click()
  return receiveCode(page, NEW_NUMBER)
}

test('a new number gets an account by a code, and a password when it is wanted', async () => {
  const page = await openPhone({ path: '/#/subPkg/my-reviews/my-reviews' })
  await button(page, '注册账号密码登录').click()
  await field(page, '手机号').fill('139 0000 7001')
  await frontPage(page).getByRole('tab', { name: '验证码注册' }).click()
  const code = await askForCode(page)
  await field(page, '验证码').fill(code === '123456' ? '654321' : '123456')
  await button(page, '验证码注册并登录').click()
  await answer(page, '同意')
  await told(page, '验证码错误或已过期')
  await field(page, '验证码').fill(code)
  await button(page, '验证码注册并登录').click()
  await openAt(page, '/subPkg/my-reviews/my-reviews')
  await answer(page, '稍后再说')

  await signOut(page)
  await button(page, '我的').click()
  await button(page, '去登录').click()
  await button(page, '删除').click()
  await answer(page, '确认删除')
  await button(page, '注册账号密码登录').click()
  // With one wrong digit in the middle, which is put right once the cursor stands behind it. A digit more changes nothing.
  const number = field(page, '手机号')
  await number.fill(NEW_NUMBER.slice(0, 5) + '9' + NEW_NUMBER.slice(6))
  await number.evaluate((input: HTMLInputElement) => input.setSelectionRange(6, 6))
  for (const key of ['Backspace', NEW_NUMBER[5]!, '7']) await number.press(key)
  expect(await number.inputValue()).toBe(NEW_NUMBER)
  await button(page, '找回密码 ›').click()
  await field(page, '验证码').fill(await askForCode(page))
  await button(page, '验证短信码').click()
  await field(page, '请设置新密码').fill('Abcdefgh')
  await field(page, '确认密码').fill('Abcdefgh')
  await button(page, '完成重置').click()
  await told(page, '密码须同时包含字母和数字')
  await field(page, '请设置新密码').fill('Abcdefgh1')
  await field(page, '确认密码').fill('Abcdefgh1')
  await button(page, '完成重置').click()
  await field(page, '密码').fill('Abcdefgh1')
  await button(page, '登录').click()
  await answer(page, '同意')
  await frontPage(page)
    .getByText(/^用户\d+$/)
    .waitFor()
})

test('a phone goes from one of its accounts to another, and a failed switch leaves everything as it was', async () => {
  const server = await startOwnServer()
  const page = await openPhone({ path: `/#${LOGIN}`, server })
  for (const phone of [PARENT, MERCHANT, SUPERVISOR]) {
    if (phone !== PARENT) await button(page, '其它方式登录').click()
    await signIn(page, phone)
    await signOut(page)
    await goTo(page, LOGIN)
  }
  await frontPage(page).getByRole('group').press('ArrowRight')
  await button(page, '一键登录').click()
  await frontPage(page).getByRole('heading', { name: '启明语言中心' }).first().waitFor()

  await button(page, '设置').click()
  await button(page, '切换账号').click()
  await frontPage(page).getByText('选择要登录的账号').waitFor()
  await server.stop()
  await frontPage(page).getByText('林晓雯').click()
  await answer(page, '确定')
  await server.start()
  await frontPage(page).getByRole('button', { name: '启明语言中心 当前登录' }).waitFor()
  await frontPage(page).getByText('林晓雯').click()
  await openAt(page, '/pages/index/index')
  await button(page, '我的').click()
  await frontPage(page).getByText('林晓雯').waitFor()
})

test('a second window that goes to another account takes the first one along', async () => {
  const first = await openPhone({ as: 'parent', path: '/#/pages/mine/mine' })
  await frontPage(first).getByText('林晓雯').waitFor()
  const second = await first.context().newPage()
  await second.goto(first.url())
  await frontPage(second).getByText('林晓雯').waitFor()
  await signOut(second)
  await button(first, '去登录').waitFor()
  await goTo(second, LOGIN)
  await button(second, '其它方式登录').click()
  await signIn(second, MERCHANT)
  await frontPage(first).getByRole('heading', { name: '启明语言中心' }).first().waitFor()
})

test('without network nothing that was typed is lost', async () => {
  const page = await openPhone({ path: `/#${LOGIN}` })
  await button(page, '注册账号密码登录').click()
  await setOnline(page, false)
  await field(page, '手机号').fill(PARENT)
  await told(page, '网络错误')
  await field(page, '密码').fill('Tarnwell2026')
  // The next one says the same.
  await page.locator('.toast').waitFor({ state: 'detached' })
  await button(page, '登录').click()
  await told(page, '网络错误')
  await setOnline(page, true)
  await button(page, '登录').click()
  await answer(page, '同意')
  await frontPage(page).getByText('林晓雯').waitFor()
})

test('a family that was on the way to a page of staff is refused with a word', async () => {
  const page = await openPhone({ path: '/#/subPkgAdmin/admin/admin' })
  await button(page, '注册账号密码登录').click()
  await field(page, '手机号').fill(PARENT)
  await field(page, '密码').fill('Tarnwell2026')
  await button(page, '登录').click()
  await answer(page, '同意')
  await told(page, '无权限访问')
  await openAt(page, '/pages/mine/mine')
})

test('a phone that the server has signed out says so once and leads back to what was typed', async () => {
  const server = await startOwnServer()
  const page = await openPhone({ path: CHAT_PAGE, server })
  await signIn(page, PARENT)
  // Only a phone that has registered for pushes hears of the next sign-in.
  await expect.poll(() => phonesWithPushes(server)).toBe(1)
  const data = { countryCode: 'CN', phone: PARENT, password: 'Tarnwell2026', deviceId: 'other', deviceLabel: 'Tablet' }
  const { token } = await (await page.request.post(`${server.url}/auth/password/login`, { data })).json()
  await answer(page, '知道了')
  await composerOf(page).fill('还没发出的话')
  const headers = { authorization: `Bearer ${token}` }
  const { list } = await (await page.request.get(`${server.url}/user/devices`, { headers })).json()
  for (const { deviceId, isCurrent } of list)
    if (!isCurrent) await page.request.delete(`${server.url}/user/devices/${deviceId}`, { headers })

  await answer(page, '重新登录')
  await signIn(page, PARENT)
  await expect.poll(() => composerOf(page).inputValue()).toBe('还没发出的话')
})
