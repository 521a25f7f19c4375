import { openOrdersOf, stopOrders } from '../support/arrange'
import type { Page } from 'playwright-core'
import { expect, test } from 'vitest'
import { normalizeTuitionDiscount } from '@/model/tuition/discounts'
import { groupThousands } from '@/model/tuition/price'
import { demoAccounts } from '../../server/demo/accounts'
import {
  apiAs,
  followLink,
  frontPage,
  leaveFor,
  openPhone,
  reopenApp,
  restartPhone,
  setOnline,
  startOwnServer,
  switchAccount,
} from '../support/harness'
import { restartOffline } from '../support/kept-pictures'
import { approveChanges, OWN_SCHOOL, submitChanges } from '../support/school-changes'
import type { AppServer } from '../support/server'
import { storeWishList } from '../support/wish-list'

const schoolPage = (id: number) => `/#/subPkg/institution-detail/institution-detail?id=${id}`
const SCHOOL = schoolPage(101)
const WISH_LIST = '/pages/enrollment-cart/enrollment-cart'
const ordersPage = (tab: string) => `/#/subPkg/enrollment-list/enrollment-list?tab=${tab}`
/** A family without demo orders. */
const BUYER = 'promoter'

const button = (page: Page, name: string | RegExp) => frontPage(page).getByRole('button', { name })
const sheet = (page: Page) => frontPage(page).locator('.layer:not(.layer-leave-active) > .sheet').last()
const rows = (page: Page) => frontPage(page).locator('.pager-page[aria-hidden=false] .record')
const confirmDialog = (page: Page) => page.locator('.layer:not(.layer-leave-active) > .dialog .btn').last().click()
const ordersOn = (server: AppServer, account: Parameters<typeof openOrdersOf>[1] = BUYER) =>
  openOrdersOf(server, account)

/** `again`: the answer about the unpaid order for the same class. */
async function enrollNow(page: Page, again?: '另一个孩子' | '替换原订单'): Promise<void> {
  await button(page, '立即报名').click()
  await button(page, '立即付款').click()
  if (again) await page.getByRole('button', { name: again }).click()
  await confirmDialog(page)
}

/** Orders, and looks at another app until that is done. */
async function confirmAndLookAway(page: Page, server: AppServer): Promise<void> {
  let answer = () => {}
  const held = new Promise<void>(resolve => (answer = resolve))
  await page.context().route('**/app/config', route => held.then(() => route.continue()))
  const orders = ordersOn(server).length
  await confirmDialog(page)
  await leaveFor(page, () => {
    answer()
    return expect.poll(() => ordersOn(server).length).toBe(orders + 1)
  })
}

/** The school of the demo merchant publishes a discount in place of the one before. */
async function publishDiscount(server: AppServer, zhe: number): Promise<void> {
  await submitChanges(server, { tuitionDiscountGlobal: normalizeTuitionDiscount({ enabled: true, mode: 'zhe', zhe }) })
  await approveChanges(server)
}

/** The browser follows the app a moment later, and a back key that comes before is lost. */
async function leaveOrders(page: Page): Promise<void> {
  await page.waitForURL(/enrollment-list/)
  await page.goBack()
}

test('a family orders at the price of that moment, is told when it has changed, and pays what it has ordered at', async () => {
  const server = await startOwnServer()
  await publishDiscount(server, 5)
  const page = await openPhone({ as: BUYER, server, path: schoolPage(OWN_SCHOOL) })
  await frontPage(page).locator('.classes-card').waitFor()
  await button(page, '加入清单').press('Enter')
  await sheet(page).getByRole('radiogroup', { name: '开课时间' }).getByRole('radio').nth(1).click()
  // The second press comes before the sheet has gone, and finds the school listed.
  await button(page, /加入清单 RM/).evaluate((add: HTMLElement) => [add.click(), add.click()])
  await page.getByText('已加入清单').waitFor()
  await sheet(page).locator('button.tile:not(.on)').first().click()
  const [price = ''] = /[\d,]+/.exec(await button(page, /^保存 RM/).innerText()) ?? []
  await button(page, /^保存 RM/).click()

  await button(page, '已在清单').press('Enter')
  await button(page, '查看完整愿望清单').click()
  await expect.poll(() => rows(page).count()).toBe(1)
  await page.goBack()
  await sheet(page).getByRole('checkbox', { name: '全选' }).click()

  await publishDiscount(server, 8)
  await button(page, `提交付款 RM ${price.replace(',', '')}`).click()
  await page.getByText(`之前是 RM ${price}`).waitFor()
  await confirmDialog(page)

  await button(page, '合并付款(1)').waitFor()
  await expect.poll(() => ordersOn(server).length).toBe(1)
  const [{ priceText } = {}] = ordersOn(server)
  const sum = groupThousands(priceText!.slice(3))
  await publishDiscount(server, 9)
  await button(page, '合并付款(1)').click()
  await page
    .getByRole('dialog')
    .getByRole('button', { name: `支付 RM ${sum}` })
    .click()
  await page.getByText('支付成功').waitFor()
  expect(ordersOn(server)).toMatchObject([{ status: 'paid', priceText, line: { card: { id: OWN_SCHOOL } } }])

  const phones = [
    await restartPhone(page, ordersPage('paid')),
    await openPhone({ as: BUYER, server, path: ordersPage('paid') }),
  ]
  for (const phone of phones) {
    await rows(phone).getByText('启明').waitFor()
    await rows(phone).getByText(sum).waitFor()
  }
})

test('a page that the browser has translated shows the price of the chosen period', async () => {
  const page = await openPhone({ path: schoolPage(104) })
  await button(page, '立即报名').click()
  const pay = sheet(page).getByRole('button', { name: '立即付款' })
  // As translators do: each text gives way to one of theirs, in an element of its own.
  await pay.evaluate(element => {
    const texts = document.createTreeWalker(element, NodeFilter.SHOW_TEXT)
    const found: Text[] = []
    while (texts.nextNode()) found.push(texts.currentNode as Text)
    for (const text of found.filter(({ data }) => data.trim())) {
      const font = document.createElement('font')
      font.textContent = text.data
      text.replaceWith(font)
    }
  })
  await sheet(page).getByRole('radio', { name: '1周' }).tap()
  await pay.getByText('820').waitFor()
})

test('what can’t be had any more is neither ordered nor paid, and stays on the wish list', async () => {
  const server = await startOwnServer()
  const admin = apiAs('admin', server)
  const page = await openPhone({ as: BUYER, server, path: SCHOOL, expectErrors: [/loadInstitution failed/] })
  await enrollNow(page)
  await button(page, '合并付款(1)').waitFor()
  await leaveOrders(page)
  await button(page, '立即报名').click()
  await admin.patch('/admin/institutions/101/offline')
  await button(page, '立即付款').click()
  await page.getByText('该项目已下线').waitFor()
  await followLink(page, ordersPage('pending').slice(2))
  await rows(page).first().click()
  await leaveFor(page)
  await button(page, '合并付款(1)').click()
  await confirmDialog(page)
  await page.getByText('「双棕语言中心」该项目已下线').waitFor()
  expect(ordersOn(server)).toMatchObject([{ status: 'pending' }])

  const line = (productId: number, title: string, classKey: string) => {
    const choice = { classKey, classLabel: '青少年班', tuitionPeriod: '4周', priceText: 'RM:1' }
    return { type: 'institution', productId, title, ...choice }
  }
  await storeWishList(page, demoAccounts[BUYER].id, [
    line(101, '双棕', 'young'),
    line(109, '稻香', 'teens'),
    line(102, '启明', 'gone'),
  ])
  await reopenApp(page, `/#${WISH_LIST}`)
  await frontPage(page).getByRole('checkbox', { name: '全选' }).click()
  await button(page, /^提交付款/).click()
  const reasons = page.getByRole('dialog', { name: '有项目需要重新选择' })
  for (const reason of [/双棕.+已下线/, /稻香.+仅为示例/, /启明.+不再开设/]) await reasons.getByText(reason).waitFor()
  await confirmDialog(page)
  await button(page, /^保存 RM/).click()
  await frontPage(page).getByText('青少年班（示例）').last().waitFor()
  await expect.poll(() => rows(page).count()).toBe(3)
  await button(page, /^提交付款/).click()
  await confirmAndLookAway(page, server)
  await button(page, '合并付款(1)').waitFor()
})

test('a second order for a class replaces the first or is for another child, and none is taken while ordering is off', async () => {
  const server = await startOwnServer()
  const page = await openPhone({ as: BUYER, server, path: SCHOOL })
  await button(page, '立即报名').click()
  await button(page, '立即付款').click()
  await confirmAndLookAway(page, server)
  const [first] = ordersOn(server)
  await rows(page).first().waitFor()
  await leaveOrders(page)
  await enrollNow(page, '替换原订单')
  await expect.poll(() => ordersOn(server).map(({ id }) => id > first!.id)).toEqual([true])
  await expect.poll(() => rows(page).count()).toBe(1)
  await leaveOrders(page)
  await enrollNow(page, '另一个孩子')
  await expect.poll(() => ordersOn(server).length).toBe(2)
  await button(page, '合并付款(1)').waitFor()

  stopOrders(server)
  await leaveOrders(page)
  await enrollNow(page, '另一个孩子')
  await page.getByText('订单功能暂未开放').waitFor()
})

test('what the other phone has paid after its time was over leaves the wish list', async () => {
  const server = await startOwnServer()
  const page = await openPhone({ as: 'parent', server })
  const lines = ordersOn(server, 'parent').map(({ clientId, line, type, productId, status }) => {
    return { ...line, type, productId, ...(status === 'paid' && { formerOrderId: clientId }) }
  })
  await storeWishList(page, demoAccounts.parent.id, lines)
  await reopenApp(page, `/#${WISH_LIST}`)
  await frontPage(page).getByText('共 2 条').waitFor()
  expect(lines).toHaveLength(5)
})

test('with another server, too, a replaced order is gone and the new one is paid as it was made', async () => {
  const server = await startOwnServer({ plain: true })
  const page = await openPhone({ as: BUYER, server, path: SCHOOL })
  await enrollNow(page)
  await rows(page).first().waitFor()
  await leaveOrders(page)
  await enrollNow(page, '替换原订单')
  await expect.poll(() => ordersOn(server).length).toBe(2)
  const shown = await rows(page).first().innerText()
  const again = await restartPhone(page, ordersPage('pending'))
  await expect.poll(() => rows(again).allInnerTexts()).toEqual([shown])
  await rows(again).first().click()
  await button(again, '合并付款(1)').click()
  await confirmDialog(again)
  await again.getByText('支付成功').waitFor()
  expect(ordersOn(server)).toMatchObject([{ status: 'pending' }, { status: 'paid' }])
})

test('an order made without network reaches the server once, after a restart', async () => {
  const server = await startOwnServer()
  let page = await openPhone({
    as: BUYER,
    server,
    keepsApp: true,
    expectErrors: [/load(Institution|InstitutionFaculty|Reviews) failed/],
  })
  await followLink(page, SCHOOL.slice(2))
  await frontPage(page).locator('.classes-card').waitFor()
  page = await restartOffline(page, SCHOOL, 1)
  await enrollNow(page)
  await rows(page).first().waitFor()
  page = await restartPhone(page)
  expect(ordersOn(server)).toEqual([])

  await setOnline(page, true)
  await expect.poll(() => ordersOn(server).length).toBe(1)
  const synced = page.context().waitForEvent('response', answer => answer.url().endsWith('/enrollment-orders/sync'))
  await restartPhone(page)
  await synced
  expect(ordersOn(server)).toHaveLength(1)
})

test('an order that was not sent yet stays with its account', async () => {
  const server = await startOwnServer()
  const page = await openPhone({ as: BUYER, server, path: SCHOOL })
  await page.context().route('**/enrollment-orders/sync', route => route.abort())
  await enrollNow(page)
  await page.getByText('已提交').waitFor()
  await switchAccount(page, null)
  await page.context().unrouteAll()

  const synced = page.waitForResponse('**/enrollment-orders/sync')
  await switchAccount(page, 'agent', ordersPage('all'))
  expect((await synced).request().postDataJSON().items).toEqual([])
  await frontPage(page).getByText('暂无报名项目').waitFor()
  await switchAccount(page, BUYER)
  await expect.poll(() => [ordersOn(server).length, ordersOn(server, 'agent').length]).toEqual([1, 0])
})

test('a guest who adds or pays is led to sign in, and nothing is written', async () => {
  const page = await openPhone({ path: '/app/inst/101' })
  await button(page, '加入清单').press('Enter')
  await expect.poll(() => page.url()).toContain('login')
  await page.goBack()
  await button(page, '立即报名').click()
  await button(page, '立即付款').click()
  await expect.poll(() => page.url()).toContain('login')
  await followLink(page, WISH_LIST)
  await frontPage(page).getByText('登录后管理你的清单').waitFor()

  const storedKeys = await page.evaluate(async () => {
    const opening = indexedDB.open('tarnwell-storage')
    await new Promise(resolve => (opening.onsuccess = resolve))
    const reading = opening.result.transaction('rows').objectStore('rows').getAllKeys()
    await new Promise(resolve => (reading.onsuccess = resolve))
    return reading.result.join()
  })
  expect(storedKeys).not.toContain('enrollment_list')
})
