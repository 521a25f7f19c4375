import { forgetCommissions } from '../support/arrange'
import type { Locator, Page } from 'playwright-core'
import { expect, test } from 'vitest'
import { demoAccounts } from '../../server/demo/accounts'
import { middleOf, swipe } from '../support/finger'
import { apiAs, frontPage, openPhone, startOwnServer } from '../support/harness'

const button = (within: Page | Locator, name: string | RegExp) => within.getByRole('button', { name, exact: true })
const toast = (page: Page, text: string) => page.locator('.toast', { hasText: text }).waitFor()

test('a user manages two schools and then none, gets another name, and is deleted', async () => {
  const server = await startOwnServer()
  const page = await openPhone({ as: 'admin', server, path: '/#/subPkgAdminExtra/user-manage/user-manage' })
  const front = frontPage(page)
  const card = front.locator('.user-card')
  const sheet = front.locator('.layer:not(.layer-leave-active) > .sheet')
  const user = apiAs('promoter', server)
  await front.getByRole('searchbox').fill(demoAccounts.promoter.phone)
  await front.getByText('共 1 条匹配').waitFor()

  await button(card, '修改权限').tap()
  await button(sheet, '语言机构').tap()
  await button(sheet, '确认 · 吴悠 · 语言机构').tap()
  await sheet.getByRole('radio', { name: /ID 101/ }).tap()
  await button(sheet, '确认绑定').tap()
  await button(page.locator('.dialog'), '确定').tap()
  await toast(page, '已设为语言机构并绑定机构')
  await button(card, '修改权限').tap()
  await button(sheet, '添加机构').tap()
  await sheet.getByRole('radio', { name: /未绑定 ID 126/ }).tap()
  // A colleague is faster, and nobody loses a school unasked.
  await apiAs('admin', server).patch('/admin/institutions/126/merchant', { merchantUid: demoAccounts.merchant.id })
  await button(sheet, '确认添加').tap()
  await button(page.locator('.dialog', { hasText: `UID ${demoAccounts.merchant.id}` }), '确定').tap()
  await toast(page, '已添加机构')
  expect(await user.get('/merchant/institutions')).toMatchObject({ list: [{ id: 101 }, { id: 126 }] })

  await button(sheet, '返回').tap()
  await sheet.getByText('已绑定 2/10').waitFor()
  await button(sheet, '普通用户').tap()
  await button(sheet, '确认 · 吴悠 · 普通用户').tap()
  await toast(page, '已设为普通用户')
  await expect(user.get('/merchant/institutions/101')).rejects.toThrow()

  await sheet.waitFor({ state: 'detached' })
  // At a desk, with a mouse
  const { x, y } = await middleOf(card.locator('h3'))
  await page.mouse.move(x, y)
  await page.mouse.down()
  await page.mouse.move(x - 130, y, { steps: 5 })
  await page.mouse.up()
  await button(card, '编辑账号').click()
  await sheet.getByPlaceholder('昵称').fill('悠悠')
  await button(sheet, '保存').tap()
  await card.getByText('悠悠').waitFor()

  async function remove(): Promise<void> {
    await swipe(page, await middleOf(card.locator('h3')), -130)
    await button(card, '删除').click()
    await button(page.locator('.dialog'), '确定').tap()
  }
  await remove()
  await toast(page, '还有佣金未提现或未打款，请先结清')
  forgetCommissions(server)
  await remove()
  await toast(page, '账号已删除')
  await front.getByText('全部用户中未找到匹配结果').waitFor()
  expect(await apiAs('admin', server).get(`/admin/users?q=${demoAccounts.promoter.phone}`)).toMatchObject({ total: 0 })
})
