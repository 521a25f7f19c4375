/*
 * Covers what the app tells its user unasked or on request: pushed notices with their count on the
 * messages tab, and the offer of a newer build. The tests trigger these through the server's
 * outbox and admin calls, then watch the page. Each has its own server, since pushes and the
 * minimum build would otherwise reach other tests. Blocked requests stand for silence from the
 * server, so that leftovers and false good news would show.
 */
import type { Page } from 'playwright-core'
import { expect, test } from 'vitest'
import { demoAccounts } from '../../server/demo/accounts'
import { signIn, signOut } from '../support/accounts'
import { apiAs, frontPage, openPhone, startOwnServer } from '../support/harness'

/**
 * Found by its place, because its text changes with the count behind '消息'.
 */
const messagesTab = (page: Page) => frontPage(page).locator('.tabbar > *').nth(1)
/**
 * Searches the whole page, dialogs included. Without `exact`, '删除' would also match '确认删除'.
 */
const button = (page: Page, name: string) => page.getByRole('button', { name, exact: true })

async function openTab(page: Page, path: string): Promise<void> {
  // Changing the hash moves the running app without loading it anew.
  await page.evaluate(to => (location.hash = to), path)
  await frontPage(page).locator('.tabbar').waitFor()
}

test('a push counts on the messages tab, its notice leads there, and none of it is left for the next person', async () => {
  const server = await startOwnServer()
  const page = await openPhone({ server, path: '/#/subPkg/login/login' })
  // The browser's own notices are out of a test's reach; without the permission the app shows them.
  await page.context().clearPermissions()
  await signIn(page, demoAccounts.parent.phone)
  await button(page, '暂不').tap()
  await openTab(page, '/pages/index/index')

  // The server is the test's own and one phone has signed in, so the first entry is this phone.
  const { phones } = await (await page.request.get(`${server.url}/dev/outbox/sent`)).json()
  const push = { clientId: phones[0], type: 'system', title: '审核通过', content: '您的机构已上线', badge: 120 }
  // The waiting begins before the push is sent, or the app's request for the new count could be
  // over already.
  const counted = page.waitForResponse('**/user/notifications/summary')
  await page.request.post(`${server.url}/dev/outbox/push`, { data: push })
  expect(await (await counted).json()).toMatchObject({ systemUnread: 120 })
  // The server's 120 is above what the tab writes out, so it shows '99+'.
  await expect.poll(() => messagesTab(page).innerText()).toContain('99+')
  // What was asked over the page beneath goes with it.
  await page.evaluate(() => (location.hash = '/subPkg/institution-detail/institution-detail?id=101'))
  await frontPage(page).getByRole('button', { name: '立即报名' }).waitFor()
  await frontPage(page).getByRole('button', { name: '分享', exact: true }).tap()
  // Told apart from other dialogs by one of its entries, so that its closing can be checked on its
  // own below.
  const menu = page.getByRole('dialog').filter({ hasText: '朋友圈' })
  await menu.waitFor()
  await page.request.post(`${server.url}/dev/outbox/push`, { data: push })
  await page.getByRole('button', { name: '审核通过' }).tap()
  await expect.poll(() => page.url()).toContain('/pages/customer-service/customer-service')
  await menu.waitFor({ state: 'detached' })

  // The next person's numbers can't be had, so those of the first would be seen if they were still there.
  await page.route('**/user/notifications/summary', route => route.abort())
  await signOut(page)
  // The exact label, so a remaining number of any size would fail.
  expect(await messagesTab(page).innerText()).toBe('消息')
  await frontPage(page).locator('.tabbar').getByText('我的').tap()
  await frontPage(page).getByText('登录后管理订单与资料').waitFor()
  await frontPage(page).getByRole('button', { name: '去登录' }).tap()
  // Signing out leaves the account remembered on the phone; it is removed here before somebody
  // else signs in.
  await button(page, '删除').tap()
  await button(page, '确认删除').tap()
  await signIn(page, demoAccounts.supervisor.phone)
  expect(await messagesTab(page).innerText()).toBe('消息')
})

test('a build below the minimum insists on its update once, and silence is not taken for good news', async () => {
  const server = await startOwnServer()
  const page = await openPhone({ server, path: '/#/subPkgExtra/about-app/about-app' })
  const lookForUpdate = () => frontPage(page).getByText('检查更新', { exact: true }).tap()
  await page.route('**/app/update?*', route => route.abort())
  await lookForUpdate()
  await page.locator('.toast', { hasText: '检查更新失败' }).waitFor()
  // The pattern has to be the same as in the route above, or the block stays.
  await page.unroute('**/app/update?*')

  // Minimum and latest are both 999, so a running build below that is too old to go on and not
  // merely behind.
  const update = { latestVersionCode: 999, minVersionCode: 999, notesZh: '入境卡可以拍照填写了' }
  await apiAs('admin', server).put('/admin/app-update', update)
  await lookForUpdate()
  const dialog = page.getByRole('dialog', { name: '发现新版本' })
  await dialog.getByText('入境卡可以拍照填写了').waitFor()
  // Going back must not get rid of the dialog, which offers no way out but the update.
  await page.goBack()
  expect(await dialog.getByRole('button').allInnerTexts()).toEqual(['立即更新'])
  // Set up before the tap, because the reload may follow it at once.
  const startedAnew = page.waitForEvent('load')
  await button(page, '立即更新').tap()
  await startedAnew
  // The server delivers no newer build, so that everybody goes on with this one.
  await lookForUpdate()
  // '稍后' is offered now: the same minimum no longer insists after one update attempt.
  expect(await dialog.getByRole('button').allInnerTexts()).toEqual(['稍后', '立即更新'])
})
