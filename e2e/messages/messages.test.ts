import { letAllFamiliesWrite, tellOften } from '../support/arrange'
import type { Page } from 'playwright-core'
import sharp from 'sharp'
import { expect, test } from 'vitest'
import { demoAccounts } from '../../server/demo/accounts'
import { longChat } from '../../server/demo/conversations'
import { platformChatOf, say } from '../chat/chat-steps'
import { signIn, signOut } from '../support/accounts'
import { anyServer, apiAs, followLink, frontPage, openPhone, startOwnServer } from '../support/harness'

const path = '/#/pages/customer-service/customer-service'
const WAIT = { timeout: 15_000 }

const tab = (page: Page, index: number) => frontPage(page).locator('.tabbar > *').nth(index)
const badgeOf = async (page: Page) => Number((await tab(page, 1).locator('.badge').allTextContents())[0] ?? 0)
const button = (page: Page, name: string) => page.getByRole('button', { name, exact: true })
const rowOf = (page: Page, text: string) => frontPage(page).locator('.lists .conversation', { hasText: text })
const bubble = (page: Page, text: string) => frontPage(page).locator('p.bubble', { hasText: text })
const statusTab = (page: Page, name: string) => page.getByRole('tab', { name })

async function search(page: Page, words: string): Promise<void> {
  await frontPage(page).getByRole('searchbox').fill(words)
  await button(page, '搜索').tap()
}

test('a family writes, the agent answers with a quick reply, and the notice leads the family into that chat', async () => {
  const server = await startOwnServer()
  const agent = await openPhone({ as: 'agent', server, path })
  const family = await openPhone({ as: 'supervisor', server, path })
  await rowOf(agent, 'Emma Zhang').waitFor()
  await expect.poll(() => badgeOf(agent), WAIT).toBe(2)

  await rowOf(family, '平台客服').tap()
  await say(family, '请问暑假还有名额吗？')
  await rowOf(agent, '周敏').locator('.badge').waitFor()
  await expect.poll(() => badgeOf(agent), WAIT).toBe(3)
  await tab(family, 0).tap()
  await expect.poll(() => family.url()).toContain('/pages/index/index')
  // The browser's own notices are out of a test's reach. Where it refuses to show them, the app does.
  await family.evaluate(() => {
    // Nothing can be made of an arrow function by "new".
    const value = Object.assign(() => {}, { permission: 'granted' })
    Object.defineProperty(window, 'Notification', { value })
  })

  await rowOf(agent, '周敏').tap()
  await bubble(agent, '暑假还有名额').waitFor()
  await expect.poll(() => badgeOf(agent), WAIT).toBe(2)
  await agent.getByRole('button', { name: '快捷' }).tap()
  await button(agent, '问候').click()
  await agent.getByRole('button', { name: '请稍等' }).click()
  await bubble(agent, '请稍等').waitFor()
  await expect.poll(() => badgeOf(family), WAIT).toBeGreaterThan(0)
  await family.locator('.phone-notice', { hasText: '请稍等' }).tap()
  await bubble(family, '请稍等').waitFor()
  await expect.poll(() => badgeOf(family), WAIT).toBe(0)
  await family.goBack()
  await rowOf(family, '请稍等').waitFor()
  await expect.poll(() => rowOf(family, '请稍等').locator('.badge').count()).toBe(0)
})

test('an agent blocks a family for 15 minutes and unblocks them, suspends, resumes and ends', async () => {
  const server = await startOwnServer()
  const id = await platformChatOf('parent', server)
  const write = (content: string) => apiAs('parent', server).post(`/cs/conversations/${id}/messages`, { content })
  const page = await openPhone({ as: 'agent', server, path })
  async function choose(action: string): Promise<void> {
    await rowOf(page, '林晓雯').tap()
    await page.getByLabel('会话操作').tap()
    await button(page, action).tap()
  }

  await choose('拉黑会话')
  await button(page, '确认拉黑').tap()
  await page.getByText('已拉黑 15 分钟').waitFor()
  expect(await write('在吗')).toMatchObject({ busy: true })
  await statusTab(page, '已拉黑').tap()
  await rowOf(page, '林晓雯').getByText('0时15分 将自动解除屏蔽').waitFor()
  await rowOf(page, '林晓雯').getByText('解除屏蔽', { exact: true }).tap()
  await rowOf(page, '林晓雯').waitFor({ state: 'detached' })

  // Back within the time in which nothing is loaded anew, the inbox is live again.
  await statusTab(page, '全部').tap()
  await tab(page, 0).tap()
  await expect.poll(() => page.url()).toContain('/pages/index/index')
  const listening = page.waitForEvent('websocket', socket => socket.url().includes('/cs/ws'))
  await tab(page, 1).tap()
  await listening
  expect(await write('在吗')).toMatchObject({ busy: false })
  await rowOf(page, '在吗').waitFor()

  await choose('挂起会话')
  await rowOf(page, '林晓雯').getByText('已挂起').waitFor()
  await choose('恢复会话')
  await button(page, '挂起会话').waitFor()
  await button(page, '结束会话').tap()
  await button(page, '确认结束').tap()
  await rowOf(page, '林晓雯').getByText('已办结').waitFor()
})

test("a slow answer for a tab that was left doesn't fill the one that is shown", async () => {
  const page = await openPhone({ as: 'agent', server: await startOwnServer(), path })
  await rowOf(page, 'Emma Zhang').waitFor()
  const held = page.waitForRequest('**/inbox?status=closed*')
  let release = () => {}
  await page.route('**/inbox?status=closed*', route => void (release = () => route.continue()))
  await statusTab(page, '已办结').tap()
  const request = await held
  await statusTab(page, '已挂起').tap()
  await rowOf(page, '豆豆爸').waitFor()
  release()
  await (await request.response())!.finished()
  expect(await frontPage(page).locator('.conversation b.one-line').allTextContents()).toEqual(['豆豆爸'])
})

test('a long inbox grows to its last row as it is scrolled', async () => {
  const server = await startOwnServer()
  const families = letAllFamiliesWrite(server)
  const page = await openPhone({ as: 'agent', server, path })
  const rows = frontPage(page).locator('.conversation')
  await rows.first().waitFor()
  expect(await rows.count()).toBeLessThan(families)
  async function scrollOn(): Promise<number> {
    await frontPage(page)
      .locator('.lists')
      .evaluate(list => list.scrollBy(0, 600))
    return rows.count()
  }
  await expect.poll(scrollOn, { ...WAIT, interval: 200 }).toBe(families)
})

test('an old message is found and landed on, by its family and by an agent', async () => {
  const server = await startOwnServer()
  for (const as of [longChat, 'agent'] as const) {
    const page = await openPhone({ as, server, path })
    await search(page, '第 7 天')
    await page.locator('.search-results .conversation').tap()
    await frontPage(page).locator('.highlighted', { hasText: '第 7 天' }).waitFor()
    await expect.poll(async () => (await bubble(page, '第 7 天').boundingBox())?.y).toSatisfy(y => y > 100 && y < 700)
  }
})

test('system notices are paged, read and cleared, and the bell and the tab follow', async () => {
  const server = await startOwnServer()
  tellOften(server, 'supervisor', 33)
  const page = await openPhone({ as: 'supervisor', server, path })
  const bell = page.getByRole('button', { name: '系统通知' })
  await expect.poll(() => bell.innerText(), WAIT).toBe('33')
  await bell.tap()
  await page.getByText('第 33 条').click({ delay: 400 })
  await page.getByText('32 条未读').waitFor()
  await expect.poll(() => badgeOf(page), WAIT).toBe(32)
  await page.getByText('第 4 条').scrollIntoViewIfNeeded()
  await page.getByText('第 1 条').waitFor()
  await button(page, '全部已读').tap()
  await expect.poll(() => badgeOf(page), WAIT).toBe(0)
  await page.getByText('已全部标为已读').waitFor()
  await button(page, '清空全部').tap()
  await button(page, '清空').tap()
  await page.getByText('暂无系统通知').waitFor()
  expect(await bell.innerText()).toBe('')
})

test('a merchant and a promoter answer below their own threads', async () => {
  const server = await startOwnServer()
  const merchant = await openPhone({ as: 'merchant', server, path })
  await rowOf(merchant, 'Mia妈').tap()
  await say(merchant, '还有三个名额')
  await bubble(merchant, '还有三个名额').waitFor()
  await button(merchant, '返回').tap()
  await rowOf(merchant, '还有三个名额').waitFor()
  await frontPage(merchant).getByRole('tab').last().tap()
  await merchant.getByText('暂无咨询记录').waitFor()

  const promoter = await openPhone({ as: 'promoter', server, path })
  await button(promoter, '联系客户').tap()
  await button(promoter, 'Ananya').click({ delay: 400 })
  await say(promoter, 'Hello Ananya')
  await bubble(promoter, 'Hello Ananya').waitFor()
  await promoter.goBack()
  await rowOf(promoter, 'Hello Ananya').waitFor()
})

test.each(anyServer)(
  'with %s, a chat begun on another page is listed, and a school answers in its own name from its first day to its last',
  async (_, options) => {
    const server = await startOwnServer(options)
    const merchant = await openPhone({ as: 'merchant', server, path })
    await rowOf(merchant, 'Mia妈').waitFor()
    const family = await openPhone({ as: 'supervisor', server, path })
    await rowOf(family, '平台客服').waitFor()

    await apiAs('admin', server).patch('/admin/institutions/113/merchant', { merchantUid: demoAccounts.merchant.id })
    await followLink(family, '/subPkgExtra/institution-cs-chat/institution-cs-chat?id=113')
    await say(family, '可以试听吗？')
    await bubble(family, '可以试听吗？').first().waitFor()
    await family.goBack()
    await rowOf(family, '豆蔻巷英语').waitFor()

    await frontPage(merchant).getByRole('tab', { name: '豆蔻巷英语' }).waitFor()
    await search(merchant, '试听')
    const replies = merchant.waitForRequest('**/cs/institution/113/agent/quick-replies*')
    await merchant.locator('.search-results .conversation').tap()
    await replies

    await apiAs('admin', server).patch('/admin/institutions/113/merchant', { merchantUid: null })
    await rowOf(family, '豆蔻巷英语').tap()
    await frontPage(family).getByText('该机构暂未开通客服').waitFor()
    expect(await frontPage(family).locator('.user-chat .composer').count()).toBe(0)
  },
)

test('a passport is read from a picture of the chat', async () => {
  const page = await openPhone({ as: 'supervisor', server: await startOwnServer(), path })
  await rowOf(page, '平台客服').tap()
  await frontPage(page).getByLabel('照片和视频').tap()
  const chooser = page.waitForEvent('filechooser')
  await button(page, '从相册选择').click({ delay: 400 })
  const buffer = await sharp('server/demo/media/papers/passport-01.svg').jpeg().toBuffer()
  await (await chooser).setFiles({ name: 'passport.jpg', mimeType: 'image/jpeg', buffer })
  await frontPage(page).getByRole('button', { name: '图片' }).waitFor()

  await frontPage(page).getByLabel('扫一扫识别').tap()
  await button(page, '从聊天记录识别').click({ delay: 400 })
  await page.locator('.shot').click({ delay: 400 })
  await page.getByRole('dialog', { name: '识别结果' }).getByText('护照号：').waitFor()
})

test("the next merchant on the phone finds their own school's inbox and no open chat", async () => {
  const page = await openPhone({ as: 'merchant', server: await startOwnServer(), path })
  await rowOf(page, 'Mia妈').tap()
  await bubble(page, '七月第二周').waitFor()
  await signOut(page)
  await tab(page, 1).tap()
  await button(page, '去登录').tap()
  await button(page, '删除').tap()
  await button(page, '确认删除').tap()
  await signIn(page, '13800022101')
  await page.getByText('暂无咨询记录').waitFor()
  expect(await page.getByText('七月第二周').count()).toBe(0)
})
