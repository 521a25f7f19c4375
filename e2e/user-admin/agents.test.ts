import type { Locator, Page, Route } from 'playwright-core'
import { expect, test } from 'vitest'
import type { AgentQuickRepliesAnswer } from '@/model/chat/chat-answers'
import type {
  CsAgentsAnswer,
  CsScheduleAnswer,
  CsSmartRepliesAnswer,
  PlatformQuickRepliesAnswer,
} from '@/model/chat/settings-answers'
import { demoAccounts } from '../../server/demo/accounts'
import { CHAT_PAGE } from '../chat/chat-steps'
import { middleOf, putFinger } from '../support/finger'
import { apiAs, frontPage, openPhone, reopenApp, startOwnServer } from '../support/harness'

const button = (page: Page, name: string) => page.getByRole('button', { name, exact: true })

const USER_PAGE = '/#/subPkgAdminExtra/user-manage/user-manage'

/** Some servers only say that a change is saved. */
async function answerBarely(route: Route): Promise<void> {
  await route.fetch()
  await route.fulfill({ json: { ok: true } })
}

async function drag(page: Page, item: Locator, by: { x?: number; y?: number }): Promise<void> {
  const start = await middleOf(item)
  const finger = await putFinger(page, start)
  await page.locator('[data-drag-item=lifted]').waitFor()
  await finger.moveTo({ x: start.x + (by.x ?? 0), y: start.y + (by.y ?? 0) })
  await Promise.all([page.waitForResponse(/reorder/), finger.lift()])
}

test('a new agent gets a duty slot and the replies in their new order; a family gets a new smart answer', async () => {
  const server = await startOwnServer()
  const { id: uid } = demoAccounts.parent
  const page = await openPhone({ as: 'admin', server, path: USER_PAGE })
  await page.locator('.user-card', { hasText: '林晓雯' }).getByText('修改权限').tap()
  await button(page, '平台客服').tap()
  await button(page, '确认 · 林晓雯 · 平台客服').tap()
  await page.getByText('已设为平台客服').waitFor()
  await page.getByRole('tab', { name: '客服管理' }).tap()
  await page.getByRole('button', { name: `UID ${uid}` }).tap()
  await button(page, '日').tap()
  await button(page, '保存设置').tap()
  await page.getByText('已保存').waitFor()
  const { slots } = await apiAs('admin', server).get<CsScheduleAnswer>('/admin/cs/schedule')
  expect(slots.at(-1)).toMatchObject({ agentUid: uid, weekdays: [0, 1, 2, 3, 4, 5] })

  await drag(page, page.getByText('不客气，有问题随时找我。'), { y: -140 })
  await drag(page, page.getByRole('tab', { name: '问候' }), { x: 250 })
  const { categories } = await apiAs('parent', server).get<AgentQuickRepliesAnswer>('/cs/agent/quick-replies')
  expect(categories.map(({ title }) => title)).toEqual(['报名', '出行', '问候'])
  expect(categories[2]!.replies[0]!.content).toBe('不客气，有问题随时找我。')

  const questions = page.getByPlaceholder('用户可能问什么')
  await button(page, '+ 添加').tap()
  await questions.last().fill('可以接机吗？')
  await page.getByPlaceholder('点击后自动发送的内容').last().fill('可以，请提前三天告诉我们航班号。')
  const name = page.getByLabel('对外昵称')
  const welcome = page.getByPlaceholder('您好，请问有什么可以帮到您？')
  await name.fill('小雯')
  await welcome.fill('早上好！')
  const saved = { adminCanReply: true, welcomeMessage: '您好，请问有什么可以帮到您？' }
  await page.getByRole('switch', { name: '管理员会话回复' }).tap()
  await expect.poll(() => apiAs('admin', server).get('/admin/cs/defaults')).toMatchObject({ settings: saved })
  await reopenApp(page, USER_PAGE)
  await page.getByRole('tab', { name: '客服管理' }).tap()
  await page.getByRole('button', { name: `UID ${uid}` }).tap()
  for (const left of [2, 1, 0]) {
    await button(page, '恢复修改').first().tap()
    await expect.poll(() => button(page, '恢复修改').count()).toBe(left)
  }
  expect([await name.inputValue(), await welcome.inputValue()]).toEqual(['小雯', '早上好！'])
  await button(page, '+ 添加').tap()
  await questions.last().fill('还没想好')
  await button(page, '保存智能回复').tap()
  await page.getByText('未填完整的智能回复没有保存').waitFor()
  expect(await questions.last().inputValue()).toBe('还没想好')

  const family = await openPhone({ as: 'supervisor', server, path: CHAT_PAGE, locale: 'en-US' })
  await button(family, 'Is there an airport pick-up?').tap()
  await frontPage(family).getByText('Please tell us your flight number').waitFor()
})

test('a category whose title is taken gets its own replies, also when one of them has to be sent again', async () => {
  const server = await startOwnServer()
  const page = await openPhone({ as: 'admin', server, path: USER_PAGE })
  await page.getByRole('tab', { name: '客服管理' }).tap()
  await button(page, '+ 添加分类').tap()
  const sheet = page.getByRole('dialog')
  await sheet.getByLabel('分类名称').fill('问候')
  await sheet.getByPlaceholder('输入常用回复语').fill('早上好')
  await sheet.getByRole('button', { name: '+ 自定义回复' }).tap()
  await sheet.getByPlaceholder('输入常用回复语').last().fill('晚上好')

  await page.route('**/admin/cs/quick-replies', route =>
    route.request().postData()?.includes('晚上好')
      ? route.fulfill({ status: 409, json: { message: '请再试一次' } })
      : route.continue(),
  )
  await button(page, '确认').tap()
  await page.getByText('请再试一次').waitFor()
  await page.unroute('**/admin/cs/quick-replies')
  await page.route('**/admin/cs/quick-replies', answerBarely, { times: 1 })
  await button(page, '确认').tap()
  await page.getByText('已添加分类').waitFor()
  await page.getByText('晚上好').waitFor()

  const { categories } = await apiAs('admin', server).get<PlatformQuickRepliesAnswer>('/admin/cs/quick-replies')
  expect(categories.map(({ replies }) => replies.length)).toEqual([3, 2, 2, 2])

  await sheet.waitFor({ state: 'detached' })
  await button(page, '+ 添加分类').tap()
  expect(await sheet.getByLabel('分类名称').inputValue()).toBe('')
})

test('what a colleague has changed or deleted meanwhile stays so when replies and an agent are saved', async () => {
  const server = await startOwnServer()
  const page = await openPhone({ as: 'admin', server, path: USER_PAGE })
  await page.getByRole('tab', { name: '客服管理' }).tap()
  const questions = page.getByPlaceholder('用户可能问什么')
  await questions.nth(2).fill('要签证吗？')
  await questions.nth(1).fill('能退款吗？')

  const colleague = apiAs('admin', server)
  const read = async () => (await colleague.get<CsSmartRepliesAnswer>('/admin/cs/smart-replies')).list
  const [deleted, changed, ...others] = await read()
  await colleague.delete(`/admin/cs/smart-replies/${deleted!.id}`)
  await colleague.put(`/admin/cs/smart-replies/${changed!.id}`, { ...changed, answer: '可以' })
  await page.route(/cs\/(smart-replies|agents|schedule)\/\d/, answerBarely)
  const typeOn = () => questions.first().fill('能退一半吗？')
  await page.route('**/smart-replies/*', route => typeOn().then(() => route.fallback()), { times: 1 })
  await button(page, '保存智能回复').tap()
  await page.getByText('智能回复已保存').waitFor()
  expect(await questions.first().inputValue()).toBe('能退一半吗？')
  const saved = [
    { ...changed, question: '能退款吗？', answer: '可以' },
    { ...others[0], question: '要签证吗？' },
  ]
  expect(await read()).toEqual([...saved, ...others.slice(1)])

  const uid = demoAccounts.agent.id
  await colleague.patch(`/admin/cs/agents/${uid}/profile`, { displayNickName: '小宁' })
  await button(page, '日').tap()
  await button(page, '保存设置').tap()
  await page.getByText('已保存', { exact: true }).waitFor()
  const { agents } = await colleague.get<CsAgentsAnswer>('/admin/cs/agents')
  expect(agents).toMatchObject([{ uid, displayNickName: '小宁' }])

  // Not every server's rows tell who is an agent.
  await page.route('**/admin/users?*', route => route.fulfill({ json: { users: [{ uid, role: 'user' }], total: 1 } }))
  await page.getByRole('tab', { name: '用户权限' }).tap()
  await page.getByRole('searchbox').fill(`${uid}`)
  await page.getByText('共 1 条匹配').waitFor()
  await button(page, '修改权限').tap()
  await button(page, `确认 · UID ${uid} · 平台客服`).waitFor()
})
