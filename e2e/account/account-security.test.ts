import { changeAccount } from '../support/arrange'
import type { Page } from 'playwright-core'
import { expect, test } from 'vitest'
import { demoAccounts, demoPassword, unsettledAccounts } from '../../server/demo/accounts'
import { receiveCode, signIn, signOut } from '../support/accounts'
import { apiAs, followLink, frontPage, openPhone, startOwnServer, switchAccount } from '../support/harness'

const SECURITY = '/subPkg/account-security/account-security'
const LOGIN = '/subPkg/login/login'
const PATTERN = [0, 1, 4, 7]

const button = (page: Page, name: string) => frontPage(page).getByRole('button', { name, exact: true })
const field = (page: Page, name: string) => page.getByRole('textbox', { name: new RegExp(`^${name}`) })
const answer = (page: Page, name: string) => page.getByRole('dialog').getByRole('button', { name, exact: true }).click()
const told = (page: Page, text: string) => page.locator('.toast', { hasText: text }).waitFor()
const openAt = (page: Page, path: string) => expect.poll(() => page.url()).toContain(`#${path}`)
const toggle = (page: Page, name: string) => frontPage(page).getByRole('switch', { name })

async function draw(page: Page, title: string, dots: number[]): Promise<void> {
  const pad = page.getByRole('dialog', { name: title }).locator('.pad')
  // Waits until the sheet stands still.
  await pad.hover()
  const rings = pad.locator('.ring')
  for (const [step, dot] of dots.entries()) {
    const { x, y, width, height } = (await rings.nth(dot).boundingBox())!
    await page.mouse.move(x + width / 2, y + height / 2)
    if (step === 0) await page.mouse.down()
  }
  await page.mouse.up()
}

async function setPattern(page: Page): Promise<void> {
  await toggle(page, '图案登录').click()
  await draw(page, '请绘制解锁图案', PATTERN)
  await draw(page, '请再画一次确认', PATTERN)
  await told(page, '图案登录已开启')
}

test('a person signs another phone out, changes the password, and comes back by a pattern', async () => {
  const server = await startOwnServer()
  const other = apiAs('parent', server)
  await other.get('/user/me')
  const page = await openPhone({ as: 'parent', server, path: `/#${SECURITY}` })
  await button(page, '退出登录').click()
  await answer(page, '退出登录')
  await button(page, '退出登录').waitFor({ state: 'detached' })
  await expect(other.get('/user/me')).rejects.toThrow('401')

  await button(page, '修改密码').click()
  const current = page.getByPlaceholder('请输入当前密码')
  await current.fill('Wrong2026')
  await field(page, '新密码').fill('Changed2026')
  await field(page, '确认新密码').fill('Changed2026')
  await answer(page, '确认修改')
  await told(page, '原密码不正确')
  expect(await current.getAttribute('aria-invalid')).toBe('true')
  await current.fill(demoPassword)
  await answer(page, '确认修改')
  await told(page, '密码已修改')

  await setPattern(page)
  await signOut(page)
  await followLink(page, LOGIN)
  await button(page, '图案登录').click()
  await draw(page, '绘制解锁图案', PATTERN)
  await frontPage(page).getByRole('heading', { name: demoAccounts.parent.nickName }).waitFor()
})

test('a fingerprint takes the place of the pattern only when both were given', async () => {
  const page = await openPhone({ as: 'parent', path: `/#${SECURITY}` })
  const locks = () => Promise.all(['指纹登录', '图案登录'].map(name => toggle(page, name).isChecked()))
  await setPattern(page)
  await toggle(page, '指纹登录').click()
  await draw(page, '验证图案后切换', [2, 5, 8, 7])
  await told(page, '图案错误')
  await draw(page, '验证图案后切换', PATTERN)
  await page.getByText('用我的手指').waitFor()
  expect(await locks()).toEqual([false, true])
  await page.getByText('用我的手指').click()
  await expect.poll(locks).toEqual([true, false])

  // Fingerprints that the phone has forgotten stand in nobody's way.
  await followLink(page, '/dev/stand-ins')
  await frontPage(page).getByText('未录入').click()
  await page.goBack()
  await setPattern(page)
  await toggle(page, '指纹登录').waitFor({ state: 'detached' })
})

test('an initial password holds a person on its page, and a wrong number can be corrected', async () => {
  const server = await startOwnServer()
  const page = await openPhone({ as: 'initialPassword', server, path: '/#/pages/mine/mine' })
  await field(page, '原密码').fill(demoPassword)
  await button(page, '返回').click()
  await told(page, '请先修改初始登录密码')
  await field(page, '新密码').fill('Changed2026')
  await field(page, '确认新密码').fill('Changed2026')
  await button(page, '确认修改').click()
  await openAt(page, '/pages/mine/mine')
  expect(await frontPage(page).getByText('去修改').count()).toBe(0)

  // Whoever came in by a code may not know it.
  const { id, phone } = unsettledAccounts.initialPassword
  changeAccount(server, id, { mustChangePassword: true })
  await switchAccount(page, 'initialPassword', '/#/pages/mine/mine')
  await button(page, '找回密码').click()
  await button(page, '获取验证码').click()
  await field(page, '验证码').fill(await receiveCode(page, phone))
  await button(page, '验证短信码').click()
  await field(page, '请设置新密码').fill('Recovered2026')
  await field(page, '确认密码').fill('Recovered2026')
  await button(page, '完成重置').click()
  await openAt(page, '/pages/mine/mine')
  await button(page, '设置').waitFor()

  const second = await openPhone({ as: 'unprovenPhone', server, path: '/#/pages/mine/mine' })
  await button(second, '验证手机号 ›').click()
  await frontPage(second).getByText('更改手机号').click()
  await button(second, '🇨🇳 +86').click()
  await second.getByText('🇲🇾 +60 马来西亚').click()
  await answer(second, '完成')
  await field(second, '新手机号').fill('011-2223 3445')
  await button(second, '获取验证码').click()
  await field(second, '验证码').fill(await receiveCode(second, '+601122233445'))
  await button(second, '完成验证').click()
  await openAt(second, '/pages/mine/mine')
  await followLink(second, SECURITY)
  await button(second, '手机号 已验证 +60 11****3445').waitFor()
})

test('a first password is set by a code', async () => {
  const { phone } = unsettledAccounts.withoutPassword
  const page = await openPhone({ as: 'withoutPassword', server: await startOwnServer(), path: `/#${SECURITY}` })
  await button(page, '设置登录密码').click()
  await field(page, '密码').fill(demoPassword)
  await field(page, '确认新密码').fill(demoPassword)
  await answer(page, '获取验证码')
  await field(page, '验证码').fill(await receiveCode(page, phone))
  await answer(page, '确认设置')
  await button(page, '修改密码').waitFor()
})

test('a deletion waits, and is called off after the next sign-in', async () => {
  const { phone, nickName } = demoAccounts.parent
  const page = await openPhone({ as: 'parent', server: await startOwnServer(), path: `/#${SECURITY}` })
  await page.route('**/user/account/deletion', route => route.abort(), { times: 1 })
  await button(page, '注销账号').click()
  await button(page, '再试一次').click()
  await button(page, '获取验证码').click()
  await field(page, '验证码').fill(await receiveCode(page, phone))
  expect(await button(page, '申请注销').isDisabled()).toBe(true)
  await frontPage(page).getByRole('checkbox').click()
  await button(page, '申请注销').click()
  await answer(page, '申请注销')
  await answer(page, '确定')
  await openAt(page, LOGIN)

  await signIn(page, phone)
  await frontPage(page)
    .getByText(/账号将于 \d{4}-\d\d-\d\d 完成注销/)
    .waitFor()
  await button(page, '撤销注销').click()
  await answer(page, '撤销注销')
  await frontPage(page).getByRole('heading', { name: nickName }).waitFor()
})

test('an account of today is gone at once, and so are its traces on the phone', async () => {
  const { phone } = unsettledAccounts.newcomer
  const server = await startOwnServer()
  const page = await openPhone({ server, path: `/#${SECURITY}` })
  await signIn(page, phone)
  await setPattern(page)
  await button(page, '注销账号').click()
  await button(page, '立即注销').click()
  await answer(page, '立即注销')
  await answer(page, '确定')
  await button(page, '注册账号密码登录').waitFor()
  const lookup = await apiAs(null, server).post('/auth/account-lookup', { countryCode: 'CN', phone })
  expect(lookup).toMatchObject({ exists: false })
  await expect.poll(() => page.evaluate(readAllStored)).not.toContain(phone)
})

/** Runs in the browser. */
async function readAllStored(): Promise<string> {
  const opening = indexedDB.open('tarnwell-storage')
  await new Promise(resolve => (opening.onsuccess = resolve))
  const rows = opening.result.transaction('rows').objectStore('rows').getAll()
  await new Promise(resolve => (rows.onsuccess = resolve))
  return JSON.stringify(rows.result)
}
