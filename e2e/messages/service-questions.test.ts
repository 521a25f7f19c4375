import { expect, test } from 'vitest'
import type { CsConversationAnswer } from '@/model/chat/chat-answers'
import { apiAs, frontPage, openPhone, startOwnServer } from '../support/harness'

const MESSAGES = '/#/pages/customer-service/customer-service'
const FLAT = 523
const SWIMMING = 541

test('an agent knows which service is asked about, and finds each question again', async () => {
  const server = await startOwnServer()
  const family = apiAs('parent', server)
  async function ask(hubItem: number, content: string) {
    const { conversation } = await family.get<CsConversationAnswer>(`/cs/hub/${hubItem}/conversation`)
    await family.post(`/cs/conversations/${conversation.id}/messages`, { content })
  }
  await ask(FLAT, '可以养猫吗？')
  await ask(SWIMMING, '周六有课吗？')

  const agent = await openPhone({ as: 'agent', server, path: MESSAGES })
  const hub = frontPage(agent)
  const rows = hub.locator('.inbox li')
  await rows.filter({ hasText: '周六有课吗？' }).filter({ hasText: '阿明教练一对一游泳' }).tap()
  await hub.getByText('咨询：阿明教练一对一游泳').waitFor()
  await hub.getByRole('button', { name: '返回' }).tap()
  const count = await rows.count()

  await hub.getByPlaceholder('搜索用户 / 咨询内容').fill('养猫')
  await hub.getByRole('button', { name: '搜索' }).tap()
  await hub.locator('.search-results li', { hasText: '八打灵花园排屋' }).tap()
  await hub.getByText('咨询：八打灵花园排屋').waitFor()
  await hub.getByRole('button', { name: '返回' }).tap()
  await expect.poll(() => rows.count()).toBe(count)
}, 60_000)
