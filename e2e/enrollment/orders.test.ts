import type { Page } from 'playwright-core'
import { expect, test } from 'vitest'
import { AppConfig } from '../../server/app/records'
import { demoAccounts } from '../../server/demo/accounts'
import { Orders } from '../../server/enrollment/records'
import {
  followLink,
  frontPage,
  openPhone,
  restartPhone,
  setOnline,
  startOwnServer,
  switchAccount,
} from '../support/harness'
import { restartOffline } from '../support/kept-pictures'
import type { AppServer } from '../support/server'

const SCHOOL = '/#/subPkg/institution-detail/institution-detail?id=101'
const WISH_LIST = '/pages/enrollment-cart/enrollment-cart'
const ordersPage = (tab: string) => `/#/subPkg/enrollment-list/enrollment-list?tab=${tab}`
/** A family without demo orders. */
const BUYER = 'promoter'

const button = (page: Page, name: string | RegExp) => frontPage(page).getByRole('button', { name })
const sheet = (page: Page) => frontPage(page).locator('.layer:not(.layer-leave-active) > .sheet').last()
const rows = (page: Page) => frontPage(page).locator('.pager-page[aria-hidden=false] .record')
const confirmDialog = (page: Page) => page.locator('.dialog').getByRole('button', { name: '确定' }).click()
const ordersOn = ({ services }: AppServer, account: keyof typeof demoAccounts = BUYER) =>
  services.db.collection(Orders).find({ uid: demoAccounts[account].id, status: ['pending', 'paid'] })

async function enrollNow(page: Page): Promise<void> {
  await button(page, '立即报名').click()
  await button(page, '立即付款').click()
  await confirmDialog(page)
}

/** The browser follows the app a moment later, and a back key that comes before is lost. */
async function leaveOrders(page: Page): Promise<void> {
  await page.waitForURL(/enrollment-list/)
  await page.goBack()
}

test('a class goes from the wish list to a paid order, which every phone of the family shows', async () => {
  const server = await startOwnServer()
  let page = await openPhone({ as: BUYER, server, path: SCHOOL })
  await frontPage(page).locator('.classes-card').waitFor()
  await button(page, '加入清单').press('Enter')
  await sheet(page).getByRole('radio').first().click()
  // The second press comes before the sheet has gone, and finds the school listed.
  await button(page, /加入清单 RM/).evaluate((add: HTMLElement) => [add.click(), add.click()])
  await page.getByText('已加入清单').waitFor()
  await sheet(page).locator('button.tile:not(.on)').first().click()
  const price = (await button(page, /^保存 RM/).innerText()).replace(/[^\d.,]/g, '')
  await button(page, /^保存 RM/).click()

  await button(page, '已在清单').press('Enter')
  await button(page, '查看完整愿望清单').click()
  await expect.poll(() => rows(page).count()).toBe(1)
  await page.goBack()
  await sheet(page).getByRole('checkbox', { name: '全选' }).click()
  await button(page, `提交付款 RM ${price.replace(',', '')}`).click()
  await confirmDialog(page)
  await sheet(page).getByText('清单还是空的').waitFor()

  page = await restartPhone(page, ordersPage('pending'))
  await rows(page).first().click()
  await button(page, '合并付款(1)').click()
  await page.getByText(`应付：RM ${price}`).waitFor()
  await confirmDialog(page)
  await page.getByText('支付成功').waitFor()
  expect(ordersOn(server)).toMatchObject([
    { status: 'paid', priceText: `RM:${price.replace(',', '')}`, line: { card: { id: 101 } } },
  ])

  const phones = [
    await restartPhone(page, ordersPage('paid')),
    await openPhone({ as: BUYER, server, path: ordersPage('paid') }),
  ]
  for (const phone of phones)
    await expect.poll(() => rows(phone).allInnerTexts()).toEqual([expect.stringContaining('双棕')])
})

test('enrolling twice leaves one order, and none is taken while ordering is off', async () => {
  const server = await startOwnServer()
  const page = await openPhone({ as: BUYER, server, path: SCHOOL })
  await enrollNow(page)
  await expect.poll(() => ordersOn(server).length).toBe(1)
  const [first] = ordersOn(server)
  await rows(page).first().waitFor()
  await leaveOrders(page)
  await enrollNow(page)
  await expect.poll(() => ordersOn(server).map(({ id }) => id > first!.id)).toEqual([true])
  await expect.poll(() => rows(page).count()).toBe(1)

  server.services.db.write(AppConfig, { enrollmentOrderEnabled: false })
  await leaveOrders(page)
  await enrollNow(page)
  await page.getByText('订单功能暂未开放').waitFor()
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
