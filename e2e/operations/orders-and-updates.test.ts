import { expect, test } from 'vitest'
import { demoAgentCode } from '../../server/demo/affiliates'
import { adminPage, answer, button, card, field, placeOrder, shows, tab, told } from '../promotion/steps'
import { apiAs, frontPage, openPhone, reopenApp, startOwnServer, switchAccount } from '../support/harness'

const PAID_ORDERS = '/#/subPkg/enrollment-list/enrollment-list?tab=paid'

test('an administrator marks an order paid, refunds it and clears all orders, and the family follows', async () => {
  const server = await startOwnServer()
  const buyer = apiAs('parent', server)
  await buyer.post('/user/affiliate/bind', { agentCode: demoAgentCode, source: 'scan' })
  await placeOrder(buyer, 102)
  const admin = await openPhone({ as: 'admin', server, path: `/#${adminPage('order-manage')}` })
  const press = (name: string) => card(admin, '启明语言中心').getByRole('button', { name }).click()
  await press('标已支付')
  await told(admin, '已出佣 RM 145.80（9% · silver+1pt）')
  const family = await openPhone({ as: 'parent', server, path: PAID_ORDERS })
  const paidOrders = frontPage(family).locator('.pager-page[aria-hidden=false] .record')
  await paidOrders.filter({ hasText: '启明语言中心' }).waitFor()

  await tab(admin, '已支付').click()
  await card(admin, '糯米团子妈').first().waitFor()
  await frontPage(admin).getByRole('searchbox').fill('晓雯')
  await admin.keyboard.press('Enter')
  await expect.poll(() => card(admin, 'UID').count()).toBe(4)
  await press('补记佣金')
  await told(admin, '已支付，佣金单已存在')
  await press('标退款')
  await admin.getByRole('dialog').getByText('RM 1,620').last().waitFor()
  await answer(admin)
  await told(admin, '已退款并冲销 1 笔佣金')

  await button(admin, '清空所有订单').click()
  await field(admin, '确认文字').fill('quoisjhfn ')
  expect(await button(admin, '确认清空').isDisabled()).toBe(true)
  await field(admin, '确认文字').fill('quoisjhfn')
  await button(admin, '确认清空').click()
  await shows(admin, '未找到匹配订单')
  await Promise.all([family.waitForResponse('**/enrollment-orders/sync'), reopenApp(family, PAID_ORDERS)])
  await expect.poll(() => paidOrders.count()).toBe(0)
})

test('a double click marks one order as paid, and not the next one that has moved up', async () => {
  const server = await startOwnServer()
  const page = await openPhone({ as: 'admin', server, path: `/#${adminPage('order-manage')}`, doubleTaps: true })
  const buttons = button(page, '标已支付')
  await buttons.nth(2).waitFor()
  const click = (timeStamp: number) =>
    buttons.first().evaluate((element, timeStamp) => {
      const press = new PointerEvent('pointerdown', { bubbles: true, pointerType: 'mouse' })
      element.dispatchEvent(Object.defineProperty(press, 'timeStamp', { value: timeStamp }))
      element.dispatchEvent(new MouseEvent('click', { bubbles: true, detail: 1 }))
    }, timeStamp)
  const start = await page.evaluate(() => performance.now())
  await click(start)
  await expect.poll(() => buttons.count()).toBe(2)
  await page.waitForLoadState('networkidle')
  await click(start + 400)
  await page.waitForTimeout(500)
  expect(await buttons.count()).toBe(2)
})

test('a published version is offered at the next start', async () => {
  const server = await startOwnServer()
  const path = `/#${adminPage('app-update')}`
  const page = await openPhone({ as: 'admin', server, path })
  await expect.poll(() => field(page, '最新 versionCode').inputValue()).toBe('0')
  await field(page, '最新 versionCode').fill('999')
  await field(page, '更新说明（中文）').fill('推广中心上线了')
  await reopenApp(page, path)
  await button(page, '恢复修改').click()
  await field(page, '安卓 APK（国内）').fill('http://example.com/app.apk')
  await button(page, '保存生效').click()
  await told(page, '安装包地址须以 https:// 开头')
  await field(page, '安卓 APK（国内）').fill('https://example.com/app.apk')
  await button(page, '保存生效').click()
  await told(page, '已保存生效')

  await switchAccount(page, null)
  await page.getByRole('dialog', { name: '发现新版本' }).getByText('推广中心上线了').waitFor()
})
