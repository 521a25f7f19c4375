import type { Page } from 'playwright-core'
import type { CsConversationAnswer } from '@/model/chat/chat-answers'
import { apiAs, frontPage, type Account } from '../support/harness'
import type { AppServer } from '../support/server'

export const CHAT_PAGE = '/#/subPkgExtra/customer-chat/customer-chat'

export async function platformChatOf(account: Account, server?: AppServer): Promise<number> {
  return (await apiAs(account, server).get<CsConversationAnswer>('/cs/conversation/mine')).conversation.id
}

export const composerOf = (page: Page) => frontPage(page).locator('.composer textarea:visible')
export const textsOf = (page: Page) => frontPage(page).locator('p.bubble').allTextContents()

export async function say(page: Page, text: string): Promise<void> {
  await composerOf(page).fill(text)
  await composerOf(page).press('Enter')
}
