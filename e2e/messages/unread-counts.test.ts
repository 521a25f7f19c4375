import type { Page } from 'playwright-core'
import { expect, test } from 'vitest'
import type { CsConversationAnswer } from '@/model/chat/chat-answers'
import type { CsInboxAnswer } from '@/model/chat/inbox-answers'
import { demoAccounts } from '../../server/demo/accounts'
import { platformChatOf } from '../chat/chat-steps'
import { anyServer, apiAs, frontPage, openPhone, startOwnServer, type Account } from '../support/harness'

const path = '/#/pages/customer-service/customer-service'
const WAIT = { timeout: 20_000 }
/** Of the school that the merchant gets beside their own. */
const SECOND_SCHOOL = 113

/** The number at the title of the chats, at that of the inbox and at each of its schools, on the bell and on the tab. */
async function badgesOf(page: Page): Promise<Record<string, number[]>> {
  const places = {
    chats: 'h1 ~ .badge',
    inbox: 'h2 ~ .badge',
    schools: '.strip .badge',
    bell: '.tool .badge',
    tab: '.tabbar .badge',
  }
  const numbers = Object.entries(places).map(async ([name, place]) => [
    name,
    (await frontPage(page).locator(place).allInnerTexts()).map(Number),
  ])
  return Object.fromEntries(await Promise.all(numbers))
}

test.each(anyServer)(
  'with %s, what waits counts on each badge that it belongs to, until it is read here or on another phone',
  async (_, options) => {
    const server = await startOwnServer(options)
    const as = (account: Account) => apiAs(account, server)
    await as('admin').patch(`/admin/institutions/${SECOND_SCHOOL}/merchant`, { merchantUid: demoAccounts.merchant.id })
    // The bell also tells of that school.
    const page = await openPhone({ as: 'merchant', server, path })
    await expect.poll(() => badgesOf(page), WAIT).toEqual({ chats: [1], inbox: [1], schools: [1], bell: [2], tab: [3] })

    const question = `/cs/institution/${SECOND_SCHOOL}/conversation`
    const { id } = (await as('supervisor').get<CsConversationAnswer>(question)).conversation
    for (const content of ['可以试听吗？', '周六也行'])
      await as('supervisor').post(`/cs/conversations/${id}/messages`, { content })
    await expect
      .poll(() => badgesOf(page), WAIT)
      .toEqual({ chats: [3], inbox: [3], schools: [1, 2], bell: [2], tab: [5] })

    // To the merchant as a customer: no matter of the schools.
    const own = await platformChatOf('merchant', server)
    await as('agent').post(`/cs/conversations/${own}/messages`, { asAgent: true, content: '您好' })
    await expect
      .poll(() => badgesOf(page), WAIT)
      .toEqual({ chats: [4], inbox: [3], schools: [1, 2], bell: [2], tab: [6] })

    await as('merchant').post(`/cs/conversations/${id}/read`, { asAgent: true, lastMessageId: 1e9 })
    await expect.poll(() => badgesOf(page), WAIT).toEqual({ chats: [2], inbox: [1], schools: [1], bell: [2], tab: [4] })

    await frontPage(page).locator('.conversation', { hasText: 'Mia妈' }).tap()
    await frontPage(page).locator('p.bubble', { hasText: '七月第二周' }).waitFor()
    await page.goBack()
    await expect.poll(() => badgesOf(page), WAIT).toEqual({ chats: [1], inbox: [], schools: [], bell: [2], tab: [3] })

    const promoter = await openPhone({ as: 'promoter', server, path })
    await expect.poll(() => badgesOf(promoter), WAIT).toMatchObject({ chats: [1], inbox: [1], tab: [1] })
    const inbox = await as('promoter').get<CsInboxAnswer>('/cs/affiliate/agent/inbox')
    const [asked] = [...inbox.todayItems!, ...inbox.historyItems!]
    await as('promoter').post(`/cs/conversations/${asked!.id}/read`, { asAgent: true, lastMessageId: 1e9 })
    await expect.poll(() => badgesOf(promoter), WAIT).toMatchObject({ chats: [], inbox: [], tab: [] })
  },
)
